#include "QTrackItemChunk.h"

#include "QMediaBlockChunk.h"

#include <algorithm>

namespace {

constexpr char kHeightKey[] = "TRACK_ITEM_HEIGH_KEY";
constexpr char kNameKey[] = "TRACK_HEADER_NAME_KEY";
constexpr char kImageKey[] = "TRACK_HEADER_IMG_KEY";
constexpr char kVisibleKey[] = "TRACK_IS_VISIBLE_KEY";
constexpr char kLockedKey[] = "TRACK_IS_LOCKED_KEY";
constexpr int kDefaultHeightPx = 80;

/// Calls `action` for each block below `node`.
template <class Action>
void forEachBlock(const QTreeNode &node, Action action)
{
    for (IBaseChunk *record : *node.getChildrenList()) {
        auto *child = static_cast<QTreeNode *>(record);
        if (child->isFile())
            action(static_cast<QBaseTrackChunk *>(child));
        else
            forEachBlock(*child, action);
    }
}

}  // namespace

QTrackItemChunk::QTrackItemChunk()
    : m_timeIndex(*this)
{
    setIntValue(kHeightKey, kDefaultHeightPx);
    setBoolValue(kVisibleKey, true);
}

QTrackItemChunk::~QTrackItemChunk() = default;

int QTrackItemChunk::getItemHeight() const
{
    return getIntValue(kHeightKey);
}

void QTrackItemChunk::setItemHeight(int heightPx)
{
    setIntValue(kHeightKey, heightPx);
}

void QTrackItemChunk::setTrackName(std::string name)
{
    setStringValue(kNameKey, name);
}

std::string QTrackItemChunk::getTrackName() const
{
    return getStringValue(kNameKey);
}

void QTrackItemChunk::setHeaderImage(std::string image)
{
    setStringValue(kImageKey, image);
}

std::string QTrackItemChunk::getHeaderImage() const
{
    return getStringValue(kImageKey);
}

void QTrackItemChunk::setTrackVisible(bool visible)
{
    setBoolValue(kVisibleKey, visible);
}

bool QTrackItemChunk::trackIsVisible() const
{
    return getBoolValue(kVisibleKey);
}

void QTrackItemChunk::setTrackLocked(bool locked)
{
    setBoolValue(kLockedKey, locked);
}

bool QTrackItemChunk::trackIsLocked() const
{
    return getBoolValue(kLockedKey);
}

void QTrackItemChunk::saveChildCheckState()
{
    forEachBlock(*this,
                 [](QBaseTrackChunk *block) { block->setTempCheckState(block->GetCheck()); });
}

void QTrackItemChunk::restoreChildCheckState()
{
    forEachBlock(*this,
                 [](QBaseTrackChunk *block) { block->SetCheck(block->getTempCheckState()); });
}

QMediaBlockChunk *QTrackItemChunk::blockWithIdentity(quint64 identity) const
{
    // Blocks are asked for one after the other, and the next one mostly lies beside the last.
    const auto &blocks = *getChildrenList();
    const int count = int(blocks.size());
    const int middle = std::clamp(m_lastFound, 0, std::max(count - 1, 0));
    for (int distance = 0; distance < count; ++distance) {
        for (const int index : {middle + distance, middle - distance}) {
            if (index < 0 || index >= count)
                continue;
            auto *block = static_cast<QMediaBlockChunk *>(blocks[index]);
            if (block->identity() == identity) {
                m_lastFound = index;
                return block;
            }
        }
    }
    return nullptr;
}

void QTrackItemChunk::getLocationSortList(std::vector<IBaseChunk *> &list, bool ascending) const
{
    const std::vector<TrackTimeIndex::Entry> &entries = m_timeIndex.entries();
    list.clear();
    list.reserve(entries.size());
    // Groups of blocks with equal starts, each in the order of the children before it is sorted.
    const auto add = [&](size_t begin, size_t end) {
        const size_t first = list.size();
        for (size_t i = begin; i < end; ++i)
            list.push_back(entries[i].block);
        if (end - begin > 1)
            std::stable_sort(list.begin() + first, list.end(),
                             [ascending](const IBaseChunk *a, const IBaseChunk *b) {
                                 return ascending ? a->GetCheck() > b->GetCheck()
                                                  : a->GetCheck() < b->GetCheck();
                             });
    };
    if (ascending) {
        for (size_t begin = 0, end = 0; begin < entries.size(); begin = end) {
            for (end = begin; end < entries.size() && entries[end].start == entries[begin].start;)
                ++end;
            add(begin, end);
        }
    } else {
        for (size_t end = entries.size(), begin = end; end > 0; end = begin) {
            for (begin = end; begin > 0 && entries[begin - 1].start == entries[end - 1].start;)
                --begin;
            add(begin, end);
        }
    }
}

void QTrackItemChunk::getMainLocationSortList(std::vector<IBaseChunk *> &list, bool ascending) const
{
    getLocationSortList(list, ascending);
    std::stable_sort(list.begin(), list.end(), [](const IBaseChunk *a, const IBaseChunk *b) {
        return a->GetCheck() < b->GetCheck();
    });
}

QMediaBlockChunk *QTrackItemChunk::getFirstLocationNode() const
{
    return m_timeIndex.first();
}

QMediaBlockChunk *QTrackItemChunk::getLastLocationNode() const
{
    return m_timeIndex.last();
}

QMediaBlockChunk *QTrackItemChunk::getNextLocationNode(const QMediaBlockChunk *block) const
{
    return block ? m_timeIndex.startingAfter(block->getBlockStartTime()) : nullptr;
}

QMediaBlockChunk *QTrackItemChunk::getPreviousLocationNode(const QMediaBlockChunk *block) const
{
    return block ? m_timeIndex.startingBefore(block->getBlockStartTime()) : nullptr;
}

void QTrackItemChunk::copyTrackData(const QTrackItemChunk *source)
{
    setTrackName(source->getTrackName());
    setHeaderImage(source->getHeaderImage());
    m_isMainTrack = source->m_isMainTrack;
    m_mainTrackAttribute = source->m_mainTrackAttribute;
    m_isReverseTrack = source->m_isReverseTrack;
    m_isEmptyTrack = source->m_isEmptyTrack;
    m_isFixedTrack = source->m_isFixedTrack;
    m_isSubitemTrack = source->m_isSubitemTrack;
    setTrackVisible(source->trackIsVisible());
    setTrackLocked(source->trackIsLocked());
}

void QTrackItemChunk::addTempBlock(QTreeNode *block)
{
    m_tempBlocks.append(block);
}

void QTrackItemChunk::saveTempBlock()
{
    for (QTreeNode *block : qAsConst(m_tempBlocks))
        addChildren(block);
    m_tempBlocks.clear();
}

void QTrackItemChunk::childChanged(QTreeNode *child, ChildChange change)
{
    m_timeIndex.childChanged(child, change);
}
