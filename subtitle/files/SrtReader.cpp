#include "SrtReader.h"

#include "SrtText.h"
#include "SrtTiming.h"
#include "TextNumber.h"

#include <algorithm>

namespace {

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
        qint64 number = -1;
        TextNumber::readDigits(SrtTiming::withPlainSigns(m_previous), number);
        // Without a gap before it, a number is text unless it continues the count.
        const bool isNumbered =
            number >= 0 && (m_afterGap || (m_number >= 0 && number == m_number + 1));
        const SrtTiming timing = SrtTiming::of(line, isNumbered);
        if (timing.kind == SrtTiming::Kind::Text) {
            m_afterGap = m_previous.isNull() ? cues == 0 || m_number >= 0 : isBlank(m_previous);
            m_previous = line;
            continue;
        }
        if (++cues > SubtitleFileReader::kMaxLines)
            return SubtitleFileReader::ReadFailed;
        finishCue(isNumbered ? m_previous.begin() : line.begin(), data);
        // After a number that is missing or wrong the count goes on, or all texts that follow would
        // keep theirs.
        if (isNumbered || m_number >= 0)
            m_number = number >= 0 ? number : m_number + 1;
        m_start = timing.startMs;
        m_isReadable = timing.kind == SrtTiming::Kind::Readable &&
                       m_times.read(timing.startMs, timing.endMs, m_duration);
        m_textBegin = line.end();
        m_previous = {};
    }
    if (m_lines.isStopped())
        return SubtitleFileReader::ReadStopped;
    finishCue(m_text.constData() + m_text.size(), data);
    return data.lines.empty() ? SubtitleFileReader::ReadFailed : SubtitleFileReader::ReadOk;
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
