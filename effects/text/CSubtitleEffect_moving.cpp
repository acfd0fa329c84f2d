// Effects that move the whole line to its place and away again.

#include "CSubtitleEffect.h"

#include "Saturation.h"

#include <algorithm>

using namespace SubtitleEffect;

namespace {

constexpr std::string_view kMove = R"({\a%d\move(%d,%d,%d,%d,%llu,%llu)})";

/// `time` and a part of `length` later.
std::uint64_t after(std::uint64_t time, double part, std::uint64_t length)
{
    return truncTime(time + part * length);
}

/// The end of the first, fast part of an entrance.
std::uint64_t arrival(const EffectTimes &times)
{
    return std::max(after(times.start, 0.4, times.enterLength), times.start + 1);
}

}  // namespace

void CSubtitleEffect::writeTwoPart(const char *text, const TagText &entrance, const TagText &exit)
{
    if (m_usingType & UseEnter) {
        m_output->append(entrance.str());
        HeadEffectCatchAlphaString();
        m_output->append(text);
    }
    if (m_usingType & UseExit) {
        TailEffectCatchAlphaString();
        m_output->append(exit.str()).append(text);
    }
}

void CSubtitleEffect::BrakeEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const EffectTimes times = checkedTimes();
    const BoxAxis x = horizontalAxis();
    const double y = anchor()[1];
    const double full = x.fullSize();
    const double outline = GetOutlineSize() * m_resFactorX;

    const std::uint64_t stopped = arrival(times);
    const std::uint64_t spread = after(stopped, 0.5, times.enterLength);
    TagText entrance;
    entrance.format(R"({\a%d\move(%d,%d,%d,%d,%llu,%llu)\t(%llu,%llu,0.2,\fsp10))"
                    R"(\t(%llu,%llu,\fsp0)})",
                    m_alignment, -x.byColumn(full, full / 2, outline), y, anchor(), times.start,
                    stopped, stopped, spread, spread, times.enterEnd());

    const std::uint64_t middle = after(times.exitStart, 0.5, times.exitLength);
    const std::uint64_t leaves = middle == times.end ? timeMinus(times.end, 1) : middle;
    TagText exit;
    exit.format(R"({\a%d\t(%llu,%llu,0.2,\fsp-5)\t(%llu,%llu,\fsp5)\move(%d,%d,%d,%d,%llu,%llu)})",
                m_alignment, times.exitStart, leaves, leaves, after(middle, 0.1, times.exitLength),
                anchor(), x.resolution + x.byColumn(outline, full / 2, full), y, leaves, times.end);
    writeTwoPart(text, entrance, exit);
}

void CSubtitleEffect::FallEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const EffectTimes times = checkedTimes();
    const BoxAxis y = verticalAxis();
    const double halfHeightPx = 0.5 * (m_boxHeight * m_canvasHeight);
    const Point foot{m_resX * m_positionX - halfHeightPx * sine() * horizontalAxis().scriptPerPixel,
                     m_resY * m_positionY + halfHeightPx * cosine() * y.scriptPerPixel};
    const std::uint64_t rests = times.enterEnd();
    if (m_usingType & UseEnter) {
        const std::uint64_t landed = arrival(times);
        const std::uint64_t squashed = after(landed, 0.1, times.enterLength);
        const std::uint64_t stretched = after(squashed, 0.3, times.enterLength);
        m_output->format(R"({\a%d\move(%d,%d,%d,%d,%llu,%llu)\t(%llu,%llu,\fscy%d))"
                         R"(\t(%llu,%llu,\fscy%d)\t(%llu,%llu,\fscy%d)})",
                         bottomAlignment(), foot[0], -y.size - y.outline, foot, times.start, landed,
                         landed, squashed, height(50) + 0.5, squashed, stretched, height(120) + 0.5,
                         stretched, rests, height(100) + 0.5);
        if (handsOver())
            m_output->format(R"({\t(%llu,%llu,\alphaff\fscx0)})", rests, rests);
        m_output->append(text);
    }
    if (m_usingType & UseExit) {
        const std::uint64_t crouched = after(times.exitStart, 0.2, times.exitLength);
        if (handsOver())
            writeShownFrom(rests);
        m_output->format(R"({\a%d\t(%llu,%llu,\fscy%d)\t(%llu,%llu,\fscy%d))"
                         R"(\move(%d,%d,%d,%d,%llu,%llu)})",
                         bottomAlignment(), times.exitStart, crouched, height(80), crouched,
                         after(crouched, 0.4, times.exitLength), height(120), foot, foot[0],
                         y.resolution + y.size + 2 * y.outline, crouched, times.end);
        m_output->append(text);
    }
}

