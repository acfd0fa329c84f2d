#include "VXTLSetTransBridgeCheckCommand.h"

#include "BlockTimes.h"
#include "QTLTransitionEventFilter.h"
#include "TimelineAccess.h"
#include "TransitionLinks.h"

VXTLSetTransBridgeCheckCommand::VXTLSetTransBridgeCheckCommand(QVXTimeLineWgt *timeline,
                                                               QTransitionBridgeChunk *bridge,
                                                               bool select, QUndoCommand *parent)
    : VXTLBaseMediaCommand(timeline, parent)
    , m_side(timeline, firstSideOf(bridge))
    , m_select(select)
{
    setText(QObject::tr("Set TransBridge Check"));
}

void VXTLSetTransBridgeCheckCommand::undo()
{
    if (QTransitionBridgeChunk *bridge = bridgeOf(m_side.find(timeline())))
        TimelineAccess::transitionFilter(*timeline())
            .changeTransBirdgeCheck(bridge, m_select ? 0 : kCheckSelected);
}

void VXTLSetTransBridgeCheckCommand::redo()
{
    QTransitionBridgeChunk *bridge = canRedo() ? bridgeOf(m_side.find(timeline())) : nullptr;
    if (!bridge)
        return;
    TimelineAccess::deselectAll(*timeline());
    TimelineAccess::transitionFilter(*timeline())
        .changeTransBirdgeCheck(bridge, m_select ? kCheckSelected : 0);
}
