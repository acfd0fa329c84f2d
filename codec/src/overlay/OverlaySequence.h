#pragma once

#include "OverlayList.h"
#include "TextBox.h"

/// The overlays of one moment of editing by time, and how they make way for each other in a picture
/// of one size. Not locked.
///
/// Texts placed by alignment are stacked as players do it, those of each layer by themselves: the
/// one that started first keeps its place, also when a neighbour ends. Where a text stands
/// therefore does not depend on the time that is shown.
class OverlaySequence
{
public:
    OverlaySequence() = default;
    OverlaySequence(std::vector<OverlayItem> items, const PictureSize &picture);

    const PictureSize &picture() const { return m_picture; }

    /// Indexes of what shows at a time, the backmost first.
    std::vector<size_t> showingAt(int64_t time) const;

    /// The index of an object, or -1.
    ptrdiff_t find(OrvOverlay *object) const;

    const OverlayItem &item(size_t index) const { return m_entries[index].item; }

    /// How far the object stands below its measured place, in whole pixels.
    double shift(size_t index);

private:
    struct Entry
    {
        OverlayItem item;
        int64_t end = 0;
        int64_t lastEnd = 0;  // of this one and all before it
        bool isStacked = false;
        bool isPlaced = false;
        double shift = 0.0;
        Rectangle area = {};  // what others have to avoid, in pixels
    };

    std::vector<size_t> neighboursBefore(size_t index) const;
    void place(size_t index, const std::vector<size_t> &neighbours);

    PictureSize m_picture;
    std::vector<Entry> m_entries;  // by start; at equal starts the backmost first
    std::unordered_map<OrvOverlay *, size_t> m_indexes;
};
