#pragma once

#include "IWKMotionerManager.h"
#include "IWatermarkMotioner.h"
#include "OutsideCaller.h"

#include <QByteArrayList>

#include <cmath>
#include <memory>
#include <vector>

inline IWKMotionerManager &motioners()
{
    static IWKMotionerManager *const s_manager =
        OutsideCaller().find<IWKMotionerManager *()>("GetWKMotionerManager")();
    return *s_manager;
}

using Motioner = std::unique_ptr<IWatermarkMotioner, void (*)(IWatermarkMotioner *)>;

inline Motioner makeMotioner(const char *name, const WM_MN::WMMotionVariable &timing = {})
{
    Motioner motioner(motioners().CreateWKMotioner(name),
                      [](IWatermarkMotioner *made) { motioners().DestroyMotioner(made); });
    if (!motioner)
        qFatal("There is no motioner %s", name);
    motioner->SetMotionVariable(timing);
    return motioner;
}

/// One frame of a watermark as the caller of a motioner holds it.
class MotionFrame
{
public:
    static constexpr std::uint64_t kSpan = 1'000'000;
    static constexpr std::uint8_t kPadding = 0xA5;

    WM_MN::WMMotionVariable timing;
    WM_MN::WMMotionerParam param;
    WM_MN::WMMotionChangeParam &state = param.result;
    /// Ends with the last pixel, so that the address sanitizer sees the first byte beyond.
    std::vector<std::uint8_t> bytes;

    /// The watermark fills the frame; its mask is fresh.
    MotionFrame(int width, int height, int padding = 3)
    {
        state.width = state.height = 1;
        state.maskWidth = width;
        state.maskHeight = height;
        state.maskStride = width + padding;
        bytes.assign(std::size_t(std::max(state.maskStride * height - padding, 1)), kPadding);
        state.maskBuffer = bytes.data();
        fill([] { return 255; });
    }

    MotionFrame(const MotionFrame &) = delete;

    ~MotionFrame()
    {
        if (state.insideMaskRelease)
            state.insideMaskRelease(state.insideMaskBuffer);
    }

    std::uint8_t &at(int x, int y) { return bytes[std::size_t(y * state.maskStride + x)]; }

    template <class Next>
    void fill(Next next)
    {
        for (int y = 0; y < state.maskHeight; ++y) {
            for (int x = 0; x < state.maskWidth; ++x)
                at(x, y) = std::uint8_t(next());
        }
    }

    void useShape(const std::vector<std::uint8_t> &shape, int width, int height, int stride)
    {
        timing.shapeBytes = shape.data();
        timing.shapeWidth = std::uint32_t(width);
        timing.shapeHeight = std::uint32_t(height);
        timing.shapeStride = std::uint32_t(stride);
    }

    /// With a duration that gives this row the span `kSpan`.
    void run(const QByteArray &name, double progress)
    {
        timing.duration = kSpan + (endsAFrameEarly(name) ? 40040 : 0);
        param.elapsed = std::uint64_t(std::llround(progress * kSpan));
        runAsSet(name);
    }

    void runAsSet(const QByteArray &name)
    {
        makeMotioner(name, timing)->ChangeWatermarkParam(param);
    }

private:
    static bool endsAFrameEarly(const QByteArray &name)
    {
        static const QByteArrayList s_plain = {
            "Pull Down",       "Rotate Switch", "Storage",         "Flip Horizontally",
            "Flip Vertically", "Sweep",         "Arround Zoom In", "LInsertUpREraseRight"};
        if (name.startsWith("Evaporate"))
            return true;
        for (int transition = 0; transition < 88; ++transition) {
            if (name == motioners().GetWKMotionerName(transition))
                return !s_plain.contains(name) && !name.startsWith("Block");
        }
        return false;
    }
};
