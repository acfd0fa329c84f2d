#include "AssReader.h"

#include "AssColumns.h"
#include "AssFormats.h"
#include "AssSections.h"
#include "LineTimes.h"
#include "SubTiTleInfoTransform.h"
#include "TextNumber.h"

#include <algorithm>
#include <tuple>

namespace {

enum EventField {
    EventLayer,
    EventStart,
    EventEnd,
    EventStyle,
    EventMarginL,
    EventMarginR,
    EventMarginV,
    EventText,
    EventFieldCount,
};

using EventColumns = AssColumns<EventFieldCount>;

constexpr EventColumns::Names kEventNames = {"layer",   "start",   "end",     "style",
                                             "marginl", "marginr", "marginv", "text"};

int numberOr(QStringView text, int absent)
{
    int value = absent;
    TextNumber::read(text, value);
    return value;
}

/// What a backslash and `next` stand for; null when the backslash is text.
QChar escapedCharacter(QChar next, int wrapStyle)
{
    switch (next.unicode()) {
    case 'N':
        return QLatin1Char('\n');
    case 'n':
        return QLatin1Char(wrapStyle == 2 ? '\n' : ' ');
    case 'h':
        return QChar(QChar::Nbsp);
    case '{':
    case '}':
        return next;
    case 0x2060:  // the word joiner that keeps a backslash from being an escape
        return QLatin1Char('\\');
    default:
        return {};
    }
}

AssEvent eventOf(const EventColumns &columns)
{
    AssEvent event;
    event.layer = numberOr(columns[EventLayer], 0);
    event.style = columns[EventStyle].trimmed();
    event.marginL = numberOr(columns[EventMarginL], 0);
    event.marginR = numberOr(columns[EventMarginR], 0);
    event.marginV = numberOr(columns[EventMarginV], 0);
    event.text = columns[EventText];
    return event;
}

/// A line has one margin for both sides. The mean leaves a centred one its width and its rows; the
/// smaller margin keeps rows whole that the script forbids to break.
double sideMargin(int alignment, int wrapStyle, double left, double right)
{
    switch (alignment % 3) {
    case 0:
        return right;
    case 1:
        return left;
    default:
        return wrapStyle == 2 ? std::min(left, right) : (left + right) / 2.0;
    }
}

}  // namespace

AssReader::AssReader(int videoHeightPx)
    : m_outlineUnit(videoHeightPx)
{
    m_script.info.playResX = 384;
    m_script.info.playResY = 288;
}

SubtitleFileReader::Result AssReader::read(const QString &text, SubtitleFileData &data,
                                           const std::function<bool()> &stopped)
{
    const SubtitleFileReader::Result header = readHeader(text, stopped);
    if (header != SubtitleFileReader::ReadOk)
        return header;

    AssSections sections(text, stopped);
    EventColumns columns(kEventNames, AssFormats::kEvents);
    LineTimes times;
    int events = 0;
    int readable = 0;
    bool hasEvents = false;
    QStringView line;
    while (sections.next(line)) {
        if (sections.section() != AssSection::Events)
            continue;
        hasEvents = true;
        const QStringView format = AssSections::valueOf(line, QLatin1String("Format"));
        if (!format.isNull()) {
            columns.setFormat(format);
            continue;
        }
        const QStringView value = AssSections::valueOf(line, QLatin1String("Dialogue"));
        if (value.isNull())
            continue;
        if (++events > SubtitleFileReader::kMaxLines)
            return SubtitleFileReader::ReadFailed;
        qint64 start = 0;
        qint64 end = 0;
        qint64 duration = 0;
        if (!columns.split(value) ||
            !SubTiTleInfoTransform::parseTime(columns[EventStart], start) ||
            !SubTiTleInfoTransform::parseTime(columns[EventEnd], end) ||
            !times.read(start, end, duration))
            continue;
        ++readable;
        QBaseSubtitleInfo subtitle;
        if (!toLine(eventOf(columns), subtitle))
            continue;
        subtitle.startTime = start;
        subtitle.duration = duration;
        data.lines.push_back(std::move(subtitle));
    }
    if (sections.isStopped())
        return SubtitleFileReader::ReadStopped;
    if (!hasEvents || (events > 0 && readable == 0))
        return SubtitleFileReader::ReadFailed;

    sortLines(data.lines);
    data.hasScript = true;
    data.script = m_script.info;
    return SubtitleFileReader::ReadOk;
}

