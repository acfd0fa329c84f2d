#include "QTLKeyframeController.h"

#include "QKeyframeChunk.h"

#include <algorithm>

QTLKeyframeController::QTLKeyframeController(QTLMediaChunk *parent)
    : m_parent(parent)
{
}

QTLKeyframeController::~QTLKeyframeController()
{
    releaseAll();
}

void QTLKeyframeController::releaseAll()
{
    if (!m_keyframes)
        return;
    const std::vector<IBaseChunk *> keyframes = *m_keyframes->getChildrenList();
    m_keyframes->removeAllchildren();
    qDeleteAll(keyframes);
}

void QTLKeyframeController::setSupportKeyframe(TL::PolicySupport policy)
{
    m_support = policy;
}

TL::PolicySupport QTLKeyframeController::getSupportKeyframe() const
{
    return m_support;
}

bool QTLKeyframeController::isSupportKeyframe() const
{
    return TL::isEffectSupported(m_support, m_parent);
}

void QTLKeyframeController::addKeyframe(QKeyframeChunk *keyframe)
{
    insertKeyframe(keyframe, -1);
}

void QTLKeyframeController::insertKeyframe(QKeyframeChunk *keyframe, int index)
{
    if (!keyframe)
        return;
    keyframe->setParentMediaChunk(m_parent);
    if (!m_keyframes)
        m_keyframes = std::make_unique<QTreeNode>();
    m_keyframes->insertChildren(keyframe, index);
}

bool QTLKeyframeController::removeKeyframe(QKeyframeChunk *keyframe)
{
    return keyframe && m_keyframes && m_keyframes->removeChildNote(keyframe);
}

QKeyframeChunk *QTLKeyframeController::indexAt(int index) const
{
    return m_keyframes && index >= 0
               ? static_cast<QKeyframeChunk *>(m_keyframes->getChildren(unsigned(index)))
               : nullptr;
}

int QTLKeyframeController::indexOf(QKeyframeChunk *keyframe) const
{
    return m_keyframes ? m_keyframes->indexOf(keyframe) : 0;
}

int QTLKeyframeController::count() const
{
    return m_keyframes ? m_keyframes->getChildrenCount() : 0;
}

void QTLKeyframeController::clear()
{
    if (m_keyframes)
        m_keyframes->removeAllchildren();
}

QTreeNode *QTLKeyframeController::keyframeNotes() const
{
    return m_keyframes.get();
}

std::vector<QKeyframeChunk *> QTLKeyframeController::sortedKeyframes(bool ascending) const
{
    std::vector<QKeyframeChunk *> list;
    for (int i = 0; i < count(); ++i)
        list.push_back(indexAt(i));
    std::stable_sort(list.begin(), list.end(), [ascending](const auto *a, const auto *b) {
        return ascending ? a->getKeyframeTime() < b->getKeyframeTime()
                         : a->getKeyframeTime() > b->getKeyframeTime();
    });
    return list;
}

void QTLKeyframeController::getLocationSortList(std::vector<IBaseChunk *> &list,
                                                bool ascending) const
{
    const std::vector<QKeyframeChunk *> sorted = sortedKeyframes(ascending);
    list.assign(sorted.begin(), sorted.end());
}

bool QTLKeyframeController::getKeyFrameSection(QKeyframeChunk *keyframe, qint64 &minTime,
                                               qint64 &maxTime) const
{
    const std::vector<QKeyframeChunk *> sorted = sortedKeyframes(true);
    const auto found = std::find(sorted.begin(), sorted.end(), keyframe);
    if (!m_parent || found == sorted.end())
        return false;
    const qint64 start = m_parent->getPlayStartTime();
    const qint64 end = start + m_parent->getPlayDuration();
    const qint64 mediaStart = start - m_parent->getPlayTrimStartTime();
    minTime = start;
    maxTime = end;
    if (found != sorted.begin())
        minTime = std::max(start, mediaStart + found[-1]->getKeyframeTime() + kDistance);
    if (found + 1 != sorted.end())
        maxTime = std::min(end, mediaStart + found[1]->getKeyframeTime() - kDistance);
    return true;
}

void QTLKeyframeController::copyKeyframeData(QTLKeyframeController *source)
{
    if (!source || source == this)
        return;
    m_support = source->m_support;
    // What the source has but no longer takes is kept, or undo of a deletion would lose it.
    if (!isSupportKeyframe() && source->isSupportKeyframe())
        return;
    releaseAll();
    if (source->m_keyframes)
        setKeyframeList(source->m_keyframes->getChildrenList());
}

void QTLKeyframeController::setKeyframeList(const std::vector<IBaseChunk *> *list)
{
    if (!list)
        return;
    for (const IBaseChunk *keyframe : *list)
        addKeyframe(new QKeyframeChunk(*static_cast<const QKeyframeChunk *>(keyframe)));
}

void QTLKeyframeController::setDragKeyframe(QKeyframeChunk *keyframe)
{
    m_dragKeyframe = keyframe;
}

QKeyframeChunk *QTLKeyframeController::getDragKeyframe() const
{
    return m_dragKeyframe;
}
