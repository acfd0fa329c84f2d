#include "AssWriter.h"

#include "SubTiTleInfoTransform.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr ushort kWordJoiner = 0x2060;

/// As few digits as possible, in any language with a point.
QString number(double value, int decimals = 3)
{
    QString text = QString::number(value, 'f', decimals);
    while (text.endsWith(QLatin1Char('0')))
        text.chop(1);
    if (text.endsWith(QLatin1Char('.')))
        text.chop(1);
    return text.isEmpty() || text == QLatin1String("-0") ? QStringLiteral("0") : text;
}

/// One field of a line whose fields are separated by commas.
QString field(QString text)
{
    for (QChar &character : text) {
        if (character == QLatin1Char(',') || character == QLatin1Char('\n') ||
            character == QLatin1Char('\r'))
            character = QLatin1Char(' ');
    }
    return text;
}

bool hasBox(const QBaseSubtitleInfo &line)
{
    return line.boxColor >> 24 != 0;
}

enum BorderStyle {
    OutlineOnly = 1,
    BoxInOutlineColor = 3,  // all renderers draw it, but no outline with it
    OutlineAndBox = 4,      // some leave the box out; it does not turn with the text
};

BorderStyle borderStyleOf(const QBaseSubtitleInfo &line)
{
    if (!hasBox(line))
        return OutlineOnly;
    const bool vanishesInBox =
        line.outlineColor == line.boxColor || (line.outlineColor | 0xFF000000) == line.boxColor;
    const bool showsOutline =
        line.outlineWidth > 0.0 && line.outlineColor >> 24 != 0 && !vanishesInBox;
    return showsOutline && line.angle % 360 == 0 ? OutlineAndBox : BoxInOutlineColor;
}

int alignmentOf(const QBaseSubtitleInfo &line)
{
    if (!line.useAlignment && !line.hasFreePlace())
        return 7;  // where the preview shows a line without any place
    return line.alignment >= 1 && line.alignment <= 9 ? line.alignment : 2;
}

/// -1 has Arabic and Hebrew rows begin at the right. Other renderers than libass take it for a
/// font's set of characters, so no other line has it.
int encodingOf(const QBaseSubtitleInfo &line)
{
    return !line.beginsAtLeft && line.hasRightToLeftLetters() ? -1 : 1;
}

/// Whether two lines need the same style. Only a quick test: equal fields are found later.
bool isDrawnAlike(const QBaseSubtitleInfo &a, const QBaseSubtitleInfo &b)
{
    return a.fontFamily == b.fontFamily && a.scaleX == b.scaleX && a.scaleY == b.scaleY &&
           a.bold == b.bold && a.italic == b.italic && a.underline == b.underline &&
           a.fontColor == b.fontColor && a.outlineColor == b.outlineColor &&
           a.backColor == b.backColor && a.boxColor == b.boxColor &&
           a.outlineWidth == b.outlineWidth && a.angle == b.angle && a.marginH == b.marginH &&
           a.marginV == b.marginV && alignmentOf(a) == alignmentOf(b) &&
           encodingOf(a) == encodingOf(b);
}

void appendText(const QString &text, QString &out)
{
    const QChar *at = text.constData();
    const QChar *const end = at + text.size();
    while (at != end) {
        const QChar *special = std::find_if(at, end, [](QChar character) {
            const ushort code = character.unicode();
            return code == '\n' || code == '{' || code == '}' || code == '\\' ||
                   code == QChar::Nbsp;
        });
        out.append(at, static_cast<int>(special - at));
        if (special == end)
            return;
        at = special + 1;
        out += QLatin1Char('\\');
        if (*special == QLatin1Char('\n')) {
            out += QLatin1Char('N');
        } else if (*special == QChar(QChar::Nbsp)) {
            out += QLatin1Char('h');
        } else if (*special != QLatin1Char('\\')) {
            out += *special;
        } else if (at == end || QStringLiteral("Nnh{}").contains(*at)) {
            out += QChar(kWordJoiner);  // or it would be an escape with what follows
        }
    }
}

}  // namespace

AssWriter::AssWriter(const AssFileScriptInfo &script, const QSize &pictureSize)
    : m_script(script)
    , m_pictureSize(pictureSize)
{
    const AssFileScriptInfo usual;
    if (m_script.playResX < 1)
        m_script.playResX = usual.playResX;
    if (m_script.playResY < 1)
        m_script.playResY = usual.playResY;
}

QString AssWriter::text(const std::vector<QBaseSubtitleInfo> &lines)
{
    const QBaseSubtitleInfo *previous = nullptr;
    QString style;
    for (const QBaseSubtitleInfo &line : lines) {
        if (!previous || !isDrawnAlike(*previous, line))
            style = styleName(line);
        appendEvent(line, style);
        previous = &line;
    }
    if (lines.empty())
        styleName(QBaseSubtitleInfo());
    return header() + m_styles +
           QLatin1String(
               "\n[Events]\n"
               "Format: Layer, Start, End, Style, Name, MarginL, MarginR, MarginV, Effect, "
               "Text\n") +
           m_events;
}