void CSubtitleEffect::RevealEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const EffectTimes times = checkedTimes();
    const BoxAxis x = horizontalAxis();
    const double y = anchor()[1];
    const double full = x.fullSize();

    const std::uint64_t arrived = std::max(times.enterEnd(), times.start + 1);
    TagText entrance;
    entrance.format(R"({\a%d\fsp20\alphaff\move(%d,%d,%d,%d,%llu,%llu))"
                    R"(\t(%llu,%llu,\fsp0\1a%x\2a%x\3a%x\4a%x)})",
                    m_alignment, -x.byColumn(full, full / 2, x.outline), y, anchor(), times.start,
                    arrived, times.start + times.enterLength / 2, arrived, m_alphas);
    TagText exit;
    exit.format(R"({\a%d\move(%d,%d,%d,%d,%llu,%llu)\t(%llu,%llu,\fsp20\alphaff)})", m_alignment,
                anchor(), x.resolution + x.byColumn(x.outline, full / 2, full), y, times.exit(),
                times.exitStart, times.exitStart + times.exitLength / 2);
    writeTwoPart(text, entrance, exit);
}

void CSubtitleEffect::writeRoll(const char *text, Direction direction)
{
    if (!beginOutput(text))
        return;
    Point low = anchor();
    Point high = anchor();
    if (direction == Direction::Left || direction == Direction::Right) {
        const BoxAxis x = horizontalAxis();
        const double full = x.fullSize();
        low[0] = -x.byColumn(full, full / 2, 0);
        high[0] = x.resolution + x.byColumn(0, full / 2, full);
    } else {
        const double half = truncInt(verticalAxis().fullSize() / 2);
        low[1] = -half;
        high[1] = m_resY + half;
    }
    if (direction == Direction::Left || direction == Direction::Up)
        std::swap(low, high);
    m_output->format(kMove, m_alignment, low, high, checkedTimes().whole()).append(text);
}

void CSubtitleEffect::writeFadeSlide(const char *text, int stepX, int stepY)
{
    if (!beginOutput(text))
        return;
    const EffectTimes times = checkedTimes();
    const auto [x, y] = anchor();
    const double dx = stepX * double(m_resX / 6);
    const double dy = stepY * double(m_resY / 6);
    m_output->format(R"({\a%d\move(%d,%d,%d,%d,%llu,%llu)\fade(255,0,255,%llu,%llu,%llu,%llu)})",
                     m_alignment, x - dx, y - dy, x + dx, y + dy, times.whole(), times.entrance(),
                     times.exit());
    m_output->append(text);
}

void CSubtitleEffect::writeInsert(const char *text, Direction from)
{
    const std::size_t along = from == Direction::Left || from == Direction::Right ? 0 : 1;
    const BoxAxis axis = along == 0 ? horizontalAxis() : verticalAxis();
    const double low = axis.anchor - axis.fullSize() / 2;
    const double high = axis.anchor + axis.fullSize() / 2;

    // The clip is open to the picture's far edge, unless the whole box lies beyond that.
    std::array<double, 4> clip{0, 0, double(m_resX), double(m_resY)};
    Point outside = anchor();
    if (from == Direction::Left || from == Direction::Up) {
        outside[along] -= axis.fullSize();
        clip[along] = axis.lowEdge();
        if (truncInt(low) >= axis.resolution)
            clip[along + 2] = high;
    } else {
        outside[along] += axis.fullSize();
        clip[along + 2] = axis.highEdge();
        if (truncInt(high) <= 0)
            clip[along] = low;
    }
    writeClipped(text, clip, outside, outside);
}

