#include "AssOverrideTags.h"

#include "SubTiTleInfoTransform.h"
#include "TextNumber.h"

#include <algorithm>

namespace {

enum Tag {
    TagNone,
    TagAlpha,
    TagAlphaFont,
    TagAlphaOutline,
    TagAlphaBack,
    TagColorFont,
    TagColorOutline,
    TagColorBack,
    TagAlignment,
    TagLegacyAlignment,
    TagPosition,
    TagAngle,
    TagDrawing,
    TagWrapStyle,
    TagBold,
    TagItalic,
    TagUnderline,
    TagFamily,
    TagSize,
    TagStretchX,
    TagStretchY,
    TagBorder,
    TagReset,
};

struct TagName
{
    const char *name;
    Tag tag;
};

/// A name that begins with another one stands before it. Those without effect are here so that they
/// are not taken for a shorter one.
constexpr TagName kTags[] = {
    {"alpha", TagAlpha},   {"1a", TagAlphaFont},    {"3a", TagAlphaOutline},
    {"4a", TagAlphaBack},  {"an", TagAlignment},    {"a", TagLegacyAlignment},
    {"1c", TagColorFont},  {"3c", TagColorOutline}, {"4c", TagColorBack},
    {"clip", TagNone},     {"c", TagColorFont},     {"bord", TagBorder},
    {"blur", TagNone},     {"be", TagNone},         {"b", TagBold},
    {"iclip", TagNone},    {"i", TagItalic},        {"u", TagUnderline},
    {"fscx", TagStretchX}, {"fscy", TagStretchY},   {"fsc", TagNone},
    {"fsp", TagNone},      {"fs", TagSize},         {"fn", TagFamily},
    {"frx", TagNone},      {"fry", TagNone},        {"frz", TagAngle},
    {"fr", TagAngle},      {"pos", TagPosition},    {"move", TagPosition},
    {"pbo", TagNone},      {"p", TagDrawing},       {"q", TagWrapStyle},
    {"r", TagReset},
};

/// Colours and transparencies in tags are hexadecimal, with or without "&H".
quint32 hexArgument(QStringView argument, bool &ok)
{
    while (!argument.isEmpty() &&
           (argument.front() == QLatin1Char('&') || argument.front() == QLatin1Char('H') ||
            argument.front() == QLatin1Char('h')))
        argument = argument.mid(1);
    const QString text = QLatin1String("&H") + argument.left(16).toString();
    return SubTiTleInfoTransform::assColorToArgb(text, &ok);
}

/// `color` with the red, green and blue of the argument, or those of the line's style.
quint32 withColor(quint32 color, QStringView argument, quint32 ofStyle)
{
    bool ok = false;
    const quint32 value = hexArgument(argument, ok);
    return (color & 0xFF000000) | ((ok ? value : ofStyle) & 0x00FFFFFF);
}

quint32 withAlpha(quint32 color, QStringView argument, quint32 ofStyle)
{
    bool ok = false;
    // The last byte of an ASS colour is its red.
    const quint32 transparency = hexArgument(argument, ok) >> 16 & 0xFF;
    return (color & 0x00FFFFFF) | (ok ? (255 - transparency) << 24 : ofStyle & 0xFF000000);
}

/// Changes the colours of `style` that the tag is about, if it is one for colours.
void readColorTag(int tag, QStringView argument, const TextStyle &ofStyle, TextStyle &style)
{
    static const struct
    {
        Tag alpha;
        Tag color;
        quint32 TextStyle::*value;
    } kColors[] = {
        {TagAlphaFont, TagColorFont, &TextStyle::fontColor},
        {TagAlphaOutline, TagColorOutline, &TextStyle::outlineColor},
        {TagAlphaBack, TagColorBack, &TextStyle::backColor},
    };
    for (const auto &known : kColors) {
        quint32 &value = style.*known.value;
        if (tag == TagAlpha || tag == known.alpha)
            value = withAlpha(value, argument, ofStyle.*known.value);
        else if (tag == known.color)
            value = withColor(value, argument, ofStyle.*known.value);
    }
}

int flagArgument(QStringView argument, int ofStyle)
{
    int value = 0;
    return TextNumber::read(argument, value) ? value != 0 : ofStyle;
}

double positiveArgument(QStringView argument, double ofStyle)
{
    double value = 0.0;
    return TextNumber::read(argument, value) && value > 0.0 ? value : ofStyle;
}

}  // namespace

AssOverrideTags::AssOverrideTags(const AssScript &script, const AssStyle &style,
                                 const FindStyle &findStyle, StyledText &text)
    : m_script(script)
    , m_style(style)
    , m_findStyle(findStyle)
    , m_text(text)
    , m_wrapStyle(script.wrapStyle)
    , m_angle(style.line.angle)
{
}

