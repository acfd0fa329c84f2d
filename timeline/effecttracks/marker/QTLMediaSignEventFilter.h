#pragma once

#include "QTLBaseTrackViewEventFilter.h"

#include <vector>

class QAuxiliaryLineDelegate;
class QKeyEvent;
class QTimeSignInfo;

/// Edits the markers on blocks. `time` is media time: a marker lies on the timeline at play start +
/// time - play trim start of its block. All in microseconds.
class QTLMediaSignEventFilter : public QTLBaseTrackViewEventFilter
{
    Q_OBJECT

public:
    explicit QTLMediaSignEventFilter(QWidget *trackView);
    ~QTLMediaSignEventFilter() override;

    /// Both only note whether Ctrl is held, which suspends snapping, and return false.
    bool keyPress(QKeyEvent *event);
    bool keyRelease(QKeyEvent *event);

    int indexOf(QMediaBlockChunk *block, qint64 time) const;
    QTimeSignInfo *at(QMediaBlockChunk *block, int index) const;
    /// The marker under a point of the viewport and its block; null when there is none.
    QTimeSignInfo *fineOpearteSign(const QPoint &position, QMediaBlockChunk **block) const;

    // One undo step each.
    QTimeSignInfo *addMediaSign(QMediaBlockChunk *block, qint64 time);
    QTimeSignInfo *addMediaSign(QMediaBlockChunk *block, const QTimeSignInfo &sign);
    bool removeMediaSign(QMediaBlockChunk *block, qint64 time);
    bool removeMediaSign(QMediaBlockChunk *block, QTimeSignInfo *sign);
    void changeMediaSignInfo(QMediaBlockChunk *block, QTimeSignInfo *sign,
                             const QTimeSignInfo &values);
    /// Deletes the markers of all blocks.
    void clear();

    // Timeline times of visible markers, as snap positions; these append.
    void getAllMediaNearSignPos(std::vector<qint64> &times, QMediaBlockChunk *except) const;
    static void getMediaValidSignTime(QMediaBlockChunk *block, std::vector<qint64> &times);
    /// Adds the line of a marker that snaps while it is dragged.
    void updateNearLine(QAuxiliaryLineDelegate *overlay);

signals:
    void emitEditSign(QMediaBlockChunk *bkChunk, QTimeSignInfo *sign);

private:
    bool m_ctrlHeld = false;
};
