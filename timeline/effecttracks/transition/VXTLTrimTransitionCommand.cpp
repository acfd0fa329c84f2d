#include "VXTLTrimTransitionCommand.h"

#include "BlockTimes.h"
#include "QTLTransitionEventFilter.h"
#include "TimelineAccess.h"
#include "TransitionLinks.h"

VXTLTrimTransitionCommand::VXTLTrimTransitionCommand(QVXTimeLineWgt *timeline,
                                                     QTransitionBlockChunk *transition,
                                                     qint64 newDuration, QUndoCommand *parent)
    : VXTLBaseMediaCommand(timeline, parent)
    , m_before(timeline, transition)
    , m_newDuration(newDuration)
    , m_checkAfter(bridgeOf(transition) ? bridgeOf(transition)->GetCheck() : 0)
{
    setText(QStringLiteral("Trim Transition Command"));
}

void VXTLTrimTransitionCommand::undo()
{
    QTransitionBlockChunk *transition = m_before.find(timeline());
    if (!transition)
        return;
    QTLTransitionEventFilter &filter = TimelineAccess::transitionFilter(*timeline());
    filter.changeTransitionDurtion(transition, m_before.duration);
    filter.changeTransBirdgeCheck(bridgeOf(transition), kCheckSelected);
}

void VXTLTrimTransitionCommand::redo()
{
    QTransitionBlockChunk *transition = canRedo() ? m_before.find(timeline()) : nullptr;
    if (!transition)
        return;
    QTLTransitionEventFilter &filter = TimelineAccess::transitionFilter(*timeline());
    filter.changeTransitionDurtion(transition, m_newDuration);
    filter.changeTransBirdgeCheck(bridgeOf(transition), m_checkAfter);
}
