#include "OverlayList.h"

#include <algorithm>
#include <atomic>

namespace {

// Room between the order numbers of neighbours for objects that are put between them later.
constexpr int64_t kOrderStep = 1 << 20;

OrvOverlay *newHandle()
{
    static std::atomic<uintptr_t> s_last{0};
    return reinterpret_cast<OrvOverlay *>(++s_last);
}

}  // namespace

void OverlayList::endUpdate()
{
    if (m_openUpdates > 0)
        --m_openUpdates;
}

bool OverlayList::publish()
{
    if (m_openUpdates > 0)
        return false;
    bool hasChanged = false;
    for (Entry *entry : m_touched) {
        entry->isTouched = false;
        if (entry->isDropped) {
            hasChanged |= entry->shown != nullptr;
            m_entries.erase(entry->handle);
            continue;
        }
        if (entry->shown && entry->shownOrder == entry->order && *entry->shown == *entry->draft)
            continue;
        entry->shown = entry->draft;
        entry->shownOrder = entry->order;
        entry->draftIsShared = true;
        hasChanged = true;
    }
    m_touched.clear();
    return hasChanged;
}

void OverlayList::setCount(int count)
{
    const size_t size = size_t(std::max(count, 0));
    while (m_list.size() > size) {
        Entry *entry = m_list.back();
        m_list.pop_back();
        entry->isDropped = true;
        touch(*entry);
        if (m_selected == entry->handle)
            m_selected = nullptr;
    }
    while (m_list.size() < size) {
        OrvOverlay *handle = newHandle();
        Entry &entry = m_entries[handle];
        entry.handle = handle;
        entry.order = m_list.empty() ? 0 : m_list.back()->order + kOrderStep;
        entry.draft = std::make_shared<OverlaySettings>();
        m_list.push_back(&entry);
        touch(entry);
    }
}

OrvOverlay *OverlayList::at(int index) const
{
    return index >= 0 && size_t(index) < m_list.size() ? m_list[size_t(index)]->handle : nullptr;
}

void OverlayList::moveToFront(OrvOverlay *object, OrvOverlay *other)
{
    Entry *entry = find(object);
    Entry *next = find(other);
    if (entry && entry != next && (next || !other))
        move(*entry, next ? indexOf(*next) : 0);
}

void OverlayList::moveToBack(OrvOverlay *object, OrvOverlay *other)
{
    Entry *entry = find(object);
    Entry *previous = find(other);
    if (entry && entry != previous && (previous || !other))
        move(*entry, previous ? indexOf(*previous) + 1 : m_list.size());
}

void OverlayList::select(OrvOverlay *object)
{
    m_selected = find(object) ? object : nullptr;
    m_nextAnchor = NextAnchor();
}

OverlaySettings *OverlayList::edit()
{
    Entry *entry = find(m_selected);
    if (!entry)
        return nullptr;
    if (entry->draftIsShared) {
        entry->draft = std::make_shared<OverlaySettings>(*entry->draft);
        entry->draftIsShared = false;
    }
    touch(*entry);
    return entry->draft.get();
}

std::shared_ptr<const OverlaySettings> OverlayList::selected()
{
    Entry *entry = find(m_selected);
    if (!entry)
        return nullptr;
    entry->draftIsShared = true;
    return entry->draft;
}

std::vector<OverlayItem> OverlayList::shown() const
{
    std::vector<OverlayItem> items;
    items.reserve(m_entries.size());
    for (const auto &[handle, entry] : m_entries) {
        if (entry.shown)
            items.push_back({handle, entry.shownOrder, entry.shown});
    }
    return items;
}

std::vector<OverlayItem> OverlayList::drafts()
{
    std::vector<OverlayItem> items;
    items.reserve(m_list.size());
    for (Entry *entry : m_list) {
        entry->draftIsShared = true;
        items.push_back({entry->handle, entry->order, entry->draft});
    }
    return items;
}

OverlayList::Entry *OverlayList::find(OrvOverlay *object)
{
    const auto found = object ? m_entries.find(object) : m_entries.end();
    return found != m_entries.end() && !found->second.isDropped ? &found->second : nullptr;
}

size_t OverlayList::indexOf(const Entry &entry) const
{
    const auto found =
        std::lower_bound(m_list.begin(), m_list.end(), entry.order,
                         [](const Entry *left, int64_t order) { return left->order < order; });
    return size_t(found - m_list.begin());
}

/// Puts the object before the one that now stands at the index.
void OverlayList::move(Entry &entry, size_t index)
{
    const size_t from = indexOf(entry);
    if (index > from)
        --index;
    if (index == from)
        return;
    m_list.erase(m_list.begin() + ptrdiff_t(from));
    m_list.insert(m_list.begin() + ptrdiff_t(index), &entry);
    touch(entry);

    const bool isFirst = index == 0;
    const bool isLast = index + 1 == m_list.size();
    if (isFirst) {
        entry.order = m_list[1]->order - kOrderStep;
    } else if (isLast) {
        entry.order = m_list[index - 1]->order + kOrderStep;
    } else {
        const int64_t before = m_list[index - 1]->order;
        const int64_t after = m_list[index + 1]->order;
        entry.order = before + (after - before) / 2;
        if (entry.order == before)
            renumber();
    }
}

void OverlayList::renumber()
{
    int64_t order = 0;
    for (Entry *entry : m_list) {
        entry->order = order += kOrderStep;
        touch(*entry);
    }
}

void OverlayList::touch(Entry &entry)
{
    ++m_draftRevision;
    if (!entry.isTouched) {
        entry.isTouched = true;
        m_touched.push_back(&entry);
    }
}
