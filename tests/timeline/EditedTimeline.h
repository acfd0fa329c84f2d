#pragma once

#include "QVXTimeLineWgt.h"

#include <QEvent>
#include <QImage>
#include <QString>
#include <QStringList>
#include <QUndoStack>

#include <vector>

/// A timeline of subtitle lines on the program's undo stack, and the edits of a user in the order
/// in which the program makes and records them. Times in seconds, rows are source rows.
class EditedTimeline
{
public:
    static constexpr qint64 kSecond = 1000000;

    EditedTimeline();

    QMediaBlockChunk *addLine(int row, double start, double duration, const QString &text);
    void addTrack();

    /// As the active window; false when it does not become that.
    [[nodiscard]] bool show(int width, int height);
    void setPixelsPerSecond(int pixels);
    /// What the user sees, made of all partial repaints so far.
    QImage screen() const;
    /// That is the timeline as it is now: no repaint waits, and none has left anything out. Paints
    /// everything anew to find out.
    bool isPainted();
    QTrackView *view() const { return timeline.trackViewView(); }
    /// A point of the viewport, in the middle of the row. Row 0 is the free space above the tracks.
    QPoint at(double seconds, int row = 1) const;
    /// An event of the left button as Qt makes it on a screen of 200 %: half pixels are rounded but
    /// for those in the window.
    static void sendMouse(QWidget *target, QEvent::Type type, const QPointF &place);
    /// A wheel or a touchpad at a point of the timeline, to whoever lies there. A step of a mouse
    /// is 120.
    void sendWheel(const QPoint &place, const QPoint &angle);
    /// Of a finger: forty small events that make 390 forwards.
    void swipe(const QPoint &place, Qt::Orientation orientation);

    void select(const std::vector<QMediaBlockChunk *> &blocks);
    std::vector<QMediaBlockChunk *> selected() const;
    QStringList selectedTexts() const;
    void deleteSelected();
    void rippleDeleteSelected();
    /// Moves the selected lines with the mouse, in some steps.
    void drag(double seconds, int rows = 0, int steps = 3);
    void trimEnd(QMediaBlockChunk *block, double duration);
    /// The selected lines, with the play head there.
    void split(double time);

    std::vector<QMediaBlockChunk *> blocks() const;
    QTrackItemChunk *track(int row) const;
    QMediaBlockChunk *line(const QString &text) const;

    /// Every track and line, whatever the order in which the lines were added.
    QStringList state() const;
    /// What was done since the stack stood at `place` is one step that is undone and redone
    /// exactly.
    void checkOneStep(const QStringList &before, int place);

    QVXTimeLineWgt timeline;
    QTrackManager *tracks;
    QVXTLUndoManager *undo;
    QUndoStack stack;

private:
    unsigned int m_gestureId = 0;
};
