#pragma once

#include "OverlaySettings.h"
#include "orv_types.h"

#include <unordered_map>
#include <vector>

/// An object of the list as it was at one moment; its settings never change any more.
struct OverlayItem
{
    OrvOverlay *handle;
    int64_t order;  // smaller is nearer to the front of its layer
    std::shared_ptr<const OverlaySettings> settings;
};

/// The overlay objects from front to back, each with its settings so far (the draft) and those that
/// are shown. Not locked: OverlayScene does that.
///
/// Handles are numbers that are never given out twice, so that one kept for too long finds nothing.
class OverlayList
{
public:
    void beginUpdate() { ++m_openUpdates; }
    void endUpdate();

    /// Shows the drafts unless an update is open. True when something shown has changed. Costs as
    /// much as the objects that were touched, however long the list is.
    bool publish();

    void setCount(int count);
    OrvOverlay *at(int index) const;
    void moveToFront(OrvOverlay *object, OrvOverlay *other);
    void moveToBack(OrvOverlay *object, OrvOverlay *other);
    void removeAll() { setCount(0); }

    void select(OrvOverlay *object);

    /// The selected object's draft to write to, or null.
    OverlaySettings *edit();
    NextAnchor &nextAnchor() { return m_nextAnchor; }

    /// The selected object's draft as it is now, or null.
    std::shared_ptr<const OverlaySettings> selected();

    std::vector<OverlayItem> shown() const;
    std::vector<OverlayItem> drafts();
    /// Changes with every change of a draft.
    uint64_t draftRevision() const { return m_draftRevision; }

private:
    struct Entry
    {
        OrvOverlay *handle = nullptr;
        int64_t order = 0;
        std::shared_ptr<OverlaySettings> draft;
        bool draftIsShared = false;  // someone else reads it: copied before the next change
        int64_t shownOrder = 0;
        std::shared_ptr<const OverlaySettings> shown;  // null: not yet published
        bool isTouched = false;                        // stands in m_touched
        bool isDropped = false;  // gone from the list, not yet from the picture
    };

    Entry *find(OrvOverlay *object);
    size_t indexOf(const Entry &entry) const;
    void move(Entry &entry, size_t index);
    void renumber();
    void touch(Entry &entry);

    std::unordered_map<OrvOverlay *, Entry> m_entries;
    std::vector<Entry *> m_list;  // by order
    std::vector<Entry *> m_touched;
    OrvOverlay *m_selected = nullptr;
    NextAnchor m_nextAnchor;
    int m_openUpdates = 0;
    uint64_t m_draftRevision = 1;
};
