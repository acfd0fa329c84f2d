#pragma once

#include "PressPoint.h"
#include "QTLBaseTrackViewEventFilter.h"

#include <QPersistentModelIndex>

#include <vector>

class QAuxiliaryLineDelegate;
class QKeyEvent;
class QTLMediaSignDelegate;
class QTimeSignInfo;

/// Edits the markers on blocks. A click puts the play head on a marker, the left button drags it
/// within its block, any other opens its menu.
///
/// `time` is media time: a marker lies on the timeline at play start + time - play trim start of
/// its block. All in microseconds. Null blocks and markers are refused: null, false or -1.
class QTLMediaSignEventFilter : public QTLBaseTrackViewEventFilter
{
    Q_OBJECT

public:
    explicit QTLMediaSignEventFilter(QWidget *trackView);
    ~QTLMediaSignEventFilter() override;

    void reRefresh() override;
    void deletedBlockChunk(QMediaBlockChunk *block, bool final) override;
    bool mousePress(QMouseEvent *event) override;
    bool mouseMove(QMouseEvent *event) override;
    bool mouseRelease(QMouseEvent *event) override;
    bool mouseDoubleClick(QMouseEvent *event) override;
    /// Both only note whether Ctrl is held, which suspends snapping, and return false.
    bool keyPress(QKeyEvent *event);
    bool keyRelease(QKeyEvent *event);

    QTLMediaSignDelegate *signDeleagte() const;
    /// Where `time` lies on the timeline.
    qint64 convertMediaTime(const QMediaBlockChunk *block, qint64 time) const;
    /// Of the first marker at exactly that time.
    int indexOf(QMediaBlockChunk *block, qint64 time) const;
    QTimeSignInfo *at(QMediaBlockChunk *block, int index) const;
    /// The marker that equals `values`, else the first at their time.
    QTimeSignInfo *findSign(QMediaBlockChunk *block, const QTimeSignInfo &values) const;
    /// The marker under a point of the viewport and its block; null when there is none.
    QTimeSignInfo *fineOpearteSign(const QPoint &position, QMediaBlockChunk **block) const;

    // One undo step each. Negative times are refused, and so are the markers of other blocks.
    QTimeSignInfo *addMediaSign(QMediaBlockChunk *block, qint64 time);
    QTimeSignInfo *addMediaSign(QMediaBlockChunk *block, const QTimeSignInfo &sign);
    bool removeMediaSign(QMediaBlockChunk *block, qint64 time);
    bool removeMediaSign(QMediaBlockChunk *block, QTimeSignInfo *sign);
    void changeMediaSignInfo(QMediaBlockChunk *block, QTimeSignInfo *sign,
                             const QTimeSignInfo &values);
    /// Deletes the markers of all blocks.
    void clear();
    /// The same without a step of its own: recorded in the bracket of the caller.
    void releaseSign();

    /// Marks the play head on every selected block under it that has no marker there; a step each.
    void addSignForPlayTime();
    /// The same for exactly one such block: 1 with the new marker, 0 with the one that is there.
    /// Else -1, and `sign` stays as it is.
    int addMediaSignOnPlayTime(QTimeSignInfo **sign);

    // Timeline times of visible markers, as snap positions; these append.
    void getAllMediaNearSignPos(std::vector<qint64> &times, QMediaBlockChunk *except) const;
    static void getMediaValidSignTime(QMediaBlockChunk *block, std::vector<qint64> &times);
    /// Notes the positions to which the pressed marker snaps.
    void saveNearPressPos();
    /// Adds the line of a marker that snaps while it is dragged.
    void updateNearLine(QAuxiliaryLineDelegate *overlay);
    /// Texts and time of the pressed marker, below it.
    void showSignTipsInfo();

signals:
    void emitEditSign(QMediaBlockChunk *bkChunk, QTimeSignInfo *sign);

protected:
    void finishGesture() override;
    void forgetGesture() override;

private:
    /// Is a gesture only with the left button: the menu of the others may take the release.
    struct Press
    {
        QMediaBlockChunk *block = nullptr;
        QTimeSignInfo *sign = nullptr;
        QPersistentModelIndex row;
        PressPoint point;
        bool moved = false;  // and not recorded yet
        bool snapped = false;
        std::vector<qint64> nearTimes;
    };

    bool holds(QMediaBlockChunk *block, const QTimeSignInfo *sign) const;
    std::vector<QMediaBlockChunk *> selectedBlocksAt(qint64 playTime) const;
    qint64 snap(qint64 timelineTime);
    void forgetPress();

    Press m_press;
    bool m_ctrlHeld = false;
    int m_savedLineWidth = 0;  // of the overlay, which draws thinner lines during a drag
};
