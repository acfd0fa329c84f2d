#pragma once

#include "QTLBasePrivateCommonApi.h"

#include <QImage>
#include <QMargins>
#include <QObject>

class QKeyframeChunk;
class QMediaBlockChunk;
class QPainter;
class QStyleOptionViewItem;
class QTLAudioDelegate;
class QTrackOptionItem;

/// Draws the key frames of a block in a band along its bottom, above its audio: a button for each,
/// and an arrow from one to the next where their values differ.
///
/// Of its palette, Window fills the band (Active while a key frame in it is selected), Active Link
/// is the colour of the links and Active Highlight that of the line of a drag.
class QTLKeyframeDelegate : public QObject, public QTLBasePrivateCommonApi
{
    Q_OBJECT

public:
    /// The shaft of the arrows.
    enum LinkMode {
        LinkDottedLine = 0,
        LinkWedge = 1,
    };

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
    // Pictures at double pixel density; an unreadable file changes nothing.
    /// Strip of four cells: the first is drawn at rest, the third for a selected key frame.
    void setBtnImage(const QString &path);
    void setArrowImage(const QString &path);
    /// By how much the shaft is lower than the head of the arrow, and the gap before it.
    void setLineMargin(const QMargins &margins) { m_lineMargins = margins; }
    void setLineMode(LinkMode mode) { m_lineMode = mode; }

    int buttonWidth() const;
    /// The band of a block that lies in `rect`; null when the block takes no key frames.
    QRect keyframeDrawRect(const QRect &rect, QMediaBlockChunk *block) const;
    /// The whole button in the viewport. Only what lies inside the band is drawn.
    QRect buttonRect(const QRect &band, const QMediaBlockChunk &block,
                     const QKeyframeChunk &keyframe) const;

private:
    int buttonHeight() const;
    void drawLink(QPainter *painter, const QRect &band, const QRect &from, const QRect &to) const;
    void drawShaft(QPainter *painter, const QRect &band, const QRect &shaft) const;

    QTLAudioDelegate *m_audioDelegate = nullptr;
    QImage m_buttonImage;
    QImage m_arrowImage;
    LinkMode m_lineMode = LinkDottedLine;
    QMargins m_lineMargins{0, 3, 0, 3};
};
