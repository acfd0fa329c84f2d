#include "QTLHeadTailManager.h"

#include "BlockTimes.h"
#include "PolicySupport.h"
#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "TreeRange.h"
#include "VXTLRemoveHeadTailCommand.h"

namespace {

QTLHeadTailManager *s_manager = nullptr;

/// Calls `visit` for the effect list of every block on a visible track that has one.
template <class Visit>
void visitEffects(QVXTimeLineWgt *timeline, Visit visit)
{
    QTrackManager *tracks = timeline ? timeline->trackManager(false) : nullptr;
    if (!tracks)
        return;
    for (const QTrackItemChunk *track : tracksOf(*tracks->trackChunks())) {
        if (!track->trackIsVisible())
            continue;
        for (const QMediaBlockChunk *block : blocksOf(*track)) {
            const QEffectController *controller = block->effectControllerIfAny();
            if (controller && !controller->isEmpty())
                visit(*controller->getEffectChunks());
        }
    }
}

}  // namespace

QTLHeadTailManager::QTLHeadTailManager(QObject *parent)
    : QObject(parent)
{
    if (!s_manager)
        s_manager = this;
}

QTLHeadTailManager::~QTLHeadTailManager()
{
    if (s_manager == this)
        s_manager = nullptr;
}

QTLHeadTailManager *QTLHeadTailManager::getHeadTailManger()
{
    return s_manager;
}

void QTLHeadTailManager::setHeadTailManager(QTLHeadTailManager *manager)
{
    s_manager = manager;
}

void QTLHeadTailManager::setUndoManager(QVXTLUndoManager *manager)
{
    m_undoManager = manager;
}

QVXTLUndoManager *QTLHeadTailManager::undoManager() const
{
    return m_undoManager;
}

void QTLHeadTailManager::setTimelineWgt(QVXTimeLineWgt *timeline)
{
    m_timeline = timeline;
}

QEffectHeadTailChunk *QTLHeadTailManager::createHeadTailChunk()
{
    return new QEffectHeadTailChunk;
}

bool QTLHeadTailManager::addHeadTail(QMediaBlockChunk *block, QEffectHeadTailChunk *effect)
{
    if (!effect || !TL::takesHeadTail(block))
        return false;
    if (effect->getParent())
        return blockOf(effect) == block;
    QEffectController *controller = block->getEffectController();
    deleteHeadTail(controller->getHeadTail(effect->getIsHeadHeadTail()));
    controller->addHeadTailChunk(effect);
    controller->syncEffectTimeToRatio();
    emit emitAddedHeadTail(effect);
    nestCommand<VXTLAddHeadTailCommand>(m_undoManager, m_timeline.data(), effect);
    return true;
}

QMediaBlockChunk *QTLHeadTailManager::blockOf(const QEffectHeadTailChunk *effect)
{
    auto *block =
        effect ? dynamic_cast<QMediaBlockChunk *>(effect->getParentMediaChunk()) : nullptr;
    const QEffectController *effects = block ? block->effectControllerIfAny() : nullptr;
    return effects && effects->getHeadTail(effect->getIsHeadHeadTail()) == effect ? block : nullptr;
}

void QTLHeadTailManager::deleteHeadTail(QEffectHeadTailChunk *effect)
{
    QMediaBlockChunk *block = blockOf(effect);
    if (!block)
        return;
    nestCommand<VXTLRemoveHeadTailCommand>(m_undoManager, m_timeline.data(), effect);
    emit emitDeleteHeadTail(effect);
    block->getEffectController()->removeHeadTailChunk(effect);
    delete effect;
}

void QTLHeadTailManager::deleteSelectTransChunk()
{
    std::vector<IBaseChunk *> selected;
    getHeadTailSelectList(selected);
    if (selected.empty())
        return;
    for (IBaseChunk *effect : selected)
        deleteHeadTail(static_cast<QEffectHeadTailChunk *>(effect));
    headTailCheckStateChanged();
}

void QTLHeadTailManager::changeHeadTailDuration(QEffectHeadTailChunk *effect, qint64 duration)
{
    if (!effect)
        return;
    effect->setEffectDuration(duration);
    emit emitHeadTailDurtionChange(effect);
}

int QTLHeadTailManager::getHeadTailSelectCount() const
{
    int count = 0;
    visitEffects(m_timeline, [&count](QTreeNode &effects) { count += effects.getCheckCount(); });
    return count;
}

void QTLHeadTailManager::getHeadTailSelectList(std::vector<IBaseChunk *> &list) const
{
    list.clear();
    visitEffects(m_timeline, [&list](QTreeNode &effects) {
        for (IBaseChunk *effect : *effects.getChildrenList()) {
            if (isSelected(*effect))
                list.push_back(effect);
        }
    });
}

void QTLHeadTailManager::headTailCheckStateChanged()
{
    emit emitHeadTailSelectChange();
}

void QTLHeadTailManager::copyEffectChunkData(QEffectHeadTailChunk *effect, QVariant &payload)
{
    emit emitHeadTailCopyData(effect, payload);
}

void QTLHeadTailManager::headTailkMoveOperated(QEffectHeadTailChunk *headTailChunk)
{
    emit emitHeadTailDurtionChange(headTailChunk);
}
