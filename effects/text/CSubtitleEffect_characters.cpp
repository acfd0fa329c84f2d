// Effects that animate each character or word on its own, one after the other.

#include "CSubtitleEffect.h"

#include "Saturation.h"
#include "SeededRandom.h"
#include "SpecialUtf8.h"
#include "TimeShare.h"

#include <numeric>

namespace {

/// Every word but the first begins with its space, plain or encoded.
std::vector<std::string> wordsOf(const char *text)
{
    const std::string encodedSpace = specialUtf8(" ");
    std::vector<std::string> words(1);
    for (const std::string_view character : utf8Characters(text)) {
        if (character[0] == ' ' || character.substr(0, encodedSpace.size()) == encodedSpace)
            words.emplace_back();
        words.back() += character;
    }
    return words;
}

}  // namespace

struct CSubtitleEffect::Stagger
{
    TimeShare entrance;
    TimeShare exit;
    bool exitsBackwards = false;
};

CSubtitleEffect::Stagger CSubtitleEffect::standardStagger(const EffectTimes &times,
                                                          std::size_t count) const
{
    const double offset = GetParamValue("Offset");
    return {TimeShare::standard(times.start, times.enterLength, count, offset),
            TimeShare::standard(times.exitStart, times.exitLength, count, offset)};
}

/// An entrance or exit of one millisecond stands for none, and is not staggered.
CSubtitleEffect::Stagger CSubtitleEffect::fadeStagger(const EffectTimes &times,
                                                      std::size_t count) const
{
    Stagger stagger = standardStagger(times, count);
    if (times.enterLength < 2)
        stagger.entrance.step = 0;
    if (times.exitLength < 2)
        stagger.exit.step = 0;
    return stagger;
}

std::array<TimeSpan, 2> CSubtitleEffect::characterSpans(const Stagger &stagger,
                                                        std::size_t index) const
{
    TimeSpan in{stagger.entrance.startOf(index)};
    TimeSpan out{stagger.exitsBackwards ? timeMinus(stagger.exit.start, index * stagger.exit.step)
                                        : stagger.exit.startOf(index)};
    FixCharEnterExitTime(in[0], in[1], out[0], out[1], stagger.entrance.length,
                         stagger.exit.length);
    return {in, out};
}

/// Characters that grow from their feet need the anchor at the box's lower edge.
void CSubtitleEffect::writeBottomAnchor()
{
    const double halfHeightPx = 0.5 * m_boxHeight * m_canvasHeight;
    m_output->format(R"({\a%d\pos(%d,%d)})", bottomAlignment(),
                     m_resX * (m_positionX - sine() * halfHeightPx / m_canvasWidth),
                     m_resY * (cosine() * halfHeightPx / m_canvasHeight + m_positionY));
}

void CSubtitleEffect::FadeSinglyEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const auto characters = utf8Characters(text);
    const Stagger stagger = fadeStagger(checkedTimes(), characters.size());
    const double beginAlpha = param("Begin Alpha").value_or(255);
    const double endAlpha = param("End Alpha").value_or(255);
    m_output = anchorBlock();
    for (std::size_t i = 0; i < characters.size(); ++i) {
        const auto [in, out] = characterSpans(stagger, i);
        writeFading(characters[i], beginAlpha, in, out, endAlpha);
    }
}

void CSubtitleEffect::FlashEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const auto characters = utf8Characters(text);
    const Stagger stagger = fadeStagger(checkedTimes(), characters.size());
    m_output = anchorBlock();
    for (std::size_t i = 0; i < characters.size(); ++i) {
        const auto [in, out] = characterSpans(stagger, i);
        const double lit = in[0] + 0.4 * stagger.entrance.length;
        const double litAgain = out[0] + 0.6 * stagger.exit.length;
        m_output->format(R"({\1cffffff\2cffffff\3cffffff\4cffffff\alphaff)"
                         R"(\t(%llu,%llu,\1a%x\2a%x\3a%x\4a%x)\t(%llu,%llu,\1c%x\2c%x\3c%x\4c%x))"
                         R"(\t(%llu,%llu,\1cffffff\2cffffff\3cffffff\4cffffff))"
                         R"(\t(%llu,%llu,\alphaff)})",
                         in[0], lit, m_alphas, lit, in[1], m_colours, out[0], litAgain, litAgain,
                         out[1]);
        m_output->append(characters[i]);
    }
}

