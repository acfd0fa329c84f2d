#include "AssReader.h"

#include "AssColumns.h"
#include "AssFormats.h"
#include "AssSections.h"
#include "SubTiTleInfoTransform.h"
#include "TextNumber.h"

#include <algorithm>
#include <vector>

namespace {

enum StyleField {
    StyleName,
    StyleFontName,
    StyleFontSize,
    StylePrimaryColour,
    StyleOutlineColour,
    StyleBackColour,
    StyleBold,
    StyleItalic,
    StyleUnderline,
    StyleScaleX,
    StyleScaleY,
    StyleAngle,
    StyleBorderStyle,
    StyleOutline,
    StyleAlignment,
    StyleMarginL,
    StyleMarginR,
    StyleMarginV,
    StyleEncoding,
    StyleAlphaLevel,
    StyleFieldCount,
};

using StyleColumns = AssColumns<StyleFieldCount>;

constexpr StyleColumns::Names kNames = {
    "name",       "fontname", "fontsize",    "primarycolour", "outlinecolour",
    "backcolour", "bold",     "italic",      "underline",     "scalex",
    "scaley",     "angle",    "borderstyle", "outline",       "alignment",
    "marginl",    "marginr",  "marginv",     "encoding",      "alphalevel",
};
/// Renderers draw the outline in the colour of the shadow, never in "TertiaryColour".
constexpr StyleColumns::Names kLegacyNames = {
    "name",      "fontname",  "fontsize", "primarycolour", "backcolour", "backcolour",  "bold",
    "italic",    "underline", "scalex",   "scaley",        "angle",      "borderstyle", "outline",
    "alignment", "marginl",   "marginr",  "marginv",       "encoding",   "alphalevel",
};

struct StyleLine
{
    QStringView text;
    QStringView format;
    bool isLegacy;
};

bool isNonzero(QStringView text)
{
    double value = 0.0;
    return TextNumber::read(text, value) && value != 0.0;
}

double positiveOr(QStringView text, double absent)
{
    double value = 0.0;
    return TextNumber::read(text, value) && value > 0.0 ? value : absent;
}

void readColor(QStringView text, quint32 &color)
{
    bool ok = false;
    const quint32 value = SubTiTleInfoTransform::assColorToArgb(text, &ok);
    if (ok)
        color = value;
}

/// A margin as a fraction of the picture; an absent one keeps its value. Renderers take whole
/// units.
void readMargin(QStringView text, int resolution, double &margin)
{
    int value = 0;
    if (TextNumber::read(text, value))
        margin = std::clamp(value / double(resolution), 0.0, 1.0);
}

/// The colours of old styles have no transparency of their own; one level fades them all.
void readAlphaLevel(QStringView text, TextStyle &style)
{
    int level = 0;
    TextNumber::read(text, level);
    const int alpha = 255 - std::clamp(level, 0, 255);
    for (quint32 *color : {&style.fontColor, &style.outlineColor, &style.backColor})
        *color = SubTiTleInfoTransform::setAlpha(*color, alpha);
}

void readAlignment(QStringView text, bool isLegacy, int &alignment)
{
    int value = 0;
    if (!TextNumber::read(text, value))
        return;
    if (isLegacy)
        alignment = SubTiTleInfoTransform::legacyAlignment(value);
    else if (value >= 1 && value <= 9)
        alignment = value;
}

AssStyle readStyle(const StyleColumns &columns, const AssScript &whole, bool isLegacy)
{
    const AssFileScriptInfo &script = whole.info;
    AssStyle style;
    TextStyle &text = style.text;
    const QStringView family = columns[StyleFontName].trimmed();
    if (!family.isEmpty())
        text.family = family.toString();
    const double size = positiveOr(columns[StyleFontSize], 0.0);
    if (size > 0.0)
        text.scale = SubTiTleInfoTransform::assSizeToScale(size, script.playResY);
    text.stretchX = positiveOr(columns[StyleScaleX], 100.0);
    text.stretchY = positiveOr(columns[StyleScaleY], 100.0);
    readColor(columns[StylePrimaryColour], text.fontColor);
    readColor(columns[StyleOutlineColour], text.outlineColor);
    readColor(columns[StyleBackColour], text.backColor);
    if (isLegacy)
        readAlphaLevel(columns[StyleAlphaLevel], text);
    text.bold = isNonzero(columns[StyleBold]);
    text.italic = isNonzero(columns[StyleItalic]);
    text.underline = isNonzero(columns[StyleUnderline]);
    double outline = 0.0;
    if (TextNumber::read(columns[StyleOutline], outline) && outline >= 0.0)
        text.outlineWidth = outline * 576.0 / whole.outlineResY;

    readAlignment(columns[StyleAlignment], isLegacy, style.line.alignment);
    double angle = 0.0;
    if (TextNumber::read(columns[StyleAngle], angle))
        style.line.angle = SubTiTleInfoTransform::reverseAngle(angle);
    TextNumber::read(columns[StyleMarginL], style.marginL);
    TextNumber::read(columns[StyleMarginR], style.marginR);
    readMargin(columns[StyleMarginV], script.playResY, style.line.marginV);
    TextNumber::read(columns[StyleBorderStyle], style.borderStyle);
    int encoding = 0;
    TextNumber::read(columns[StyleEncoding], encoding);
    style.line.beginsAtLeft = encoding != -1;

    StyledText(text).applyTo(style.line);
    return style;
}

}  // namespace

