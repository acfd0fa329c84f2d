#include "TrackTimeIndex.h"

#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"

#include <algorithm>
#include <limits>

namespace {

using ChildChange = QTreeNode::ChildChange;
using Entry = TrackTimeIndex::Entry;

/// One by one, each change costs a pass over the entries; sorting them anew is as fast as these.
constexpr size_t kMaxChanges = 8;

bool isBefore(const Entry &a, const Entry &b)
{
    return a.start != b.start ? a.start < b.start : a.order < b.order;
}

}  // namespace

TrackTimeIndex::TrackTimeIndex(const QTrackItemChunk &track)
    : m_track(track)
{
}

void TrackTimeIndex::childChanged(QTreeNode *child, ChildChange change)
{
    if (m_stale)
        return;
    const auto isChild = [child](const Change &other) {
        return other.child == child;
    };
    if (change == ChildChange::Removed) {
        // Only the removal may remain: the child can be deleted before the next query.
        m_changes.erase(std::remove_if(m_changes.begin(), m_changes.end(), isChild),
                        m_changes.end());
    } else if (change == ChildChange::Value) {
        const auto last = std::find_if(m_changes.rbegin(), m_changes.rend(), isChild);
        if (last != m_changes.rend() && last->change != ChildChange::Removed)
            return;  // its times are read by the next query
    }
    if (change == ChildChange::List || m_changes.size() == kMaxChanges) {
        m_stale = true;
        m_changes.clear();
    } else {
        m_changes.push_back(
            {child, change, static_cast<QMediaBlockChunk *>(child)->getBlockStartTime()});
    }
}

const std::vector<Entry> &TrackTimeIndex::entries()
{
    update();
    return m_entries;
}

std::vector<QMediaBlockChunk *> TrackTimeIndex::blocksTouching(qint64 from, qint64 to)
{
    update();
    auto entry = std::partition_point(m_entries.begin(), m_entries.end(),
                                      [from](const Entry &e) { return e.latestEnd < from; });
    std::vector<const Entry *> found;
    for (; entry != m_entries.end() && entry->start <= to; ++entry) {
        if (entry->end >= from)
            found.push_back(&*entry);
    }
    std::sort(found.begin(), found.end(),
              [](const Entry *a, const Entry *b) { return a->order < b->order; });
    std::vector<QMediaBlockChunk *> blocks;
    blocks.reserve(found.size());
    for (const Entry *e : found)
        blocks.push_back(e->block);
    return blocks;
}

bool TrackTimeIndex::isOccupied(qint64 from, qint64 to, const QMediaBlockChunk *except)
{
    update();
    auto entry = std::partition_point(m_entries.begin(), m_entries.end(),
                                      [from](const Entry &e) { return e.latestEnd <= from; });
    for (; entry != m_entries.end() && entry->start < to; ++entry) {
        if (entry->end > from && entry->block != except)
            return true;
    }
    return false;
}

QMediaBlockChunk *TrackTimeIndex::first()
{
    update();
    return m_entries.empty() ? nullptr : m_entries.front().block;
}

QMediaBlockChunk *TrackTimeIndex::last()
{
    update();
    return m_entries.empty() ? nullptr : firstFrom(m_entries.back().start)->block;
}

QMediaBlockChunk *TrackTimeIndex::startingAfter(qint64 time)
{
    if (time == std::numeric_limits<qint64>::max())
        return nullptr;
    update();
    const auto entry = firstFrom(time + 1);
    return entry == m_entries.end() ? nullptr : entry->block;
}

QMediaBlockChunk *TrackTimeIndex::startingBefore(qint64 time)
{
    update();
    const auto entry = firstFrom(time);
    return entry == m_entries.begin() ? nullptr : firstFrom(std::prev(entry)->start)->block;
}

QMediaBlockChunk *TrackTimeIndex::findBlock(qint64 start, qint64 duration, quint64 identity)
{
    update();
    QMediaBlockChunk *found = nullptr;
    for (auto e = firstFrom(start); e != m_entries.end() && e->start == start; ++e) {
        if (e->end - start != duration)
            continue;
        if (e->block->identity() == identity)
            return e->block;
        if (!found)
            found = e->block;
    }
    return found;
}

