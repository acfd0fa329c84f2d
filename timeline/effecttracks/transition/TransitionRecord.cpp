#include "TransitionRecord.h"

#include "QTLTransitionManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"
#include "TransitionLinks.h"

TransitionRecord::TransitionRecord(const QVXTimeLineWgt *timeline,
                                   const QTransitionBlockChunk *transition)
{
    if (!transition)
        return;
    block = QBaseUndoCommands::mediaInfo(timeline, blockOf(transition));
    head = transition->getIsHeadTransition();
    duration = transition->getTransitionDuration();
    bridgeDuration = transition->getBridgeDuration();
}

QTransitionBlockChunk *TransitionRecord::find(const QVXTimeLineWgt *timeline) const
{
    return isEmpty() ? nullptr : transitionOf(TimelineAccess::blockOf(timeline, block), head);
}

QTransitionBlockChunk *TransitionRecord::make(const QVXTimeLineWgt *timeline) const
{
    if (isEmpty() || !timeline)
        return nullptr;
    return timeline->trackViewView()->transitionManager()->restoreTransition(
        TimelineAccess::blockOf(timeline, block), duration, bridgeDuration, head);
}
