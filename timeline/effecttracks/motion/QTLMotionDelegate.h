#pragma once

#include "QTLBasePrivateCommonApi.h"
#include "QTLMotionDrawAttribute.h"

#include <QImage>
#include <QObject>

#include <map>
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

    void setFont(const QFont &font) override;
    void setPalette(const QPalette &palette) override;

    /// The option's rectangle is that of the block.
    virtual void paint(QPainter *painter, const QStyleOptionViewItem &option,
                       const QTrackOptionItem &item, QMediaBlockChunk *block);
    // What lies below and above the button in its picture; false when nothing was drawn.
    virtual bool drawIcon(QPainter *, const QRect &, QMediaBlockChunk *) { return false; }
    virtual bool drawText(QPainter *painter, const QRect &rect, QMediaBlockChunk *block);
    /// The block's button as it looks now, at double pixel density.
    QImage createIconImg(int widthPx, int heightPx, QMediaBlockChunk *block);

    /// The block takes motions and has one that is not built in.
    static bool hasButton(const QMediaBlockChunk *block);
    /// False as long as no block in view has had one, as on a timeline of subtitles.
    bool hasDrawnButton() const { return m_hasDrawnButton; }
    /// The built-in picture.
    static QImage motionBtnImage();
    /// Four states side by side, at double pixel density. They also give the button its size.
    void setMotionButtonImage(const QString &path);
    void setShowMotionCount(bool show);
    /// The one block whose button shows that it is hovered or pressed; may be null.
    void setOperatMedia(QMediaBlockChunk *block);

    QTLMotionDrawAttribute *motionDrawAttribute() { return &m_attribute; }
    void setmotionDrawAttribute(const QTLMotionDrawAttribute &attribute);
    /// The offsets as they are stored, with the size of the button.
    QRect btnAreaRect() const;
    /// Where the button takes clicks. The last pixel column of the block is left to its edge.
    QRect motionBtnDrawRect(const QRect &blockRect) const;

    // What is dragged over the tracks, and the block under it.
    void setDrawMediaEffectType(int type);
    void setAcceptMedia(QMediaBlockChunk *block);
    /// Changes colour and width of a block's frame if the block accepts the dragged motion.
    void dragAcceptChangeFrame(QColor &color, int &width, QMediaBlockChunk *block) const;

private:
    QRect buttonRect(const QRect &blockRect) const;
    int shownState(const QMediaBlockChunk *block) const;

    std::unique_ptr<QVXStyleButton> m_button;  // never shown: painted with its image and size
    std::map<std::pair<int, int>, QImage> m_pictures;  // by number of motions and button state
    QTLMotionDrawAttribute m_attribute;
    bool m_showCount = true;
    bool m_hasDrawnButton = false;
    int m_dragEffectType = 0;
    // The motion filter takes these back before their block goes.
    QMediaBlockChunk *m_acceptBlock = nullptr;
    QMediaBlockChunk *m_operatedBlock = nullptr;
};