QMediaBlockChunk *TrackTimeIndex::findBlockAt(qint64 start, quint64 identity)
{
    update();
    const auto found = firstFrom(start);
    for (auto e = found; e != m_entries.end() && e->start == start; ++e) {
        if (e->block->identity() == identity)
            return e->block;
    }
    return found != m_entries.end() && found->start == start ? found->block : nullptr;
}

qint64 TrackTimeIndex::largestEnd()
{
    update();
    return m_entries.empty() ? 0 : m_entries.back().latestEnd;
}

void TrackTimeIndex::update()
{
    for (const Change &change : m_changes)
        apply(change);
    m_changes.clear();
    // The sizes differ when someone changed the list of children behind the track's back.
    if (m_stale || int(m_entries.size()) != m_track.getChildrenCount())
        rebuild();
}

void TrackTimeIndex::rebuild()
{
    m_entries.clear();
    m_nextOrder = 0;
    for (IBaseChunk *record : *m_track.getChildrenList()) {
        auto *block = static_cast<QMediaBlockChunk *>(record);
        const qint64 start = block->getBlockStartTime();
        m_entries.push_back({start, start + block->getBlockDuration(), 0, m_nextOrder++, block});
    }
    // Lines mostly join their track in order, and a drag of all keeps it.
    if (!std::is_sorted(m_entries.begin(), m_entries.end(), isBefore))
        std::sort(m_entries.begin(), m_entries.end(), isBefore);
    qint64 latestEnd = std::numeric_limits<qint64>::min();
    for (Entry &entry : m_entries)
        entry.latestEnd = latestEnd = std::max(latestEnd, entry.end);
    m_stale = false;
}

void TrackTimeIndex::apply(const Change &change)
{
    if (change.change == ChildChange::Appended) {
        insert(static_cast<QMediaBlockChunk *>(change.child), m_nextOrder++);
        return;
    }
    const Iterator old = findEntry(change);
    if (old == m_entries.end())
        return;  // the node only names this track as its parent
    const quint64 order = old->order;
    sumUpEnds(m_entries.erase(old));
    if (change.change == ChildChange::Value)
        insert(static_cast<QMediaBlockChunk *>(change.child), order);
}

/// A removed child may be deleted, so not even its type may be asked for.
TrackTimeIndex::Iterator TrackTimeIndex::findEntry(const Change &change)
{
    for (Iterator e = firstFrom(change.start); e != m_entries.end() && e->start == change.start;
         ++e) {
        if (e->block == change.child)
            return e;
    }
    // It has moved since its entry was made.
    return std::find_if(m_entries.begin(), m_entries.end(),
                        [&change](const Entry &entry) { return entry.block == change.child; });
}

void TrackTimeIndex::insert(QMediaBlockChunk *block, quint64 order)
{
    const qint64 start = block->getBlockStartTime();
    const qint64 end = start + block->getBlockDuration();
    const Entry entry{start, end, end, order, block};
    const auto place = std::upper_bound(m_entries.begin(), m_entries.end(), entry, isBefore);
    sumUpEnds(m_entries.insert(place, entry));
}

/// Brings `latestEnd` up to date from the first entry that changed to where nothing changes.
void TrackTimeIndex::sumUpEnds(Iterator changed)
{
    const Iterator begin = changed;
    for (; changed != m_entries.end(); ++changed) {
        const qint64 latestEnd = changed == m_entries.begin()
                                     ? changed->end
                                     : std::max(std::prev(changed)->latestEnd, changed->end);
        if (changed != begin && latestEnd == changed->latestEnd)
            return;
        changed->latestEnd = latestEnd;
    }
}

TrackTimeIndex::Iterator TrackTimeIndex::firstFrom(qint64 time)
{
    return std::partition_point(m_entries.begin(), m_entries.end(),
                                [time](const Entry &entry) { return entry.start < time; });
}