void AssOverrideTags::read(QStringView block)
{
    auto start = block.indexOf(QLatin1Char('\\'));
    while (start >= 0) {
        // The tag ends at the next backslash outside of brackets.
        auto end = start + 1;
        for (int depth = 0; end < block.size(); ++end) {
            const QChar character = block.at(end);
            if (character == QLatin1Char('('))
                ++depth;
            else if (character == QLatin1Char(')'))
                depth = std::max(depth - 1, 0);
            else if (character == QLatin1Char('\\') && depth == 0)
                break;
        }
        readTag(block.mid(start + 1, end - start - 1).trimmed());
        start = end < block.size() ? end : -1;
    }
}

void AssOverrideTags::readTag(QStringView tag)
{
    for (const TagName &known : kTags) {
        const QLatin1String name(known.name);
        if (!tag.startsWith(name))
            continue;
        const QStringView argument = tag.mid(name.size()).trimmed();
        if (known.tag >= TagAlignment && known.tag <= TagWrapStyle)
            readLineTag(known.tag, argument);
        else if (known.tag != TagNone)
            readTextTag(known.tag, argument);
        return;
    }
}

void AssOverrideTags::readLineTag(int tag, QStringView argument)
{
    double number = 0.0;
    const bool hasNumber = TextNumber::read(argument, number);
    const int whole = static_cast<int>(number);
    switch (tag) {
    case TagAlignment:
        if (m_alignment == 0 && whole >= 1 && whole <= 9)
            m_alignment = whole;
        break;
    case TagLegacyAlignment:
        if (m_alignment == 0 && whole >= 1 && whole <= 11)
            m_alignment = SubTiTleInfoTransform::legacyAlignment(whole);
        break;
    case TagPosition:
        readPosition(argument);
        break;
    case TagAngle:
        if (!m_text.hasVisible())
            m_angle = hasNumber ? SubTiTleInfoTransform::reverseAngle(number) : m_style.line.angle;
        break;
    case TagDrawing:
        m_isDrawing = whole > 0;
        break;
    case TagWrapStyle:
        m_wrapStyle = hasNumber ? whole : m_script.wrapStyle;
        break;
    }
}

void AssOverrideTags::readPosition(QStringView argument)
{
    if (m_hasPosition || !argument.startsWith(QLatin1Char('(')))
        return;
    const auto comma = argument.indexOf(QLatin1Char(','));
    if (comma < 0 || !TextNumber::read(argument.mid(1, comma - 1), m_posX) ||
        !TextNumber::read(argument.mid(comma + 1), m_posY))
        return;
    m_hasPosition = true;
}

void AssOverrideTags::readTextTag(int tag, QStringView argument)
{
    const TextStyle &own = m_style.text;
    TextStyle style = m_text.style();
    double number = 0.0;
    readColorTag(tag, argument, own, style);
    switch (tag) {
    case TagBold:  // 1, or a weight
        style.bold =
            TextNumber::read(argument, number) ? number == 1.0 || number >= 600.0 : own.bold;
        break;
    case TagItalic:
        style.italic = flagArgument(argument, own.italic);
        break;
    case TagUnderline:
        style.underline = flagArgument(argument, own.underline);
        break;
    case TagFamily:
        style.family = argument.isEmpty() ? own.family : argument.toString();
        break;
    case TagSize: {
        const bool isRelative =
            argument.startsWith(QLatin1Char('+')) || argument.startsWith(QLatin1Char('-'));
        if (isRelative && TextNumber::read(argument, number))
            style.scale = std::clamp(style.scale * (1.0 + number / 10.0), 0.0, 1e6);
        else if (TextNumber::read(argument, number) && number > 0.0)
            style.scale = SubTiTleInfoTransform::assSizeToScale(number, m_script.info.playResY);
        else
            style.scale = own.scale;
        break;
    }
    case TagStretchX:
        style.stretchX = positiveArgument(argument, own.stretchX);
        break;
    case TagStretchY:
        style.stretchY = positiveArgument(argument, own.stretchY);
        break;
    case TagBorder:
        style.outlineWidth = TextNumber::read(argument, number) && number >= 0.0
                                 ? number * 576.0 / m_script.outlineResY
                                 : own.outlineWidth;
        break;
    case TagReset: {
        const AssStyle *named = argument.isEmpty() ? nullptr : m_findStyle(argument);
        style = named ? named->text : own;
        break;
    }
    }
    m_text.setStyle(style);
}

void AssOverrideTags::applyTo(QBaseSubtitleInfo &line) const
{
    constexpr double kFarthest = 98.0;  // -100 means "not set"
    if (m_alignment != 0)
        line.alignment = m_alignment;
    line.angle = m_angle;
    if (!m_hasPosition)
        return;
    line.useAlignment = false;
    line.posX = std::clamp(m_posX / m_script.info.playResX, -kFarthest, kFarthest);
    line.posY = std::clamp(m_posY / m_script.info.playResY, -kFarthest, kFarthest);
    line.posAnchor = line.alignment;
}