void CSubtitleEffect::PushEffect(const char *text)
{
    const BoxAxis x = horizontalAxis();
    const double y = anchor()[1];
    const double full = x.fullSize();
    const double left = x.anchor - x.byColumn(0, full / 2, full);
    const double right = x.anchor + x.byColumn(full, full / 2, 0);
    writeClipped(text, {left, 0, right, double(m_resY)}, {x.anchor - full, y},
                 {x.anchor + full, y});
}

void CSubtitleEffect::writeClipped(const char *text, const std::array<double, 4> &clip, Point from,
                                   Point to)
{
    if (!beginOutput(text))
        return;
    constexpr std::string_view kBlock = R"({\a%d\clip(%d,%d,%d,%d)\move(%d,%d,%d,%d,%llu,%llu)})";
    const EffectTimes times = checkedTimes();
    writeTwoPart(text,
                 TagText().format(kBlock, m_alignment, clip, from, anchor(), times.entrance()),
                 TagText().format(kBlock, m_alignment, clip, anchor(), to, times.exit()));
}

void CSubtitleEffect::writeScroll(const char *text, Direction direction)
{
    if (!beginOutput(text))
        return;
    const std::size_t along = direction == Direction::Left || direction == Direction::Right ? 0 : 1;
    const BoxAxis axis = along == 0 ? horizontalAxis() : verticalAxis();
    Point from = anchor();
    Point to = anchor();
    from[along] = axis.beforePicture();
    to[along] = axis.afterPicture();
    if (direction == Direction::Left || direction == Direction::Up)
        std::swap(from, to);
    const EffectTimes times = checkedTimes();
    writeTwoPart(text, TagText().format(kMove, m_alignment, from, anchor(), times.entrance()),
                 TagText().format(kMove, m_alignment, anchor(), to, times.exit()));
}

void CSubtitleEffect::LeftRollEffect(const char *text)
{
    writeRoll(text, Direction::Left);
}

void CSubtitleEffect::RightRollEffect(const char *text)
{
    writeRoll(text, Direction::Right);
}

void CSubtitleEffect::UpRollEffect(const char *text)
{
    writeRoll(text, Direction::Up);
}

void CSubtitleEffect::DownRollEffect(const char *text)
{
    writeRoll(text, Direction::Down);
}

void CSubtitleEffect::FadeSlideLeftEffect(const char *text)
{
    writeFadeSlide(text, -1, 0);
}

void CSubtitleEffect::FadeSlideRightEffect(const char *text)
{
    writeFadeSlide(text, 1, 0);
}

void CSubtitleEffect::FadeSlideUpEffect(const char *text)
{
    writeFadeSlide(text, 0, -1);
}

void CSubtitleEffect::FadeSlideDownEffect(const char *text)
{
    writeFadeSlide(text, 0, 1);
}

void CSubtitleEffect::LeftInsertEffect(const char *text)
{
    writeInsert(text, Direction::Left);
}

void CSubtitleEffect::RightInsertEffect(const char *text)
{
    writeInsert(text, Direction::Right);
}

void CSubtitleEffect::UpInsertEffect(const char *text)
{
    writeInsert(text, Direction::Up);
}

void CSubtitleEffect::DownInsertEffect(const char *text)
{
    writeInsert(text, Direction::Down);
}

void CSubtitleEffect::LeftScrollEffect(const char *text)
{
    writeScroll(text, Direction::Left);
}

void CSubtitleEffect::RightScrollEffect(const char *text)
{
    writeScroll(text, Direction::Right);
}

void CSubtitleEffect::UpScrollEffect(const char *text)
{
    writeScroll(text, Direction::Up);
}

void CSubtitleEffect::DownScrollEffect(const char *text)
{
    writeScroll(text, Direction::Down);
}
