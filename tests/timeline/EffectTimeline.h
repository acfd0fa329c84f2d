#pragma once

#include "EditedTimeline.h"
#include "QBaseKeyframeInfo.h"

#include <QEvent>
#include <QImage>
#include <QMimeData>

#include <functional>
#include <memory>

class QTLBaseTrackViewEventFilter;
class QTrackBlockDelegate;

/// The values of a key frame: one number.
class KeyframeValue : public QBaseKeyframeInfo
{
public:
    explicit KeyframeValue(int number)
        : QBaseKeyframeInfo(nullptr)
        , value(number)
    {
    }
    QBaseMediaDataController *mediaClone() override { return new KeyframeValue(value); }
    bool compare(QBaseMediaDataController &other) override
    {
        return static_cast<KeyframeValue &>(other).value == value;
    }

    int value;
};

/// The real timeline as a video editor would set it up: shown and active, at 100 pixels a second,
/// with speed editing and drawn sound, without snapping. It has three empty tracks, on the source
/// rows 1 (at the bottom) to 3, and nothing to undo. Times in seconds, points of the viewport.
class EffectTimeline : public EditedTimeline
{
public:
    static constexpr int kPixelsPerSecond = 100;
    /// Of dragged motions. Blocks with a picture accept it.
    static constexpr int kMotionType = 7;

    /// What the application says about the next drag, when one of the four filters asks.
    struct Dragged
    {
        QString name = "dragged";  // also the payload
        double duration = 1;       // 0 declines the drag
        int motionType = kMotionType;
        blockMediaType headTailFor = MediaVideo;
        QList<double> keyframeOffsets{0};  // their values count from 1
    };

    EffectTimeline();
    ~EffectTimeline();

    static qint64 us(double seconds) { return qRound64(seconds * kSecond); }
    QWidget *viewport() const;
    QTrackBlockDelegate *painters() const;

    /// Not recorded. Video and audio have their background sound on and a waveform. Undo makes
    /// blocks anew: find them again by name, with `line`.
    QMediaBlockChunk *addBlock(blockMediaType type, int row, double start, double duration,
                               const QString &name, double trimLeft = 0, double trimRight = 0);

    QRect rectOf(const QMediaBlockChunk *block) const;

    // Events for the viewport, handled when the call returns. Moves carry the buttons that are
    // down.
    void press(const QPoint &point, Qt::MouseButton button = Qt::LeftButton,
               Qt::KeyboardModifiers keys = {});
    void move(const QPoint &point, Qt::KeyboardModifiers keys = {});
    void release(const QPoint &point, Qt::MouseButton button = Qt::LeftButton,
                 Qt::KeyboardModifiers keys = {});
    void click(const QPoint &point, Qt::MouseButton button = Qt::LeftButton);
    void doubleClick(const QPoint &point);
    /// Press, that many moves along the line, release.
    void dragMouse(const QPoint &from, const QPoint &to, int moves = 3,
                   Qt::KeyboardModifiers keys = {});
    /// A move without buttons. In the middle of a gesture it shows that the release was lost.
    void hover(const QPoint &point);
    void key(Qt::Key key, Qt::KeyboardModifiers keys = {});

    // A drag in a format, or in that of a filter. True when the event was accepted.
    bool dragEnter(const QString &format, const QPoint &point);
    bool dragEnter(const QTLBaseTrackViewEventFilter *filter, const QPoint &point);
    bool dragMove(const QPoint &point);
    void dragLeave();
    bool drop(const QPoint &point);
    /// Enter, move and drop.
    bool dragAndDrop(const QTLBaseTrackViewEventFilter *filter, const QPoint &point);
    /// The same for a new video of that duration, which comes from outside as a file or as a block.
    bool dropVideo(const QPoint &point, bool asFile);

    /// All that undo and redo must bring back, a line for each track, block and effect. Not in it:
    /// selections, the play head, the order of all but motions, and what is derived anew.
    QStringList state() const;
    /// Runs an edit that must change `state` and be one step, which undo and redo reverse, twice;
    /// it is then left done. Returns what is wrong: `QCOMPARE(host.oneStep(...), QString())`.
    QString oneStep(const std::function<void()> &edit);
    /// The same for one that must leave `state` and the stack as they are.
    QString noStep(const std::function<void()> &edit);

    /// The tip of gestures is shown with this text.
    bool tipSays(const QString &text) const;
    /// The mouse leaves the tracks.
    void leave();
    /// The whole widget. Also saved as `name`.png if the variable SCREENSHOTS names a folder.
    QImage screenshot(const QString &name);
    /// As it is drawn now, with the overlay above it.
    QColor colorAt(const QPoint &point);

    Dragged dragged;

private:
    void answerDrags();
    bool moveAndDrop(const QPoint &point);
    void send(QEvent::Type type, const QPoint &point, Qt::MouseButton button,
              Qt::KeyboardModifiers keys);
    bool sendDrag(QEvent &&event);

    bool m_speedWasEditable;
    Qt::MouseButtons m_buttons;
    std::unique_ptr<QMimeData> m_mime;
};
