#pragma once

#include "QTLBasePrivateCommonApi.h"

#include <QObject>

#include <memory>

class QMediaBlockChunk;
class QPainter;
class QStyleOptionViewItem;
class QTrackOptionItem;
class QVXStyleButton;

/// Draws the button that shows how many motions a block has, and marks the blocks that accept a
/// dragged motion.
class QTLMotionDelegate : public QObject, public QTLBasePrivateCommonApi
{
    Q_OBJECT

public:
    explicit QTLMotionDelegate(QObject *parent);
    ~QTLMotionDelegate() override;

    /// The option's rectangle is that of the block.
    virtual void paint(QPainter *painter, const QStyleOptionViewItem &option,
                       const QTrackOptionItem &item, QMediaBlockChunk *block);

    /// Four states side by side, at double pixel density. They also give the button its size.
    void setMotionButtonImage(const QString &path);

    // What is dragged over the tracks, and the block under it.
    void setDrawMediaEffectType(int type);
    void setAcceptMedia(QMediaBlockChunk *block);
    /// Changes colour and width of a block's frame if the block accepts the dragged motion.
    void dragAcceptChangeFrame(QColor &color, int &width, QMediaBlockChunk *block) const;

private:
    std::unique_ptr<QVXStyleButton> m_button;  // never shown: painted with its image and size
    int m_dragEffectType = 0;
    QMediaBlockChunk *m_acceptBlock = nullptr;
};
