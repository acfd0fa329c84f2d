#include "VXTLSetHeadTailCheckCommand.h"

#include "BlockTimes.h"
#include "QTLHeadTailEventFilter.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"

VXTLSetHeadTailCheckCommand::VXTLSetHeadTailCheckCommand(QVXTimeLineWgt *timeline,
                                                         QEffectHeadTailChunk *effect,
                                                         bool selected, QUndoCommand *parent)
    : VXTLBaseMediaCommand(timeline, parent)
    , m_place(timeline, effect)
    , m_selected(selected)
{
    if (m_place.isValid())
        setText(QObject::tr("Set HeadTail CheckState"));
}

void VXTLSetHeadTailCheckCommand::undo()
{
    select(!m_selected);
}

void VXTLSetHeadTailCheckCommand::redo()
{
    if (canRedo())
        select(m_selected);
}

void VXTLSetHeadTailCheckCommand::select(bool selected) const
{
    QEffectHeadTailChunk *effect = m_place.effect(timeline());
    if (!effect)
        return;
    QTrackView *view = timeline()->trackViewView();
    view->resetAllMediaCheckState();
    view->headTailFilter()->changeHeadTailCheck(effect, selected ? kCheckSelected : 0);
}
