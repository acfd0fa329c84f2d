#pragma once

#include "WMMotionRecords.h"

#include <vector>

class IWatermarkMotioner;

/// Applies a list of motioners to one watermark, each in its time window and on the result of the
/// one before. Owns none of them; one thread at a time.
class WMMotionCombiner
{
public:
    virtual ~WMMotionCombiner() = default;

    /// Changes `state` for the frame at `time`, in microseconds on the clock of the media's span.
    /// The neighbours may be null. Always true.
    virtual bool ExecuteWatermarkParam(WM_MN::WMMotionChangeParam &state,
                                       WM_MN::WMMotionChangeParam *prevParam,
                                       WM_MN::WMMotionChangeParam *nextParam, std::uint64_t time,
                                       std::uint64_t frameValue);

    virtual void SetWatermarkParam(WM_MN::WMMediaParam media) { m_media = media; }
    virtual WM_MN::WMMediaParam GetWatermarkParam() { return m_media; }

    /// Whether the state needs a mask.
    bool IsUseMask();

    bool AddMotioner(IWatermarkMotioner *motioner) { return InsertMotioner(motioner, -1); }
    /// An index outside the list appends.
    bool InsertMotioner(IWatermarkMotioner *motioner, int index);
    /// Removes its first entry.
    bool RemoveMotioner(IWatermarkMotioner *motioner);
    void ClearAll() { m_motioners.clear(); }
    std::uint64_t Count() const { return m_motioners.size(); }

    static bool checkupValid(int index, const std::vector<IWatermarkMotioner *> *list);

private:
    WM_MN::WMMediaParam m_media;
    std::vector<IWatermarkMotioner *> m_motioners;
};
