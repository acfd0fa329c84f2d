#include "AnalySubtitleInfo.h"

#include <algorithm>
#include <array>

AnalySubtitleInfo::AnalySubtitleInfo(QObject *parent)
    : ReaderThread(parent)
{
}

AnalySubtitleInfo::~AnalySubtitleInfo()
{
    OnStopImportFile();
}

void AnalySubtitleInfo::OnAnalySubtitleInfo(QString path, int kind)
{
    OnStopImportFile();
    m_path = std::move(path);
    m_type = static_cast<SubtitleFileType>(kind);
    m_data = SubtitleFileData();
    startPass();
}

bool AnalySubtitleInfo::read()
{
    const auto stopped = [this] {
        return isStopped();
    };
    if (SubtitleFileReader::readFile(m_path, m_type, m_data, stopped, m_videoHeightPx) !=
        SubtitleFileReader::ReadOk)
        return false;
    sortSrtItemList(m_data.lines);
    return true;
}

void AnalySubtitleInfo::getSubtitleInfo(std::vector<QBaseSubtitleInfo> &out) const
{
    out = m_data.lines;
}

AssFileScriptInfo *AnalySubtitleInfo::getAssScriptInfo()
{
    return m_data.hasScript ? &m_data.script : nullptr;
}

void AnalySubtitleInfo::sortSrtItemList(std::vector<QBaseSubtitleInfo> &lines)
{
    const auto startsBefore = [](const QBaseSubtitleInfo &a, const QBaseSubtitleInfo &b) {
        return a.startTime < b.startTime;
    };
    if (!std::is_sorted(lines.begin(), lines.end(), startsBefore))
        std::stable_sort(lines.begin(), lines.end(), startsBefore);

    std::array<qint64, 10> ends;
    ends.fill(std::numeric_limits<qint64>::min());
    for (QBaseSubtitleInfo &line : lines) {
        const auto free = std::find_if(ends.begin(), ends.end(),
                                       [&](qint64 end) { return end <= line.startTime; });
        if (free != ends.end())
            line.trackRow = static_cast<int>(free - ends.begin());
        if (line.trackRow >= 0 && line.trackRow < static_cast<int>(ends.size())) {
            qint64 &end = ends[line.trackRow];
            end = std::max(end, line.startTime + line.duration);
        }
    }
}