void CSubtitleEffect::FloatInEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const auto characters = utf8Characters(text);
    const EffectTimes times = checkedTimes();
    Stagger stagger = fadeStagger(times, characters.size());
    stagger.exit.start = timeMinus(times.end, stagger.exit.length);
    stagger.exitsBackwards = true;
    m_output = anchorBlock();
    for (std::size_t i = 0; i < characters.size(); ++i) {
        const auto [in, out] = characterSpans(stagger, i);
        m_output->format(R"({\alphaff\fay1\t(%llu,%llu,\1a%x\2a%x\3a%x\4a%x\fay0))"
                         R"(\t(%llu,%llu,\alphaff\fay-1)})",
                         in, m_alphas, out);
        m_output->append(characters[i]);
    }
}

void CSubtitleEffect::PopUpEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const auto characters = utf8Characters(text);
    const EffectTimes times = checkedTimesOfOneEvent();
    const Stagger stagger = fadeStagger(times, characters.size());
    writeBottomAnchor();
    for (std::size_t i = 0; i < characters.size(); ++i) {
        const auto [in, out] = characterSpans(stagger, i);
        const std::uint64_t upright = in[0] + stagger.entrance.length / 2;
        const std::uint64_t squashed = upright + stagger.entrance.length / 4;
        m_output->format(R"({\frx90\fscy%d\t(%llu,%llu,\frx0)\t(%llu,%llu,\fscy%d))"
                         R"(\t(%llu,%llu,\fscy%d)\t(%llu,%llu,\frx90)\t(%llu,%llu,\fscx0)})",
                         height(110), in[0], upright, upright, squashed, height(90), squashed,
                         in[1], height(100), out, times.end, times.end);
        m_output->append(characters[i]);
    }
}

void CSubtitleEffect::PulsateEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const auto characters = utf8Characters(text);
    const EffectTimes times = checkedTimes();
    const double offset = GetParamValue("Offset");
    const Stagger stagger{
        TimeShare::loose(times.start, times.enterLength, characters.size(), offset),
        TimeShare::loose(times.exitStart, times.exitLength, characters.size(), offset)};
    writeBottomAnchor();
    for (std::size_t i = 0; i < characters.size(); ++i) {
        const auto [in, out] = characterSpans(stagger, i);
        const std::uint64_t stretched = in[0] + stagger.entrance.length / 2;
        const std::uint64_t squashed = stretched + stagger.entrance.length / 4;
        const std::uint64_t swollen = out[0] + stagger.exit.length / 2;
        m_output->format(R"({\fscy0\t(%llu,%llu,\fscy%d)\t(%llu,%llu,\fscy%d)\t(%llu,%llu,\fscy%d))"
                         R"(\t(%llu,%llu,\fscy%d)\t(%llu,%llu,\fscy0)})",
                         in[0], stretched, height(120), stretched, squashed, height(90), squashed,
                         in[1], height(100), out[0], swollen, height(110), swollen, out[1]);
        m_output->append(characters[i]);
    }
}

void CSubtitleEffect::FlyInEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const auto characters = utf8Characters(text);
    const Stagger stagger = standardStagger(checkedTimes(), characters.size());
    m_output = anchorBlock();
    for (std::size_t i = 0; i < characters.size(); ++i) {
        const auto [in, out] = characterSpans(stagger, i);
        m_output->format(R"({\alphaff\fscx%d\fscy%d\t(%llu,%llu,\1a%x\2a%x\3a%x\4a%x))"
                         R"(\t(%llu,%llu,\fscx%d\fscy%d)\t(%llu,%llu,\alphaff)})",
                         size(400), in[0], in[0] + stagger.entrance.length / 2, m_alphas, in,
                         size(100), out[0] + stagger.exit.length / 2, out[1]);
        if (m_usingType & SubtitleEffect::UseExit)
            m_output->format(R"({\t(%llu,%llu,\fscx%d\fscy%d)})", out[0],
                             out[0] + stagger.exit.length, size(400));
        m_output->append(characters[i]);
    }
}

