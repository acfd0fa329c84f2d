#pragma once

#include "QTLBasePrivateCommonApi.h"
#include "QTrackBlockDrawAttribute.h"

#include <QObject>

class QMediaBlockChunk;
class QPainter;
class QStyleOptionViewItem;
class QTLAudioDelegate;
class QTLHeadTailDelegate;
class QTLKeyframeDelegate;
class QTLMediaSignDelegate;
class QTLMotionDelegate;
class QTLSpeedRateDelegate;
class QTLTransitionDelegate;
class QTrackBlockDelegateControl;
class QTrackOptionItem;

/// Paints one block: fill, thumbnail or small icon, title and frame, and through its sub-painters
/// the sound, speed, markers, key frames, motions and effects.
///
/// Colours of its palette:
///   Window      Active: fill; Inactive: fill of a drag copy; Disabled: shade of a block whose copy
///               is dragged
///   WindowText  Active: title
///   Link        frame. Active: selected; Inactive: not selected; Disabled: its copy is dragged
///   LinkVisited Active: line where the appended part of a block begins
class QTrackBlockDelegate : public QObject, public QTLBasePrivateCommonApi
{
    Q_OBJECT

public:
    /// How a thumbnail fills its place.
    enum drawIconType {
        IconNatural = 0,    // at its own size, from the top left
        IconStretched = 1,  // the ratio of its sides changes
        IconFitted = 2,     // all of it is seen
        IconFilled = 3,     // the sides that do not fit are cut off
    };

    explicit QTrackBlockDelegate(QObject *parent);
    ~QTrackBlockDelegate() override;

    /// The option's rectangle is that of the block.
    virtual void paint(QPainter *painter, const QStyleOptionViewItem &option,
                       const QTrackOptionItem &item, QMediaBlockChunk *block);
    /// Shades a block whose copy is dragged.
    virtual void paintMask(QPainter *painter, const QStyleOptionViewItem &option,
                           const QTrackOptionItem &item, QMediaBlockChunk *block);
    /// Nothing of what lies below a block is seen.
    virtual bool isOpaque(QMediaBlockChunk *block) const;
    void setFont(const QFont &font) override;

    /// Not owned; null removes it.
    void setDelegateControl(QTrackBlockDelegateControl *control);

    QTLHeadTailDelegate *headTailDelegate() const { return m_headTail; }
    QTLAudioDelegate *audioDelegate() const { return m_audio; }
    QTLTransitionDelegate *transitionDelegate() const { return m_transition; }
    QTLMotionDelegate *motionDelegate() const { return m_motion; }
    QTLSpeedRateDelegate *speedDelegate() const { return m_speed; }
    QTLMediaSignDelegate *mediaSignDelegate() const { return m_mediaSign; }
    QTLKeyframeDelegate *keyframeDelegate() const { return m_keyframe; }

    void setIconDrawType(drawIconType type) { m_iconType = type; }
    drawIconType getIconDrawType() const { return m_iconType; }
    void setDrawAttribute(const QTrackBlockDrawAttribute &attribute) { m_attribute = attribute; }
    QTrackBlockDrawAttribute drawAttribute() const { return m_attribute; }

    /// The thumbnail of a block with everything around it; null when it has none.
    QImage createIconImg(int widthPx, int heightPx, QMediaBlockChunk *block);
    /// The place of a thumbnail within a content of this height, the top as it is set.
    QRect iconAreaRect(int contentHeight) const;
    QRect getSmallIconDrawRect(const QRect &rect, QMediaBlockChunk *block) const;
    int reverseIconDrawBottom(QMediaBlockChunk *block) const;
    /// The palette's colour for the frame of a block.
    QColor blockFrameColor(QMediaBlockChunk *block) const;
    bool getMediaIsFakebodyChunk(QMediaBlockChunk *block) const;
    QObject *getTrackView() const;

signals:
    void emitDrawAudioData(QPainter *painter, QRect drawRect, QMediaBlockChunk *blockChunk,
                           qlonglong startTime, qlonglong duration);

protected:
    virtual void drawContent(QPainter *painter, const QRect &rect, const QTrackOptionItem &item,
                             QMediaBlockChunk *block);
    /// Between thumbnail and title, for derived painters.
    virtual void drawBackground(QPainter *painter, const QRect &rect, const QTrackOptionItem &item,
                                QMediaBlockChunk *block);
    virtual void drawFrame(QPainter *painter, const QRect &rect, const QTrackOptionItem &item,
                           QMediaBlockChunk *block);
    // These return whether there was something to draw.
    virtual bool drawIcon(QPainter *painter, const QRect &rect, QMediaBlockChunk *block);
    virtual void drawText(QPainter *painter, const QRect &rect, QMediaBlockChunk *block);
    virtual void drawAppendLine(QPainter *painter, const QStyleOptionViewItem &option,
                                const QTrackOptionItem &item, QMediaBlockChunk *block);
    virtual bool drawReverseIcon(QPainter *painter, const QRect &rect, QMediaBlockChunk *block);
    virtual bool drawSmallIcon(QPainter *painter, const QRect &rect, QMediaBlockChunk *block);
    virtual bool isDrawSmallIcon(QMediaBlockChunk *block) const;

private:
    QColor blockColor(QMediaBlockChunk *block) const;
    int drawThumbnail(QPainter *painter, const QRect &area, QMediaBlockChunk *block);

    drawIconType m_iconType = IconFitted;
    QTrackBlockDrawAttribute m_attribute;
    QTrackBlockDelegateControl *m_control = nullptr;

    // Children of this painter.
    QTLHeadTailDelegate *m_headTail;
    QTLAudioDelegate *m_audio;
    QTLTransitionDelegate *m_transition;
    QTLMotionDelegate *m_motion;
    QTLSpeedRateDelegate *m_speed;
    QTLMediaSignDelegate *m_mediaSign;
    QTLKeyframeDelegate *m_keyframe;
};
