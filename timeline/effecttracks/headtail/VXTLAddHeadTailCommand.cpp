#include "VXTLAddHeadTailCommand.h"

#include "BlockTimes.h"
#include "PolicySupport.h"
#include "QEffectHeadTailChunk.h"
#include "QTLHeadTailEventFilter.h"
#include "QTLHeadTailManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "UndoPause.h"

VXTLAddHeadTailCommand::VXTLAddHeadTailCommand(QVXTimeLineWgt *timeline,
                                               QEffectHeadTailChunk *effect, QUndoCommand *parent)
    : VXTLBaseMediaCommand(timeline, parent)
    , m_place(timeline, effect)
{
    if (!m_place.isValid())
        return;
    QTLHeadTailManager *manager = timeline->trackViewView()->headTailManager();
    QVariant payload = effect->getVariant();
    manager->copyEffectChunkData(effect, payload);
    m_copy.reset(manager->createHeadTailChunk());
    m_copy->copyHeadTailData(*effect);
    m_copy->setVariant(payload);
    m_copy->SetCheck(effect->GetCheck());
    setText(QObject::tr("add HeadTail"));
}

VXTLAddHeadTailCommand::~VXTLAddHeadTailCommand() = default;

void VXTLAddHeadTailCommand::undo()
{
    QEffectHeadTailChunk *effect = canRedo() ? m_place.effect(timeline()) : nullptr;
    if (!effect)
        return;
    const UndoPause pause(timeline()->undoManager());
    timeline()->trackViewView()->headTailFilter()->removeHeadTailChunk(effect, true);
}

void VXTLAddHeadTailCommand::redo()
{
    QMediaBlockChunk *block = canRedo() ? m_place.block(timeline()) : nullptr;
    if (!TL::takesHeadTail(block))
        return;
    QTrackView *view = timeline()->trackViewView();
    QEffectHeadTailChunk *effect = view->headTailManager()->createHeadTailChunk();
    effect->copyHeadTailData(*m_copy);
    const UndoPause pause(timeline()->undoManager());
    view->headTailFilter()->addHeadTailRefresh(block, effect, true);
    if (isSelected(*m_copy))
        view->resetOtherMediaCheckState(QTrackView::CheckBlocks | QTrackView::CheckTransitions);
    view->headTailFilter()->changeHeadTailCheck(effect, m_copy->GetCheck());
}
