#include "QTLTransitionController.h"

#include "QTransitionBlockChunk.h"

#include <algorithm>

namespace {

template <class List>
auto findSide(List &list, bool head)
{
    return std::find_if(list.begin(), list.end(),
                        [head](const TLMediaTransInfo &info) { return info.isHead == head; });
}

}  // namespace

QTLTransitionController::QTLTransitionController(QTLMediaChunk *parent)
    : m_parent(parent)
{
}

void QTLTransitionController::setSupportTransition(TL::PolicySupport policy)
{
    m_support = policy;
}

TL::PolicySupport QTLTransitionController::getSupportTransition() const
{
    return m_support;
}

bool QTLTransitionController::isSupportTransition() const
{
    return TL::isEffectSupported(m_support, m_parent);
}

void QTLTransitionController::setTransition(QTransitionBlockChunk *transition, bool head)
{
    if (isSupportTransition())
        restoreTransition(transition, head);
}

void QTLTransitionController::restoreTransition(QTransitionBlockChunk *transition, bool head)
{
    (head ? m_head : m_tail) = transition;
}

QTransitionBlockChunk *QTLTransitionController::getTransition(bool head) const
{
    return head ? m_head : m_tail;
}

void QTLTransitionController::removeTransition(bool head)
{
    restoreTransition(nullptr, head);
}

void QTLTransitionController::getTransitionList(QList<QTransitionBlockChunk *> &list) const
{
    for (QTransitionBlockChunk *transition : {m_head, m_tail}) {
        if (transition)
            list.append(transition);
    }
}

void QTLTransitionController::setDragTransition(QTransitionBlockChunk *transition, bool head)
{
    (head ? m_dragHead : m_dragTail) = transition;
}

QTransitionBlockChunk *QTLTransitionController::getDragTransition(bool head) const
{
    return head ? m_dragHead : m_dragTail;
}

QTreeNode *QTLTransitionController::getTransitionChunks() const
{
    return nullptr;
}

int QTLTransitionController::tempTransInfoCount() const
{
    return m_tempInfos.size();
}

void QTLTransitionController::addTempTransInfo(const TLMediaTransInfo &info)
{
    if (info.transitionDuration <= QTransitionBlockChunk::kShortest)
        return;
    removeTempTransInfo(info.isHead);
    m_tempInfos.append(info);
}

void QTLTransitionController::getTempTransInfoList(QList<TLMediaTransInfo> &list) const
{
    list.append(m_tempInfos);
}

bool QTLTransitionController::getTempTransInfo(TLMediaTransInfo &info, bool head) const
{
    const auto found = findSide(m_tempInfos, head);
    if (found == m_tempInfos.end())
        return false;
    info = *found;
    return true;
}

bool QTLTransitionController::removeTempTransInfo(bool head)
{
    const auto found = findSide(m_tempInfos, head);
    if (found == m_tempInfos.end())
        return false;
    m_tempInfos.erase(found);
    return true;
}

void QTLTransitionController::clearTempTransInfo()
{
    m_tempInfos.clear();
}
