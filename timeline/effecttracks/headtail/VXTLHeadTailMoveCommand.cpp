#include "VXTLHeadTailMoveCommand.h"

#include "QEffectHeadTailChunk.h"
#include "QTLHeadTailEventFilter.h"
#include "QTLHeadTailManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "UndoPause.h"

VXTLHeadTailMoveCommand::VXTLHeadTailMoveCommand(QVXTimeLineWgt *timeline,
                                                 const std::vector<QEffectHeadTailChunk *> &effects,
                                                 unsigned int gestureId, QUndoCommand *parent)
    : VXTLBaseMediaCommand(timeline, parent)
    , m_gestureId(int(gestureId))
{
    setMergeWithType(QStringLiteral("HeadTailType"));
    if (!timeline)
        return;
    for (const QEffectHeadTailChunk *effect : effects) {
        m_resizes.push_back({HeadTailPlace(timeline, effect), effect->GetCheck(),
                             effect->getPressDurationTime(), effect->getEffectDuration()});
    }
    setText(QObject::tr("operate HeadTail MoveCommands "));
}

void VXTLHeadTailMoveCommand::undo()
{
    if (!timeline())
        return;
    PrintCommands(QStringLiteral("VXTLHeadTailMoveCommand->undo-------------->"));
    resize(false);
    QUndoCommand::undo();
}

void VXTLHeadTailMoveCommand::redo()
{
    if (!timeline() || !canRedo())
        return;
    PrintCommands(QStringLiteral("VXTLHeadTailMoveCommand->redo-------------->"));
    QUndoCommand::redo();
    resize(true);
}

int VXTLHeadTailMoveCommand::id() const
{
    return m_gestureId;
}

bool VXTLHeadTailMoveCommand::mergeWith(const QUndoCommand *other)
{
    const auto *newer = dynamic_cast<const VXTLHeadTailMoveCommand *>(other);
    if (!newer || newer->id() != id() || newer->mergeWithType() != mergeWithType())
        return false;
    m_resizes = newer->m_resizes;
    return true;
}

/// The effects end up as the only selection, as they were in the gesture.
void VXTLHeadTailMoveCommand::resize(bool forward) const
{
    QTrackView *view = timeline()->trackViewView();
    view->resetAllMediaCheckState();
    const UndoPause pause(timeline()->undoManager());
    for (const Resize &resize : m_resizes) {
        QEffectHeadTailChunk *effect = resize.place.effect(timeline());
        if (!effect)
            continue;
        effect->SetCheck(resize.check);
        view->headTailFilter()->changeHeadTailDurtion(effect, forward ? resize.duration
                                                                      : resize.pressDuration);
    }
    view->headTailManager()->headTailCheckStateChanged();
}
