#pragma once

#include "TimelineBatch.h"
#include "UndoBracket.h"

class QTrackView;

/// An edit that adds blocks, deletes them or gives them other times, as one undo step. Its end
/// belongs to that step: packed main tracks close their gaps, bridges between blocks that no longer
/// touch go, and the timeline gets its new length and width. Blocks that are just being dragged in
/// from outside are no part of it, as they may leave again.
///
/// Gestures and drops of blocks end in the same way (`QTLMediaBlockEvent::allMainTrackSort`).
class BlockEdit
{
public:
    BlockEdit(QTrackView &view, const QString &undoName);
    ~BlockEdit();

private:
    Q_DISABLE_COPY(BlockEdit)

    QTrackView &m_view;
    TimelineBatch m_batch;
    UndoBracket m_bracket;
};
