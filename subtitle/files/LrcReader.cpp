#include "LrcReader.h"

#include "LineTimes.h"
#include "SubTiTleInfoTransform.h"
#include "TextNumber.h"

#include <algorithm>

namespace {

/// "mm:ss" with a fraction after ".", "," or ":", or "hh:mm:ss.xx". Minutes may exceed 59.
bool readTime(QStringView text, qint64 &time)
{
    const auto colon = text.indexOf(QLatin1Char(':'));
    qint64 minutes = 0;
    if (colon < 1 || colon > 4 || !TextNumber::readDigits(text.left(colon), minutes))
        return false;
    QStringView seconds = text.mid(colon + 1);
    const bool hasHours = seconds.contains(QLatin1Char(':')) && seconds.contains(QLatin1Char('.'));
    if (hasHours)
        return SubTiTleInfoTransform::parseTime(text, time);

    QStringView fraction;
    const QChar *point = std::find_if(seconds.begin(), seconds.end(), [](QChar character) {
        return character < QLatin1Char('0') || character > QLatin1Char('9');
    });
    if (point != seconds.end()) {
        if (*point != QLatin1Char('.') && *point != QLatin1Char(',') && *point != QLatin1Char(':'))
            return false;
        fraction = QStringView(point + 1, seconds.end()).left(3);
        seconds = QStringView(seconds.begin(), point);
    }
    qint64 wholeSeconds = 0;
    qint64 part = 0;
    if (seconds.size() > 2 || !TextNumber::readDigits(seconds, wholeSeconds) ||
        (!fraction.isEmpty() && !TextNumber::readDigits(fraction, part)))
        return false;
    for (auto digits = fraction.size(); digits < 3; ++digits)
        part *= 10;
    time = (minutes * 60 + wholeSeconds) * 1000 + part;
    return true;
}

/// "[artist:name]" and the like.
bool isMetadata(QStringView tag)
{
    const auto colon = tag.indexOf(QLatin1Char(':'));
    return colon > 0 && std::all_of(tag.begin(), tag.begin() + colon,
                                    [](QChar character) { return character.isLetter(); });
}

/// Without the times of single words, "<mm:ss.xx>".
QString withoutWordTimes(QStringView text)
{
    constexpr int kLongestTime = 16;
    QString result;
    while (!text.isEmpty()) {
        const auto begin = text.indexOf(QLatin1Char('<'));
        if (begin < 0)
            break;
        result.append(text.data(), static_cast<int>(begin));
        text = text.mid(begin);
        const auto end = text.left(kLongestTime).indexOf(QLatin1Char('>'));
        qint64 time = 0;
        if (end > 0 && readTime(text.mid(1, end - 1), time)) {
            text = text.mid(end + 1);
        } else {
            result += text.front();
            text = text.mid(1);
        }
    }
    result.append(text.data(), static_cast<int>(text.size()));
    return result.trimmed();
}

}  // namespace

LrcReader::LrcReader(const QString &text, const std::function<bool()> &stopped)
    : m_lines(text, stopped)
{
}

SubtitleFileReader::Result LrcReader::read(SubtitleFileData &data)
{
    QStringView line;
    while (m_lines.next(line)) {
        if (!readLine(line.trimmed()))
            return SubtitleFileReader::ReadFailed;
    }
    if (m_lines.isStopped())
        return SubtitleFileReader::ReadStopped;
    for (Entry &entry : m_entries)
        entry.time = std::max<qint64>(entry.time - m_offset, 0);
    std::stable_sort(m_entries.begin(), m_entries.end(),
                     [](const Entry &a, const Entry &b) { return a.time < b.time; });
    addLines(data);
    return data.lines.empty() ? SubtitleFileReader::ReadFailed : SubtitleFileReader::ReadOk;
}

bool LrcReader::readLine(QStringView line)
{
    const std::size_t first = m_entries.size();
    while (line.startsWith(QLatin1Char('['))) {
        const auto end = line.indexOf(QLatin1Char(']'));
        if (end < 0)
            break;
        const QStringView tag = line.mid(1, end - 1).trimmed();
        qint64 time = 0;
        if (readTime(tag, time)) {
            if (m_entries.size() == SubtitleFileReader::kMaxLines)
                return false;
            if (time < SubtitleFileReader::kMaxTimeMs)
                m_entries.push_back({time, QString()});
        } else if (!isMetadata(tag)) {
            break;
        } else if (tag.startsWith(QLatin1String("offset"), Qt::CaseInsensitive)) {
            int offset = 0;
            if (TextNumber::read(tag.mid(tag.indexOf(QLatin1Char(':')) + 1), offset))
                m_offset = offset;
        }
        line = line.mid(end + 1).trimmed();
    }
    if (first == m_entries.size())
        return true;
    const QString text = withoutWordTimes(line);
    for (std::size_t i = first; i < m_entries.size(); ++i)
        m_entries[i].text = text;
    return true;
}

void LrcReader::addLines(SubtitleFileData &data) const
{
    LineTimes times;
    for (std::size_t i = 0, next = 0; i < m_entries.size(); ++i) {
        const Entry &entry = m_entries[i];
        while (next < m_entries.size() && m_entries[next].time <= entry.time)
            ++next;
        // The last line gets the common length, as every line without an end does.
        const qint64 end = next < m_entries.size() ? m_entries[next].time : entry.time;
        QBaseSubtitleInfo line;
        if (entry.text.isEmpty() || !times.read(entry.time, end, line.duration))
            continue;
        line.startTime = entry.time;
        line.text = entry.text;
        data.lines.push_back(std::move(line));
    }
}