QString AssWriter::header() const
{
    // Without it, renderers stretch the letters with the pixels of an anamorphic video.
    QString layout;
    if (!m_pictureSize.isEmpty()) {
        layout = QStringLiteral("LayoutResX: %1\nLayoutResY: %2\n")
                     .arg(m_pictureSize.width())
                     .arg(m_pictureSize.height());
    }
    return QStringLiteral(
               "[Script Info]\n"
               "ScriptType: v4.00+\n"
               "Collisions: %1\n"
               "PlayResX: %2\n"
               "PlayResY: %3\n"
               "%4"
               "Timer: %5\n"
               "WrapStyle: 0\n"
               "ScaledBorderAndShadow: yes\n"
               "\n"
               "[V4+ Styles]\n"
               "Format: Name, Fontname, Fontsize, PrimaryColour, SecondaryColour, "
               "OutlineColour, BackColour, Bold, Italic, Underline, StrikeOut, ScaleX, "
               "ScaleY, Spacing, Angle, BorderStyle, Outline, Shadow, Alignment, MarginL, "
               "MarginR, MarginV, Encoding\n")
        .arg(field(m_script.collisions), QString::number(m_script.playResX),
             QString::number(m_script.playResY), layout, QString::number(m_script.timer, 'f', 4));
}

QString AssWriter::styleName(const QBaseSubtitleInfo &line)
{
    const QString fields = styleFields(line);
    QString &name = m_names[fields];
    if (name.isEmpty()) {
        const int others = m_names.size() - 1;
        name = others == 0 ? QStringLiteral("Default") : QStringLiteral("Style%1").arg(others);
        m_styles += QLatin1String("Style: ") + name + QLatin1Char(',') + fields + QLatin1Char('\n');
    }
    return name;
}

QString AssWriter::styleFields(const QBaseSubtitleInfo &line) const
{
    const auto flag = [](int value) {
        return value > 0 ? QStringLiteral("-1") : QStringLiteral("0");
    };
    const auto margin = [](double fraction, int resolution) {
        return QString::number(std::max(std::lround(fraction * resolution), 0L));
    };
    const double scaleY = std::max(line.scaleY, 0.00001);
    const QString color = SubTiTleInfoTransform::argbToAssColor(line.fontColor);
    double outline = line.outlineWidth * m_script.playResY / 576.0;
    const BorderStyle border = borderStyleOf(line);
    if (border == BoxInOutlineColor)
        outline = std::max(outline, 0.01);  // without an outline, renderers draw no box
    const QString side = margin(line.marginH, m_script.playResX);
    const QStringList fields = {
        field(line.fontFamily),
        number(SubTiTleInfoTransform::scaleToAssSize(scaleY, m_script.playResY)),
        color,
        color,
        SubTiTleInfoTransform::argbToAssColor(border == BoxInOutlineColor ? line.boxColor
                                                                          : line.outlineColor),
        SubTiTleInfoTransform::argbToAssColor(border == OutlineAndBox ? line.boxColor
                                                                      : line.backColor),
        flag(line.bold),
        flag(line.italic),
        flag(line.underline),
        QStringLiteral("0"),
        number(100.0 * line.scaleX / scaleY),
        QStringLiteral("100"),
        QStringLiteral("0"),
        QString::number(SubTiTleInfoTransform::reverseAngle(line.angle)),
        QString::number(border),
        number(outline),
        QStringLiteral("0"),
        QString::number(alignmentOf(line)),
        side,
        side,
        margin(line.marginV, m_script.playResY),
        QString::number(encodingOf(line)),
    };
    return fields.join(QLatin1Char(','));
}

void AssWriter::appendEvent(const QBaseSubtitleInfo &line, const QString &style)
{
    // Both times are rounded alike, so that lines that touch go on touching.
    const auto rounded = [](qint64 time) {
        return (std::max<qint64>(time, 0) + 5) / 10 * 10;
    };
    const qint64 start = rounded(line.startTime);
    const qint64 end = std::max(rounded(line.startTime + line.duration), start + 10);
    m_events += QLatin1String("Dialogue: ");
    m_events += QString::number(line.layer);
    m_events += QLatin1Char(',');
    m_events += SubTiTleInfoTransform::formatAssTime(start);
    m_events += QLatin1Char(',');
    m_events += SubTiTleInfoTransform::formatAssTime(end);
    m_events += QLatin1Char(',');
    m_events += style;
    m_events += QLatin1String(",,0,0,0,,");
    if (line.hasFreePlace())
        appendPosition(line);
    appendText(line.text, m_events);
    m_events += QLatin1Char('\n');
}

void AssWriter::appendPosition(QBaseSubtitleInfo line)
{
    line.posX = line.posX > -100.0 ? line.posX : 0.0;
    line.posY = line.posY > -100.0 ? line.posY : 0.0;
    // Renderers justify the rows of a text by the point that is named, and turn it about that.
    const QSize shape =
        m_pictureSize.isEmpty() ? QSize(m_script.playResX, m_script.playResY) : m_pictureSize;
    line.anchorToUpperEdge(double(shape.width()) / shape.height());
    const int anchor = line.posAnchor >= 1 && line.posAnchor <= 9 ? line.posAnchor : 7;
    m_events += QStringLiteral("{\\an%1\\pos(%2,%3)}")
                    .arg(QString::number(anchor), number(line.posX * m_script.playResX, 2),
                         number(line.posY * m_script.playResY, 2));
}
