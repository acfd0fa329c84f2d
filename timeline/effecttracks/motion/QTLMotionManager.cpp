#include "QTLMotionManager.h"

#include "QMediaBlockChunk.h"
#include "QMotionBlockChunk.h"
#include "QTLMotionController.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"

namespace {

/// The controller of a block that takes motions, else null.
QTLMotionController *supportingController(QMediaBlockChunk *block)
{
    return TL::takesMotions(block) ? block->getMotionController() : nullptr;
}

std::vector<QMotionBlockChunk *> motionsOf(const QTLMotionController &controller)
{
    std::vector<QMotionBlockChunk *> motions;
    for (int i = 0; i < controller.count(); ++i)
        motions.push_back(controller.indexAt(i));
    return motions;
}

/// Empties the target and calls `copy` for each motion of the source, if both take motions.
template <class Copy>
void replaceMotions(QMediaBlockChunk *target, QMediaBlockChunk *source, Copy copy)
{
    QTLMotionController *sourceController = supportingController(source);
    QTLMotionController *targetController = supportingController(target);
    if (!sourceController || !targetController || target == source)
        return;
    QTLMotionManager::releaseMediaAllMotion(target);
    for (QMotionBlockChunk *motion : motionsOf(*sourceController))
        copy(*targetController, motion);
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

void QTLMotionManager::addMotionChunk(QMediaBlockChunk *block, QMotionBlockChunk *motion)
{
    insertMotion(block, motion, -1);
}

void QTLMotionManager::insertMotion(QMediaBlockChunk *block, QMotionBlockChunk *motion, int index)
{
    QTLMotionController *controller = supportingController(block);
    if (!controller || !motion)
        return;
    controller->insertMotion(motion, index);
    emit emitAddMotion(motion);
    emit emitAddMotionFinish(motion);
}

void QTLMotionManager::removeMotionChunk(QMotionBlockChunk *motion)
{
    auto *block =
        motion ? dynamic_cast<QMediaBlockChunk *>(motion->getParentMediaChunk()) : nullptr;
    if (!block)
        return;
    emit emitRemoveMotion(motion);
    block->getMotionController()->removeMotion(motion);
    emit emitRemoveMotionFinish(motion);
    delete motion;
}

void QTLMotionManager::releaseMediaMotion(QMediaBlockChunk *block)
{
    QTLMotionController *controller = block ? block->motionControllerIfAny() : nullptr;
    if (!controller || !controller->isSupportMotion())
        return;
    for (int i = controller->count() - 1; i >= 0; --i)
        removeMotionChunk(controller->indexAt(i));
}

void QTLMotionManager::releaseMediaAllMotion(QMediaBlockChunk *block)
{
    QTLMotionController *controller = block ? block->motionControllerIfAny() : nullptr;
    if (!controller || !controller->isSupportMotion())
        return;
    const std::vector<QMotionBlockChunk *> motions = motionsOf(*controller);
    controller->clear();
    qDeleteAll(motions);
}

void QTLMotionManager::copySelectBlockChunkMotion(QMediaBlockChunk *target,
                                                  QMediaBlockChunk *source)
{
    replaceMotions(target, source,
                   [this](QTLMotionController &controller, QMotionBlockChunk *motion) {
                       controller.addMotion(copyWithData(motion));
                   });
}

void QTLMotionManager::pasteBlockChunkAddMotion(QMediaBlockChunk *target, QMediaBlockChunk *source)
{
    replaceMotions(target, source,
                   [this, target](QTLMotionController &, QMotionBlockChunk *motion) {
                       QMotionBlockChunk *copy = createMotionChunk();
                       copy->copyMotionData(*motion);
                       insertMotion(target, copy, -1);
                   });
}

void QTLMotionManager::apartMediaChunkMotion(QMediaBlockChunk *target, QMediaBlockChunk *source)
{
    replaceMotions(target, source,
                   [this, target](QTLMotionController &, QMotionBlockChunk *motion) {
                       insertMotion(target, copyWithData(motion), -1);
                   });
}

void QTLMotionManager::synchrAddMotionUndoCommand(QMediaBlockChunk *) {}

QMotionBlockChunk *QTLMotionManager::copyWithData(QMotionBlockChunk *motion)
{
    QVariant payload = motion->getVariant();
    emit emitMotionCopyData(motion, payload);
    QMotionBlockChunk *copy = createMotionChunk();
    copy->copyMotionData(*motion);
    copy->setVariant(payload);
    return copy;
}
