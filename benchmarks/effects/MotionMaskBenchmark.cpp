// The mask writers of the watermark engine at 1920 x 1080, as multiples of a memcpy of the mask.
// Each figure is that of the slowest of nine moments, an enter or an exit over another watermark.
// With an argument every row is printed, else the slowest of each group.

#include "IWKMotionerManager.h"
#include "IWatermarkMotioner.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <vector>

namespace {

constexpr int kWidth = 1920;
constexpr int kHeight = 1080;
constexpr std::uint64_t kDuration = 2'000'000;

struct Group
{
    const char *title;
    double firstAim;
    double laterAim;
    std::vector<const char *> names;
};

// clang-format off
const Group kGroups[] = {
    {"hard edges", 2, 5,
     {"Pull Down", "Col Split", "Col Merge", "Row Split", "Row Merge", "Grid Zoom In",
      "Grid Zoom Out", "Horizontal Shutter", "Vertical Shutter", "Erase Left", "Erase Right",
      "Erase Up", "Erase Down", "Insert", "Insert Center", "Insert Center 1", "Insert Left",
      "Insert Right", "Insert Up", "Insert Down", "Triangle Erase", "Row Through", "Col Through",
      "Cross Split", "Cross Merge", "Staircase", "Pile Up", "Diamond Out", "Diamond In",
      "Cross Grating", "Block Random Appear", "Block Random Zoom In", "Block Random Zoom Out",
      "Block Slope Appear", "Block Slope Zoom In", "Block Slope Zoom Out", "Block Slope Appear 1",
      "Block Slope Zoom In 1", "Block Slope Zoom Out 1", "LInsertUpREraseRight", "Arround Zoom In",
      "Test1", "Test2", "Pinwheel Enter", "Pinwheel Exit", "Drop Enter", "Drop Exit"}},
    {"soft edges", 25, 25,
     {"Erase Left 1", "Erase Right 1", "Erase Up 1", "Erase Down 1", "Linear Wipe", "X Cross Split",
      "Oblique Row Split", "Skew Split Enter", "Skew Split Exit"}},
    {"discs", 25, 25,
     {"Round Zoom In", "Round Zoom Out", "Round Zoom In Enter", "Round Zoom In Exit"}},
    {"sectors", 25, 25, {"Sector Clockwise", "Sector AntiClockwise"}},
    {"fades", 25, 25, {"Alpha", "Fade Gray", "Ripple"}},
    {"patterns", 25, 25, {"Evaporate", "Heart", "Evaporate Enter", "Evaporate Exit"}},
    {"turning rays", 80, 80, {"Sweep", "Scan", "Scan Clockwise", "Radar"}},
    {"rolls", 150, 150, {"Roll Clockwise Enter", "Roll Clockwise Exit"}},
};
// clang-format on

template <class Action>
double bestMicroseconds(int runs, Action action)
{
    using Clock = std::chrono::steady_clock;
    Clock::duration best = Clock::duration::max();
    for (int run = 0; run < runs; ++run) {
        const Clock::time_point start = Clock::now();
        action();
        best = std::min(best, Clock::now() - start);
    }
    return std::chrono::duration<double, std::micro>(best).count();
}

class Bench
{
public:
    Bench()
    {
        for (std::size_t i = 0; i < m_shape.size(); ++i)
            m_shape[i] = std::uint8_t(i * 7);
        m_next.left = m_next.top = 0.6;
        m_next.width = m_next.height = 0.3;
        m_next.angle = 20;
    }

    double copy()
    {
        return bestMicroseconds(
            500, [this] { std::memcpy(m_mask.data(), m_shape.data(), m_mask.size()); });
    }

    double slowest(const char *name, bool isLater)
    {
        IWatermarkMotioner *motioner = GetWKMotionerManager()->CreateWKMotioner(name);
        WM_MN::WMMotionVariable timing;
        timing.duration = kDuration;
        timing.shapeWidth = timing.shapeStride = kWidth;
        timing.shapeHeight = kHeight;
        timing.shapeBytes = m_shape.data();
        double slowest = 0;
        for (int step = 0; step < 18; ++step) {
            timing.isEnter = step % 2;
            motioner->SetMotionVariable(timing);
            const std::uint64_t elapsed = kDuration * (step / 2 + 1) / 10;
            slowest =
                std::max(slowest, bestMicroseconds(9, [&] { frame(*motioner, elapsed, isLater); }));
        }
        GetWKMotionerManager()->DestroyMotioner(motioner);
        return slowest;
    }

private:
    void frame(IWatermarkMotioner &motioner, std::uint64_t elapsed, bool isLater)
    {
        WM_MN::WMMotionerParam param;
        param.nextParam = &m_next;
        param.elapsed = elapsed;
        WM_MN::WMMotionChangeParam &state = param.result;
        state.left = state.top = 0.5;  // as a centre: the whole frame
        state.width = state.height = 1;
        state.maskBuffer = m_mask.data();
        state.maskWidth = state.maskStride = kWidth;
        state.maskHeight = kHeight;
        state.maskWritten = isLater;
        motioner.ChangeWatermarkParam(param);
        if (state.insideMaskRelease)
            state.insideMaskRelease(state.insideMaskBuffer);
    }

    std::vector<std::uint8_t> m_mask = std::vector<std::uint8_t>(kWidth * kHeight, 255);
    std::vector<std::uint8_t> m_shape = std::vector<std::uint8_t>(kWidth * kHeight);
    WM_MN::WMMotionChangeParam m_next;
};

}  // namespace

int main(int argc, char **)
{
    Bench bench;
    const double copy = bench.copy();
    std::printf("memcpy of the mask: %.0f microseconds\n", copy);
    for (const Group &group : kGroups) {
        for (const bool isLater : {false, true}) {
            const char *writer = isLater ? "later" : "first";
            std::pair<double, const char *> slowest(0, "");
            for (const char *name : group.names) {
                const double ratio = bench.slowest(name, isLater) / copy;
                if (argc > 1)
                    std::printf("    %-24s %s %6.1f\n", name, writer, ratio);
                if (ratio > slowest.first)
                    slowest = {ratio, name};
            }
            std::printf("%-12s  %s writer %6.1f  aim %3.0f  %s\n", group.title, writer,
                        slowest.first, isLater ? group.laterAim : group.firstAim, slowest.second);
        }
    }
}
