#pragma once

#include "TimelineBatch.h"
#include "UndoBracket.h"

class QTrackView;

/// An edit that gives blocks other times, as one undo step. Its end belongs to that step: bridges
/// between blocks that no longer touch go, and the timeline gets its new length and width.
///
/// Gestures and drops do the same where they pack the main tracks (`QTLMediaBlockEvent`).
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
