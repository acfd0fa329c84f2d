#include "QTLMotionManager.h"

#include "QMediaBlockChunk.h"
#include "QMotionBlockChunk.h"
#include "QTLMotionController.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "VXTLAddMotionCommand.h"
#include "VXTLRemoveMotionCommand.h"

namespace {

std::vector<QMotionBlockChunk *> motionsOf(const QMediaBlockChunk *block)
{
    std::vector<QMotionBlockChunk *> motions;
    const QTLMotionController *controller = block ? block->motionControllerIfAny() : nullptr;
    for (int i = 0; controller && i < controller->count(); ++i)
        motions.push_back(controller->indexAt(i));
    return motions;
}

/// Empties the target and calls `copy` for each motion of the source, if both take motions.
template <class Copy>
void replaceMotions(QMediaBlockChunk *target, QMediaBlockChunk *source, Copy copy)
{
    if (!TL::takesMotions(source) || !TL::takesMotions(target) || target == source)
        return;
    QTLMotionManager::releaseMediaAllMotion(target);
    for (QMotionBlockChunk *motion : motionsOf(source))
        copy(motion);
}

}  // namespace

QTLMotionManager::QTLMotionManager(QObject *parent)
    : QObject(parent)
{
}

void QTLMotionManager::setUndoManager(QVXTLUndoManager *manager)
{
    m_undoManager = manager;
}

QVXTLUndoManager *QTLMotionManager::undoManager() const
{
    return m_undoManager;
}

void QTLMotionManager::setTimelineWgt(QVXTimeLineWgt *timeline)
{
    m_timeline = timeline;
}

QMotionBlockChunk *QTLMotionManager::createMotionChunk()
{
    return new QMotionBlockChunk;
}

QMotionBlockChunk *QTLMotionManager::copyWithData(QMotionBlockChunk *motion)
{
    QVariant payload = motion->getVariant();
    emit emitMotionCopyData(motion, payload);
    QMotionBlockChunk *copy = createMotionChunk();
    copy->copyMotionData(*motion);
    copy->setVariant(payload);
    return copy;
}

bool QTLMotionManager::addMotionChunk(QMediaBlockChunk *block, QMotionBlockChunk *motion)
{
    return insertMotion(block, motion, -1);
}

bool QTLMotionManager::insertMotion(QMediaBlockChunk *block, QMotionBlockChunk *motion, int index)
{
    if (!motion || !TL::takesMotions(block))
        return false;
    if (motion->getParent())
        return blockOf(motion) == block;
    restoreMotion(block, motion, index);
    return true;
}

void QTLMotionManager::restoreMotion(QMediaBlockChunk *block, QMotionBlockChunk *motion, int index)
{
    block->getMotionController()->insertMotion(motion, index);
    emit emitAddMotion(motion);
    emit emitAddMotionFinish(motion);
    nestCommand<VXTLAddMotionCommand>(m_undoManager, m_timeline.data(), motion);
}

QMediaBlockChunk *QTLMotionManager::blockOf(QMotionBlockChunk *motion)
{
    auto *block =
        motion ? dynamic_cast<QMediaBlockChunk *>(motion->getParentMediaChunk()) : nullptr;
    const QTLMotionController *motions = block ? block->motionControllerIfAny() : nullptr;
    return motions && motions->indexAt(motions->indexOf(motion)) == motion ? block : nullptr;
}

void QTLMotionManager::removeMotionChunk(QMotionBlockChunk *motion)
{
    QMediaBlockChunk *block = blockOf(motion);
    if (!block)
        return;
    pushCommand<VXTLRemoveMotionCommand>(m_undoManager, m_timeline.data(), motion);
    emit emitRemoveMotion(motion);
    block->getMotionController()->removeMotion(motion);
    emit emitRemoveMotionFinish(motion);
    qDebug("delete motion----> %p", static_cast<void *>(motion));
    delete motion;
}

void QTLMotionManager::releaseMediaMotion(QMediaBlockChunk *block)
{
    const QTLMotionController *controller = block ? block->motionControllerIfAny() : nullptr;
    for (int i = controller ? controller->count() - 1 : -1; i >= 0; --i)
        removeMotionChunk(controller->indexAt(i));
}

void QTLMotionManager::releaseMediaAllMotion(QMediaBlockChunk *block)
{
    const std::vector<QMotionBlockChunk *> motions = motionsOf(block);
    if (motions.empty())
        return;
    block->getMotionController()->clear();
    qDeleteAll(motions);
}

void QTLMotionManager::copySelectBlockChunkMotion(QMediaBlockChunk *target,
                                                  QMediaBlockChunk *source)
{
    replaceMotions(target, source, [this, target](QMotionBlockChunk *motion) {
        target->getMotionController()->addMotion(copyWithData(motion));
    });
}

void QTLMotionManager::pasteBlockChunkAddMotion(QMediaBlockChunk *target, QMediaBlockChunk *source)
{
    replaceMotions(target, source, [this, target](QMotionBlockChunk *motion) {
        QMotionBlockChunk *copy = createMotionChunk();
        copy->copyMotionData(*motion);
        addMotionChunk(target, copy);
    });
}

void QTLMotionManager::apartMediaChunkMotion(QMediaBlockChunk *target, QMediaBlockChunk *source)
{
    replaceMotions(target, source, [this, target](QMotionBlockChunk *motion) {
        addMotionChunk(target, copyWithData(motion));
    });
}

void QTLMotionManager::synchrAddMotionUndoCommand(QMediaBlockChunk *block)
{
    // First to last, as if they were added now: the commands go by the index.
    for (QMotionBlockChunk *motion : motionsOf(block))
        nestCommand<VXTLAddMotionCommand>(m_undoManager, m_timeline.data(), motion);
}