void CSubtitleEffect::BounceEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const auto characters = utf8Characters(text);
    const EffectTimes times = checkedTimes();
    const TimeShare share = TimeShare::loose(times.start, times.enterLength, characters.size(),
                                             GetParamValue("Offset"));
    m_output->format(R"({\a2\pos(%d,%d)})", anchor()[0],
                     truncInt(verticalAxis().size / 2) + m_resY * m_positionY);
    for (std::size_t i = 0; i < characters.size(); ++i) {
        const auto [start, end] = share.spanOf(i);
        const double squashed = start + 0.4 * share.length;
        const double stretched = squashed + 0.3 * share.length;
        m_output->format(R"({\fscy%d\t(%llu,%llu,\fscy%d)\t(%llu,%llu,\fscy%d))"
                         R"(\t(%llu,%llu,\fscy%d)})",
                         height(100), start, squashed, height(80), squashed, stretched, height(120),
                         stretched, end, height(100));
        m_output->append(characters[i]);
    }
}

void CSubtitleEffect::RandomEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const auto characters = utf8Characters(text);
    const Stagger stagger = standardStagger(checkedTimesOfOneEvent(), characters.size());
    std::vector<std::size_t> freeSlots(characters.size());
    std::iota(freeSlots.begin(), freeSlots.end(), 0);
    SeededRandom random(1);
    m_output = anchorBlock();
    for (const std::string_view character : characters) {
        const auto drawn = freeSlots.begin() + random.next() % freeSlots.size();
        const std::size_t slot = *drawn;
        freeSlots.erase(drawn);
        m_output->format(R"({\alphaff\t(%llu,%llu,\1a%x\2a%x\3a%x\4a%x)\t(%llu,%llu,\alphaff)})",
                         stagger.entrance.spanOf(slot), m_alphas, stagger.exit.spanOf(slot));
        m_output->append(character);
    }
}

void CSubtitleEffect::PopUpWordEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const std::vector<std::string> words = wordsOf(text);
    const auto share = [spaces = words.size() - 1](std::uint64_t start, std::uint64_t whole) {
        return spaces > 0 ? TimeShare{start, whole / 2, (whole - whole / 2) / spaces}
                          : TimeShare{start, whole, 0};
    };
    const EffectTimes times = checkedTimes();
    const TimeShare entrance = share(times.start, times.enterLength);
    const TimeShare exit = share(times.exitStart, times.exitLength);
    m_output->format(R"({\a%d\pos(%d,%d)})", bottomAlignment(), anchor()[0],
                     m_resY * m_positionY + m_resY * m_boxHeight * 0.5);
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::uint64_t upright = entrance.startOf(i) + entrance.length / 2;
        const std::uint64_t squashed = upright + entrance.length / 4;
        m_output->format(R"({\alphaff\frx110\t(%llu,%llu,\1a%x\2a%x\3a%x\4a%x)\t(%llu,%llu,\frx0))"
                         R"(\t(%llu,%llu,\fscy%d)\t(%llu,%llu,\fscy%d))"
                         R"(\t(%llu,%llu,\alphaff\frx90)})",
                         entrance.spanOf(i), m_alphas, entrance.startOf(i), upright, upright,
                         squashed, height(90), squashed, upright + entrance.length / 2, height(100),
                         exit.spanOf(i));
        m_output->append(words[i]);
    }
}

void CSubtitleEffect::EddyEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    constexpr int kMiddleLeft = 9;
    constexpr std::uint32_t kSeedStep = 214;
    const auto characters = utf8Characters(text);
    const auto count = std::int64_t(characters.size());
    const EffectTimes times = checkedTimes();
    const double pitch = truncInt(m_scaleX * (m_fontSize + m_spaceX) * m_resFactorX / 100);
    for (std::int64_t i = 0; i < count; ++i) {
        SeededRandom random(std::uint32_t(i) * kSeedStep);
        const std::uint32_t x = random.next() % (std::uint64_t(m_resX) + 1);
        const std::uint32_t y = random.next() % (std::uint64_t(m_resY) + 1);
        const Point from =
            m_resY * x < m_resX * y ? Point{-pitch, double(y)} : Point{double(x), -pitch};
        const Point to{anchor()[0] + i * pitch, anchor()[1]};
        const std::int64_t turns = random.next() % count + 1 - count / 2;
        const int angle = truncInt(turns * 360 - m_angle);
        m_output->format(R"({\a%d\move(%d,%d,%d,%d,%llu,%llu)\org(%d,%d)\t(%llu,%llu,0.5,\frz%d)})",
                         kMiddleLeft, from, to, times.entrance(), to, times.entrance(),
                         angle == m_angle ? m_angle + 720 : angle);
        m_output->append(characters[i]).append("\n");
    }
}
