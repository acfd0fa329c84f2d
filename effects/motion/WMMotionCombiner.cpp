#include "WMMotionCombiner.h"

#include "IWatermarkMotioner.h"
#include "NeutralResult.h"
#include "Saturation.h"

#include <algorithm>
#include <optional>

using namespace WM_MN;

namespace {

/// How far a time lies in a motioner's current run; empty while the motioner rests.
using Elapsed = std::optional<std::uint64_t>;

// The window's start is never formed: it may lie before time 0.
Elapsed elapsedInTransition(const WMMotionVariable &timing, const WMMediaParam &media,
                            std::uint64_t time)
{
    const std::uint64_t edge = timing.isEnter ? media.start : timePlus(media.start, media.duration);
    const std::uint64_t before = timing.isEnter ? timing.offset : timing.duration;
    const std::uint64_t after = timing.isEnter ? timing.duration : timing.offset;
    if (time < edge)
        return edge - time <= before ? Elapsed(before - (edge - time)) : std::nullopt;
    return time - edge < after ? Elapsed(timePlus(before, time - edge)) : std::nullopt;
}

Elapsed elapsedInLoop(const WMMotionVariable &timing, const WMMediaParam &media, std::uint64_t time)
{
    if (timing.startOffset > media.duration || timing.duration == 0)
        return std::nullopt;
    const std::uint64_t period = timePlus(timing.duration, timing.interval);
    const std::uint64_t available = media.duration - timing.startOffset;
    // A negative count becomes one that no media is long enough for.
    const std::uint64_t total = timeTimes(period, std::uint64_t(timing.repeatCount));
    const std::uint64_t length = timing.forever ? available : std::min(total, available);
    const std::uint64_t start =
        timePlus(media.start, timing.fromEnd ? available - length : timing.startOffset);
    if (time < start || time - start >= length)
        return std::nullopt;
    const std::uint64_t phase = (time - start) % period;
    return phase < timing.duration ? Elapsed(phase) : std::nullopt;
}

/// An inside mask that the motioner replaces would never reach the caller, so it is released here,
/// unless it is the caller's own.
void apply(IWatermarkMotioner &motioner, WMMotionerParam &param, const std::uint8_t *callersMask)
{
    std::uint8_t *const earlier = param.result.insideMaskBuffer;
    const auto release = param.result.insideMaskRelease;
    motioner.ChangeWatermarkParam(param);
    if (earlier && release && earlier != callersMask && earlier != param.result.insideMaskBuffer)
        release(earlier);
}

}  // namespace

bool WMMotionCombiner::ExecuteWatermarkParam(WMMotionChangeParam &state,
                                             WMMotionChangeParam *prevParam,
                                             WMMotionChangeParam *nextParam, std::uint64_t time,
                                             std::uint64_t frameValue)
{
    neutralWithoutMemory([&] {
        const WMMediaParam media = GetWatermarkParam();
        WMMotionerParam param{state, state, prevParam, nextParam, 0, media.duration, frameValue};
        for (IWatermarkMotioner *motioner : m_motioners) {
            const WMMotionVariable timing = motioner->GetMotionVariable();
            const Elapsed elapsed = timing.isTransition ? elapsedInTransition(timing, media, time)
                                                        : elapsedInLoop(timing, media, time);
            if (elapsed) {
                param.elapsed = *elapsed;
                apply(*motioner, param, state.insideMaskBuffer);
            }
        }
        state = std::move(param.result);
    });
    return true;
}

bool WMMotionCombiner::IsUseMask()
{
    return std::any_of(m_motioners.begin(), m_motioners.end(),
                       [](IWatermarkMotioner *motioner) { return motioner->IsUseMask(); });
}

bool WMMotionCombiner::InsertMotioner(IWatermarkMotioner *motioner, int index)
{
    if (!motioner)
        return false;
    return neutralWithoutMemory([&] {
        const bool inside = checkupValid(index, &m_motioners);
        m_motioners.insert(inside ? m_motioners.begin() + index : m_motioners.end(), motioner);
        return true;
    });
}

bool WMMotionCombiner::RemoveMotioner(IWatermarkMotioner *motioner)
{
    const auto found = std::find(m_motioners.begin(), m_motioners.end(), motioner);
    if (found == m_motioners.end())
        return false;
    m_motioners.erase(found);
    return true;
}

bool WMMotionCombiner::checkupValid(int index, const std::vector<IWatermarkMotioner *> *list)
{
    return list && index >= 0 && std::size_t(index) < list->size();
}
