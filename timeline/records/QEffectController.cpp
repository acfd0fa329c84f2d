#include "QEffectController.h"

#include "PolicySupport.h"
#include "QEffectHeadTailChunk.h"
#include "QMediaBlockChunk.h"
#include "QTLHeadTailManager.h"

QEffectController::QEffectController() = default;

QEffectController::~QEffectController()
{
    releaseDatas();
}

void QEffectController::copyEffectCtrlData(QEffectController &source)
{
    if (!isSupportHeadTail())
        return;
    std::vector<QEffectHeadTailChunk *> effects;
    source.getHeadTailList(effects);
    for (QEffectHeadTailChunk *effect : effects) {
        QEffectHeadTailChunk *target = getHeadTail(effect->getIsHeadHeadTail());
        if (!target)
            target = new QEffectHeadTailChunk;
        QVariant payload = effect->getVariant();
        if (QTLHeadTailManager *manager = QTLHeadTailManager::getHeadTailManger())
            manager->copyEffectChunkData(effect, payload);
        target->copyHeadTailData(*effect);
        target->setVariant(payload);
        addHeadTailChunk(target);
    }
}

void QEffectController::setMediaChunk(QMediaBlockChunk *chunk)
{
    m_mediaChunk = chunk;
}

QMediaBlockChunk *QEffectController::getMediaChunk() const
{
    return m_mediaChunk;
}

bool QEffectController::isSupportHeadTail() const
{
    return TL::takesHeadTail(m_mediaChunk);
}

void QEffectController::setRatioChangeEnable(bool on)
{
    m_ratioChangeEnable = on;
}

bool QEffectController::getRatioChangeEnable() const
{
    return m_ratioChangeEnable;
}

bool QEffectController::isEmpty() const
{
    return !m_effectRoot || m_effectRoot->getChildrenCount() == 0;
}

QTreeNode *QEffectController::getEffectChunks() const
{
    return m_effectRoot.get();
}

void QEffectController::addEffestItem(QTreeNode *item)
{
    if (!item)
        return;
    if (!m_effectRoot)
        m_effectRoot = std::make_unique<QTreeNode>(std::string(), 1, nullptr, false);
    m_effectRoot->addChildren(item);
}

void QEffectController::removeEffectItem(QTreeNode *item)
{
    if (item && m_effectRoot)
        m_effectRoot->removeChildNote(item, false);
}

QEffectHeadTailChunk *QEffectController::addHeadTailHead(qint64 duration)
{
    return addHeadTail(true, duration);
}

QEffectHeadTailChunk *QEffectController::addHeadTailLast(qint64 duration)
{
    return addHeadTail(false, duration);
}

QEffectHeadTailChunk *QEffectController::addHeadTail(bool head, qint64 duration)
{
    if (!isSupportHeadTail())
        return nullptr;
    QEffectHeadTailChunk *&effect = slot(head);
    if (!effect) {
        effect = new QEffectHeadTailChunk;
        effect->setIsHeadHeadTail(head);
        effect->setParentMediaChunk(m_mediaChunk);
        addEffestItem(effect);
    }
    effect->setBlockDuration(duration);
    effect->syncHeadTailTimeToRatio();
    return effect;
}

void QEffectController::addHeadTailChunk(QEffectHeadTailChunk *chunk)
{
    if (!chunk || !isSupportHeadTail())
        return;
    QEffectHeadTailChunk *&effect = slot(chunk->getIsHeadHeadTail());
    removeEffectItem(effect);
    effect = chunk;
    chunk->setParentMediaChunk(m_mediaChunk);
    addEffestItem(chunk);
}

void QEffectController::removeHeadTailHead()
{
    removeEffectItem(m_head);
}

void QEffectController::removeHeadTailLast()
{
    removeEffectItem(m_tail);
}

void QEffectController::removeHeadTailChunk(QEffectHeadTailChunk *chunk)
{
    if (!chunk)
        return;
    QEffectHeadTailChunk *&effect = slot(chunk->getIsHeadHeadTail());
    if (effect != chunk)
        return;
    removeEffectItem(chunk);
    effect = nullptr;
}

QEffectHeadTailChunk *QEffectController::getHeadTail(bool head) const
{
    return head ? m_head : m_tail;
}

void QEffectController::getHeadTailList(std::vector<QEffectHeadTailChunk *> &list) const
{
    for (QEffectHeadTailChunk *effect : {m_head, m_tail}) {
        if (effect)
            list.push_back(effect);
    }
}

bool QEffectController::syncEffectRatioToTime()
{
    if (!m_mediaChunk)
        return false;
    for (QEffectHeadTailChunk *effect : {m_head, m_tail}) {
        if (effect)
            effect->syncHeadTailRatioToTime();
    }
    return true;
}

bool QEffectController::syncEffectTimeToRatio()
{
    for (QEffectHeadTailChunk *effect : {m_head, m_tail}) {
        if (effect)
            effect->syncHeadTailTimeToRatio();
    }
    return true;
}

void QEffectController::setDragHeadTailChunk(QEffectHeadTailChunk *chunk, bool head)
{
    (head ? m_dragHead : m_dragTail) = chunk;
}

QEffectHeadTailChunk *QEffectController::getDragHeadTailChunk(bool head) const
{
    return head ? m_dragHead : m_dragTail;
}

void QEffectController::releaseDatas()
{
    if (m_effectRoot) {
        for (IBaseChunk *item : *m_effectRoot->getChildrenList())
            delete item;
        m_effectRoot->getChildrenList()->clear();
        m_effectRoot.reset();
    }
    m_head = nullptr;
    m_tail = nullptr;
    m_dragHead = nullptr;
    m_dragTail = nullptr;
}

QEffectHeadTailChunk *&QEffectController::slot(bool head)
{
    return head ? m_head : m_tail;
}
