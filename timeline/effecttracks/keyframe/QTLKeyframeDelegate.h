#pragma once

#include "QTLBasePrivateCommonApi.h"

#include <QObject>

class QMediaBlockChunk;
class QPainter;
class QStyleOptionViewItem;
class QTLAudioDelegate;
class QTrackOptionItem;

/// Draws the key frames of a block in a band along its bottom, above its audio.
class QTLKeyframeDelegate : public QObject, public QTLBasePrivateCommonApi
{
    Q_OBJECT

public:
    explicit QTLKeyframeDelegate(QObject *parent);
    ~QTLKeyframeDelegate() override;

    /// The option's rectangle is that of the block.
    virtual void paint(QPainter *painter, const QStyleOptionViewItem &option,
                       const QTrackOptionItem &item, QMediaBlockChunk *block);
    /// Where a dragged key frame would land.
    virtual void drawDragLine(QPainter *painter, const QStyleOptionViewItem &option,
                              const QTrackOptionItem &item, QMediaBlockChunk *block);

    /// Knows the area that the audio of a block takes; not owned.
    void setAudioDelegate(QTLAudioDelegate *delegate);

private:
    QTLAudioDelegate *m_audioDelegate = nullptr;
};
