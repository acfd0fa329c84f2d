#include "EmbeddedSubtitles.h"

#include "RowStart.h"
#include "orv_media.h"

#include <algorithm>

namespace {

constexpr qint64 kLongestEndlessMs = 10000;

qint64 toMilliseconds(qint64 microseconds)
{
    return (microseconds + 500) / 1000;
}

/// An event without a length lasts until the next one of its stream.
void finishEndless(std::vector<QBaseSubtitleInfo> &lines)
{
    qint64 next = SubtitleFileReader::kMaxTimeMs;
    for (std::size_t i = lines.size(); i > 0; --i) {
        QBaseSubtitleInfo &line = lines[i - 1];
        if (i < lines.size() && lines[i].startTime > line.startTime)
            next = lines[i].startTime;
        if (line.duration == 0)
            line.duration = std::min(next - line.startTime, kLongestEndlessMs);
    }
}

}  // namespace

EmbeddedSubtitles::EmbeddedSubtitles(void *reader, int videoHeightPx)
    : m_reader(reader)
{
    OrvReader *const medium = static_cast<OrvReader *>(reader);
    const int count = OrvReaderGetSubtitleCount(medium);
    m_streams.resize(static_cast<std::size_t>(std::max(count, 0)));
    for (int i = 0; i < count; ++i) {
        Stream &stream = m_streams[static_cast<std::size_t>(i)];
        const int kind = OrvReaderGetSubtitleKind(medium, i);
        stream.isText = kind == OrvSubtitlePlain || kind == OrvSubtitleAss;
        stream.list.number = i + 1;
        stream.list.name = QString::fromUtf8(OrvReaderGetSubtitleTitle(medium, i)).simplified();
        if (stream.list.name.isEmpty())
            stream.list.name =
                QString::fromUtf8(OrvReaderGetSubtitleLanguage(medium, i)).simplified();
        if (kind == OrvSubtitleAss) {
            stream.reader = AssReader(videoHeightPx);
            const QString header = QString::fromUtf8(OrvReaderGetSubtitleHeader(medium, i));
            const bool isRead = stream.reader.readHeader(header, {}) == SubtitleFileReader::ReadOk;
            stream.list.data.hasScript = isRead;
            stream.list.data.script = stream.reader.scriptInfo();
        } else {
            stream.reader.setPlainText(true);
        }
    }
}

bool EmbeddedSubtitles::readNext()
{
    int index = -1;
    int64_t start = 0;
    int64_t duration = 0;
    const char *fields =
        OrvReaderReadSubtitle(static_cast<OrvReader *>(m_reader), &index, &start, &duration);
    if (!fields)
        return false;
    if (index < 0 || index >= static_cast<int>(m_streams.size()))
        return true;
    Stream &stream = m_streams[static_cast<std::size_t>(index)];
    std::vector<QBaseSubtitleInfo> &lines = stream.list.data.lines;
    const qint64 startMs = toMilliseconds(start);
    const qint64 endMs = toMilliseconds(start + duration);
    QBaseSubtitleInfo line;
    if (!stream.isText || !stream.isComplete || startMs < 0 ||
        endMs > SubtitleFileReader::kMaxTimeMs ||
        !stream.reader.readEmbedded(QString::fromUtf8(fields), line))
        return true;
    if (lines.size() == SubtitleFileReader::kMaxLines) {
        qWarning("Subtitle stream %d has too many lines.", stream.list.number);
        stream.isComplete = false;
        lines.clear();
        return true;
    }
    line.startTime = startMs;
    line.duration = duration > 0 ? std::max<qint64>(endMs - startMs, 1) : 0;
    lines.push_back(std::move(line));
    return true;
}

bool EmbeddedSubtitles::isBrokenOff() const
{
    const bool hasText = std::any_of(m_streams.begin(), m_streams.end(),
                                     [](const Stream &stream) { return stream.isText; });
    return hasText && OrvReaderHasFailed(static_cast<OrvReader *>(m_reader));
}

std::vector<EmbeddedSubtitles::List> EmbeddedSubtitles::takeLists()
{
    std::vector<List> lists;
    for (Stream &stream : m_streams) {
        std::vector<QBaseSubtitleInfo> &lines = stream.list.data.lines;
        if (lines.empty())
            continue;
        AssReader::sortLines(lines);
        finishEndless(lines);
        RowStart::setIn(stream.list.data);
        lists.push_back(std::move(stream.list));
    }
    return lists;
}
