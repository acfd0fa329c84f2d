#include "SrtReader.h"

#include "SrtText.h"
#include "SubTiTleInfoTransform.h"
#include "TextNumber.h"

#include <algorithm>

namespace {

constexpr int kMaxTimingLine = 300;

bool isBlank(QStringView line)
{
    // A no-break space is no blank: it stands for an empty line that belongs to the text.
    return std::all_of(line.begin(), line.end(), [](QChar character) {
        return character.isSpace() && character != QChar(QChar::Nbsp);
    });
}

/// Without the blank lines before and after the text.
QStringView withoutBlankEnds(QStringView text)
{
    for (;;) {
        const auto end = text.indexOf(QLatin1Char('\n'));
        if (end < 0 || !isBlank(text.left(end)))
            break;
        text = text.mid(end + 1);
    }
    for (;;) {
        const auto begin = text.lastIndexOf(QLatin1Char('\n')) + 1;
        if (!isBlank(text.mid(begin)))
            return text;
        if (begin == 0)
            return {};
        text.truncate(begin - 1);
    }
}

/// "00:00:01,000 --> 00:00:02,500" and its relatives; what follows the second time is ignored.
bool readTimingLine(QStringView line, qint64 &start, qint64 &end)
{
    if (line.size() >= kMaxTimingLine)
        return false;
    const auto arrow = line.indexOf(QLatin1String("->"));
    if (arrow < 0)
        return false;
    QStringView first = line.left(arrow);
    if (first.endsWith(QLatin1Char('-')))
        first.chop(1);
    int length = 0;
    return SubTiTleInfoTransform::parseTime(first, start) &&
           SubTiTleInfoTransform::parseTime(line.mid(arrow + 2), end, &length);
}

}  // namespace

SrtReader::SrtReader(const QString &text, const std::function<bool()> &stopped)
    : m_text(text)
    , m_lines(text, stopped)
{
}

SubtitleFileReader::Result SrtReader::read(SubtitleFileData &data)
{
    int cues = 0;
    QStringView line;
    while (m_lines.next(line)) {
        qint64 start = 0;
        qint64 end = 0;
        if (!readTimingLine(line, start, end)) {
            m_afterGap = m_previous.isNull() || isBlank(m_previous);
            m_previous = line;
            continue;
        }
        if (++cues > SubtitleFileReader::kMaxLines)
            return SubtitleFileReader::ReadFailed;
        const qint64 number = numberOfNextCue();
        finishCue(number >= 0 ? m_previous.begin() : line.begin(), data);
        m_number = number;
        m_start = start;
        m_isReadable = m_times.read(start, end, m_duration);
        m_textBegin = line.end();
        m_previous = {};
    }
    if (m_lines.isStopped())
        return SubtitleFileReader::ReadStopped;
    finishCue(m_text.constData() + m_text.size(), data);
    return data.lines.empty() ? SubtitleFileReader::ReadFailed : SubtitleFileReader::ReadOk;
}

qint64 SrtReader::numberOfNextCue() const
{
    qint64 number = -1;
    if (!TextNumber::readDigits(m_previous.trimmed(), number))
        return -1;
    // Without a gap before it, a number is text unless it continues the count.
    return m_afterGap || (m_number >= 0 && number == m_number + 1) ? number : -1;
}

void SrtReader::finishCue(const QChar *textEnd, SubtitleFileData &data)
{
    if (!m_isReadable)
        return;
    QBaseSubtitleInfo line;
    if (!SrtText::read(withoutBlankEnds(QStringView(m_textBegin, textEnd)), line))
        return;
    line.startTime = m_start;
    line.duration = m_duration;
    data.lines.push_back(std::move(line));
}