void AssReader::sortLines(std::vector<QBaseSubtitleInfo> &lines)
{
    const auto before = [](const QBaseSubtitleInfo &a, const QBaseSubtitleInfo &b) {
        return std::tie(a.startTime, a.layer) < std::tie(b.startTime, b.layer);
    };
    if (!std::is_sorted(lines.begin(), lines.end(), before))
        std::stable_sort(lines.begin(), lines.end(), before);
}

/// Stars before a name mean nothing.
QString AssReader::styleKey(QStringView name)
{
    while (name.startsWith(QLatin1Char('*')))
        name = name.mid(1);
    return name.toString();
}

const AssStyle *AssReader::findStyle(QStringView name) const
{
    const auto found = m_styles.constFind(styleKey(name));
    return found == m_styles.constEnd() ? nullptr : &*found;
}

bool AssReader::readEmbedded(const QString &fields, QBaseSubtitleInfo &line) const
{
    static const EventColumns s_columns(
        kEventNames,
        QStringLiteral("ReadOrder,Layer,Style,Name,MarginL,MarginR,MarginV,Effect,Text"));
    EventColumns columns = s_columns;
    return columns.split(fields) && toLine(eventOf(columns), line);
}

bool AssReader::toLine(const AssEvent &event, QBaseSubtitleInfo &line) const
{
    const AssStyle *style = m_styles.isEmpty() ? nullptr : findStyle(event.style);
    if (!style && !m_styles.isEmpty())
        style = findStyle(QStringLiteral("Default"));
    if (!style)
        style = &m_defaultStyle;

    line = style->line;
    bool hasDrawing = false;
    if (event.text.contains(QLatin1Char('{')) || event.text.contains(QLatin1Char('\\')))
        readStyledText(event.text, *style, line, hasDrawing);
    else
        line.text = event.text.toString();
    if (hasDrawing && QStringView(line.text).trimmed().isEmpty())
        return false;

    const double width = m_script.info.playResX;
    const double height = m_script.info.playResY;
    line.boxColor = style->boxColorOf(line);
    const int left = event.marginL != 0 ? event.marginL : style->marginL;
    const int right = event.marginR != 0 ? event.marginR : style->marginR;
    const double side = sideMargin(line.alignment, m_script.wrapStyle, left, right);
    line.marginH = std::clamp(side / width, 0.0, 1.0);
    if (event.marginV != 0)
        line.marginV = std::clamp(event.marginV / height, 0.0, 1.0);
    line.layer = event.layer;
    return true;
}

void AssReader::readStyledText(QStringView source, const AssStyle &style, QBaseSubtitleInfo &line,
                               bool &hasDrawing) const
{
    const AssOverrideTags::FindStyle find = [this](QStringView name) {
        return findStyle(name);
    };
    StyledText text(style.text);
    AssOverrideTags tags(m_script, style, find, text);
    const QChar *at = source.begin();
    const QChar *const end = source.end();
    const auto append = [&](QStringView part) {
        if (!tags.isDrawing())
            text.append(part);
    };
    bool canClose = true;  // a "}" may still follow
    while (at != end) {
        const QChar *special = std::find_if(at, end, [](QChar character) {
            return character == QLatin1Char('{') || character == QLatin1Char('\\');
        });
        append(QStringView(at, special));
        if (special == end)
            break;
        at = special + 1;
        const QChar next = at != end ? *at : QChar();
        if (*special == QLatin1Char('{')) {
            const bool isText = m_isPlainText && next != QLatin1Char('\\');
            const QChar *close = canClose && !isText ? std::find(at, end, QLatin1Char('}')) : end;
            if (close == end) {
                canClose = canClose && isText;
                append(QStringView(special, 1));
                continue;
            }
            tags.read(QStringView(at, close));
            hasDrawing = hasDrawing || tags.isDrawing();
            at = close + 1;
            continue;
        }
        const bool isText = m_isPlainText && next == QLatin1Char('n');
        const QChar escaped = isText ? QChar() : escapedCharacter(next, tags.wrapStyle());
        append(QStringView(escaped.isNull() ? special : &escaped, 1));
        if (!escaped.isNull())
            ++at;
    }
    text.applyTo(line);
    tags.applyTo(line);
}