SubtitleFileReader::Result AssReader::readHeader(QStringView text,
                                                 const std::function<bool()> &stopped)
{
    // The styles need the resolution, which may stand behind them.
    std::vector<StyleLine> styles;
    QStringView formats[2] = {AssFormats::kStyles, AssFormats::kLegacyStyles};
    AssSections sections(text, stopped);
    QStringView line;
    while (sections.next(line)) {
        if (sections.section() == AssSection::ScriptInfo)
            readScriptInfo(line);
        const QStringView format = AssSections::valueOf(line, QLatin1String("Format"));
        if (!format.isNull())
            m_outlineUnit.readFormat(sections.section(), format);
        const bool isLegacy = sections.section() == AssSection::LegacyStyles;
        if (!isLegacy && sections.section() != AssSection::Styles)
            continue;
        if (!format.isNull())
            formats[isLegacy] = format;
        const QStringView style = AssSections::valueOf(line, QLatin1String("Style"));
        if (style.isNull())
            continue;
        if (styles.size() == SubtitleFileReader::kMaxLines)  // an exported line may have its own
            return SubtitleFileReader::ReadFailed;
        styles.push_back({style, formats[isLegacy], isLegacy});
    }
    if (sections.isStopped())
        return SubtitleFileReader::ReadStopped;
    finishResolution();
    m_script.outlineResY = m_outlineUnit.resolution(text, styles.size(), m_script.info.playResY);

    StyleColumns current(kNames, AssFormats::kStyles);
    StyleColumns legacy(kLegacyNames, AssFormats::kLegacyStyles);
    const QChar *currentFormat[2] = {AssFormats::kStyles.data(), AssFormats::kLegacyStyles.data()};
    for (const StyleLine &style : styles) {
        StyleColumns &columns = style.isLegacy ? legacy : current;
        if (currentFormat[style.isLegacy] != style.format.data()) {
            columns.setFormat(style.format);
            currentFormat[style.isLegacy] = style.format.data();
        }
        if (!columns.split(style.text))
            continue;
        m_styles.insert(styleKey(columns[StyleName].trimmed()),
                        readStyle(columns, m_script, style.isLegacy));
    }
    return SubtitleFileReader::ReadOk;
}

void AssReader::readScriptInfo(QStringView line)
{
    const auto colon = line.indexOf(QLatin1Char(':'));
    if (colon < 0)
        return;
    const QStringView name = line.left(colon).trimmed();
    const QStringView value = line.mid(colon + 1).trimmed();
    m_outlineUnit.readInformation(name, value);
    const auto isNamed = [name](const char *wanted) {
        return name.compare(QLatin1String(wanted), Qt::CaseInsensitive) == 0;
    };
    int number = 0;
    const bool isSize = TextNumber::read(value, number) && number >= 1 && number <= kMaxResolution;
    if (isNamed("PlayResX")) {
        m_playResX = isSize ? number : 0;
    } else if (isNamed("PlayResY")) {
        m_playResY = isSize ? number : 0;
    } else if (isNamed("WrapStyle")) {
        TextNumber::read(value, m_script.wrapStyle);
    } else if (isNamed("Collisions") && !value.isEmpty()) {
        m_script.info.collisions = value.left(100).toString();
    } else if (isNamed("Timer")) {
        double timer = 0.0;
        if (TextNumber::read(value.left(100).toString().replace(',', '.'), timer) && timer > 0.0)
            m_script.info.timer = timer;
    }
}

void AssReader::finishResolution()
{
    // As the renderers of the format complete it: 4:3, but 1280 goes with 1024.
    int &x = m_script.info.playResX;
    int &y = m_script.info.playResY;
    x = m_playResX;
    y = m_playResY;
    if (x == 0 && y == 0) {
        x = 384;
        y = 288;
    } else if (x == 0) {
        x = y == 1024 ? 1280 : std::max(y * 4 / 3, 1);
    } else if (y == 0) {
        y = x == 1280 ? 1024 : std::max(x * 3 / 4, 1);
    }
}
