#include "QTLHeadTailManager.h"

#include "BlockTimes.h"
#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"
#include "TreeRange.h"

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

void QTLHeadTailManager::addHeadTail(QMediaBlockChunk *, QEffectHeadTailChunk *) {}

void QTLHeadTailManager::deleteHeadTail(QEffectHeadTailChunk *) {}

void QTLHeadTailManager::deleteSelectTransChunk() {}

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
