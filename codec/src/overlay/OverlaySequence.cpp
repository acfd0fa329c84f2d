#include "OverlaySequence.h"

#include "TextRenderer.h"

#include <algorithm>
#include <cmath>

namespace {

// Places that should be equal differ by rounding.
constexpr double kTouching = 1e-6;  // pixels

int64_t endOf(const OverlaySettings &settings)
{
    const int64_t duration = std::max<int64_t>(settings.duration, 0);
    return settings.start > INT64_MAX - duration ? INT64_MAX : settings.start + duration;
}

bool overlap(const Rectangle &a, const Rectangle &b)
{
    return a.left < b.right - kTouching && b.left < a.right - kTouching &&
           a.top < b.bottom - kTouching && b.top < a.bottom - kTouching;
}

}  // namespace

OverlaySequence::OverlaySequence(std::vector<OverlayItem> items, const PictureSize &picture)
    : m_picture(picture)
{
    std::sort(items.begin(), items.end(), [](const OverlayItem &a, const OverlayItem &b) {
        return a.settings->start != b.settings->start ? a.settings->start < b.settings->start
                                                      : a.order > b.order;
    });
    m_entries.reserve(items.size());
    m_indexes.reserve(items.size());
    int64_t lastEnd = INT64_MIN;
    for (OverlayItem &item : items) {
        const OverlaySettings &settings = *item.settings;
        Entry entry;
        entry.end = endOf(settings);
        entry.lastEnd = lastEnd = std::max(lastEnd, entry.end);
        entry.isStacked = settings.placement.byAlignment && !settings.hidden &&
                          settings.duration > 0 && !settings.layout.text.empty();
        m_indexes.emplace(item.handle, m_entries.size());
        entry.item = std::move(item);
        m_entries.push_back(std::move(entry));
    }
}

std::vector<size_t> OverlaySequence::showingAt(int64_t time) const
{
    const auto later = std::upper_bound(
        m_entries.begin(), m_entries.end(), time,
        [](int64_t value, const Entry &entry) { return value < entry.item.settings->start; });
    std::vector<size_t> found;
    for (size_t i = size_t(later - m_entries.begin()); i-- > 0 && m_entries[i].lastEnd > time;) {
        if (m_entries[i].end > time && !m_entries[i].item.settings->hidden)
            found.push_back(i);
    }
    std::sort(found.begin(), found.end(), [this](size_t a, size_t b) {
        const OverlayItem &left = m_entries[a].item;
        const OverlayItem &right = m_entries[b].item;
        return left.settings->layer != right.settings->layer
                   ? left.settings->layer < right.settings->layer
                   : left.order > right.order;
    });
    return found;
}

ptrdiff_t OverlaySequence::find(OrvOverlay *object) const
{
    const auto found = m_indexes.find(object);
    return found != m_indexes.end() ? ptrdiff_t(found->second) : -1;
}

double OverlaySequence::shift(size_t index)
{
    // Most texts are alone and need not even be measured.
    if (!m_entries[index].isPlaced && neighboursBefore(index).empty())
        return 0.0;

    // A place depends on the texts that still show when this one starts, and theirs on others.
    std::vector<size_t> open{index};
    while (!open.empty()) {
        const size_t current = open.back();
        if (m_entries[current].isPlaced) {
            open.pop_back();
            continue;
        }
        const std::vector<size_t> neighbours = neighboursBefore(current);
        const size_t known = open.size();
        for (size_t neighbour : neighbours) {
            if (!m_entries[neighbour].isPlaced)
                open.push_back(neighbour);
        }
        if (open.size() == known)
            place(current, neighbours);
    }
    return std::round(m_entries[index].shift);
}

/// The texts to make way for, the latest first: they stand already when this one starts.
std::vector<size_t> OverlaySequence::neighboursBefore(size_t index) const
{
    std::vector<size_t> found;
    if (!m_entries[index].isStacked)
        return found;
    const OverlaySettings &settings = *m_entries[index].item.settings;
    for (size_t i = index; i-- > 0 && m_entries[i].lastEnd > settings.start;) {
        if (m_entries[i].isStacked && m_entries[i].end > settings.start &&
            m_entries[i].item.settings->layer == settings.layer)
            found.push_back(i);
    }
    return found;
}

void OverlaySequence::place(size_t index, const std::vector<size_t> &neighbours)
{
    Entry &entry = m_entries[index];
    entry.isPlaced = true;
    if (!entry.isStacked)
        return;
    const OverlaySettings &settings = *entry.item.settings;
    const BoxSize size = TextRenderer::forMeasuring().measure(settings.layout, m_picture);
    if (size.isEmpty()) {
        entry.isStacked = false;
        return;
    }
    const Rectangle box = placedBox(settings, size, m_picture).bounds(m_picture);
    const double outline = settings.outline * m_picture.height / 576.0;
    const double sideOutline = outline / m_picture.pixelAspect;
    const Rectangle home = {box.left - sideOutline, box.top - outline, box.right + sideOutline,
                            box.bottom + outline};
    entry.area = home;

    // Going on past every text in the way ends at the nearest free place. Older texts mostly stand
    // nearer to where this one begins: in their order one way past all of them is enough.
    const bool movesUp = settings.placement.anchor <= 3;
    double shift = 0.0;
    for (bool isFree = false; !isFree;) {
        isFree = true;
        for (auto neighbour = neighbours.rbegin(); neighbour != neighbours.rend(); ++neighbour) {
            const Rectangle &other = m_entries[*neighbour].area;
            if (!m_entries[*neighbour].isStacked || !overlap(entry.area, other))
                continue;
            shift = movesUp ? other.top - home.bottom : other.bottom - home.top;
            entry.area.top = home.top + shift;
            entry.area.bottom = home.bottom + shift;
            isFree = false;
        }
    }
    if (movesUp ? box.top + shift < -kTouching : box.bottom + shift > m_picture.height + kTouching)
        shift = 0.0;
    entry.shift = shift;
    entry.area.top = home.top + shift;
    entry.area.bottom = home.bottom + shift;
}
