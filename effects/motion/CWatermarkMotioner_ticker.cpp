#include "CWatermarkMotioner.h"

#include "NeutralResult.h"
#include "Saturation.h"
#include "SpecialUtf8.h"
#include "TagText.h"

namespace {

/// The `textState` of a text that a ticker has rewritten in this frame.
constexpr std::uint32_t kAssText = 1;

/// How one character stands.
struct Tick
{
    double opacity;  // 0 to 1, of its colours' own
    double drop;     // below its place, in units of the script
};

/// A character's own time, in which it comes from below, rises a little too far and settles, or
/// leaves the same way backwards.
Tick tickAt(std::uint64_t time, std::uint64_t start, std::uint64_t length, bool enters,
            double scriptHeight)
{
    const double rise = 0.2 * scriptHeight;
    const double overshoot = 0.2 * rise;
    if (time < start || time - start >= length)
        return enters == (time < start) ? Tick{0, rise - overshoot} : Tick{1, 0};

    const std::uint64_t turn =
        truncTime(double(start) + (enters ? 0.9 : 0.1) * double(length) + 0.5);
    const double share = double(time - start) / double(length);
    const double opacity = enters ? share : 1 - share;
    if (time < turn) {
        const double way = double(time - start) / double(turn - start);
        return {opacity, enters ? rise - overshoot - way * rise : -(way * overshoot)};
    }
    const double way = double(time - turn) / double(start + length - turn);
    return {opacity, way * (enters ? overshoot : rise) - overshoot};
}

/// The transparencies of the four colours.
std::array<int, 4> alphasOf(const WM_MN::WMMotionChangeParam &s, double opacity)
{
    const auto alpha = [opacity](std::uint32_t colour) {
        return truncInt(255 - (colour >> 24) * opacity);
    };
    return {alpha(s.primaryColour), alpha(s.secondaryColour), alpha(s.outlineColour),
            alpha(s.backColour)};
}

/// Each character gets a line of its own that holds the whole text with only it visible, so that
/// the renderer lays all lines out alike.
void tick(WM_MN::WMMotionChangeParam &s, std::uint64_t time, std::uint64_t duration, bool enters)
{
    if (s.textState == kAssText)
        return;
    const int alignment = CWatermarkMotioner::AssAlignment(int(s.textState));
    s.textState = kAssText;
    const std::string encoded = specialUtf8(s.text.c_str());
    const std::vector<std::string_view> characters = utf8Characters(encoded);
    if (characters.empty())
        return;

    const int x = truncInt(s.playResX * s.left);
    const int y = truncInt(s.playResY * s.top);
    const std::uint64_t step = duration / (characters.size() + 1);
    TagText text;
    for (std::size_t line = 0; line < characters.size(); ++line) {
        const Tick tick = tickAt(time, line * step, 2 * step, enters, s.playResY);
        if (line > 0)
            text.append("\n");
        text.format("{\\a%d\\pos(%d,%d)}", alignment, x, y + truncInt(tick.drop));
        for (std::size_t i = 0; i < characters.size(); ++i) {
            if (i == line)
                text.format("{\\1a%x\\2a%x\\3a%x\\4a%x}", alphasOf(s, tick.opacity));
            else
                text.append("{\\alphaff}");
            text.append(characters[i]);
        }
    }
    s.text = text.str();
}

/// What makes a line break or a hard space of a backslash.
bool isEscapeLetter(char letter)
{
    return letter == 'N' || letter == 'h' || letter == 'n';
}

bool isBrace(char letter)
{
    return letter == '{' || letter == '}';
}

}  // namespace

void CWatermarkMotioner::RichTickEnter()
{
    tick(state(), m_work.elapsed, m_variable.duration, true);
}

void CWatermarkMotioner::RichTickExit()
{
    tick(state(), m_work.elapsed, m_variable.duration, false);
}

int CWatermarkMotioner::AssAlignment(int code)
{
    constexpr int kTopLeft = 5;
    if (code < 2)
        return kTopLeft;
    constexpr int kColumns[] = {2, 1, 3};  // centre, left, right
    constexpr int kRows[] = {0, 4, 8};     // bottom, top, middle
    const int column = (code - 2) & 15;
    const int row = (code - 2) >> 4 & 15;
    const int alignment = (column < 3 ? kColumns[column] : 0) + (row < 3 ? kRows[row] : 0);
    return alignment > 0 ? alignment : kTopLeft;
}

char *CWatermarkMotioner::ChangeStringToSpecialUtf8(const char *text)
{
    return neutralWithoutMemory([text] { return newCString(specialUtf8(text ? text : "")); });
}

int CWatermarkMotioner::UTF8strlen(const char *text)
{
    return neutralWithoutMemory([text] { return text ? int(utf8Characters(text).size()) : 0; });
}

int CWatermarkMotioner::ByteNumPerChar(const char *text)
{
    if (!text || !*text)
        return 0;
    int ones = 0;
    while (ones < 8 && (std::uint8_t(*text) << ones & 0x80))
        ++ones;
    return std::max(ones, 1);
}

char *CWatermarkMotioner::FormatAssString(const char *text, int &count)
{
    count = 0;
    if (!text || !*text)
        return nullptr;
    char *const result = new (std::nothrow) char[2 * std::strlen(text) + 1]();
    for (char *out = result; out && *text; ++text) {
        if (*text == '\r')
            continue;
        if (*text == '\n' || isBrace(*text))
            *out++ = '\\';
        *out++ = *text == '\n' ? 'N' : *text;
        if (*text == '\\' && isEscapeLetter(text[1])) {
            *out++ = ' ';
            *out++ = *++text;
        }
        ++count;
    }
    return result;
}

bool CWatermarkMotioner::IsSpecialControlChar(const char *text, int length, int index)
{
    if (!text || index < 0 || index >= length)
        return false;
    if (index < length - 1 && text[index] == '\\' && isEscapeLetter(text[index + 1]))
        return true;
    return index > 0 && text[index - 1] == '\\' &&
           (isEscapeLetter(text[index]) || isBrace(text[index]));
}
