#include "QSubtitleInfoList.h"

#include <algorithm>

QSubtitleInfoList::QSubtitleInfoList(std::vector<QBaseSubtitleInfo> lines)
    : m_lines(std::move(lines))
{
    for (QBaseSubtitleInfo &line : m_lines)
        line.keepFirstLook();
    m_shownLines = m_lines;
}

void QSubtitleInfoList::setName(QString name)
{
    m_name = std::move(name);
}

void QSubtitleInfoList::getData(std::vector<QBaseSubtitleInfo> &out) const
{
    out = m_lines;
}

void QSubtitleInfoList::getShowData(std::vector<QBaseSubtitleInfo> &out) const
{
    out = m_shownLines;
}

void QSubtitleInfoList::setData(std::vector<QBaseSubtitleInfo> lines)
{
    m_lines = std::move(lines);
}

void QSubtitleInfoList::setShowData(std::vector<QBaseSubtitleInfo> lines)
{
    m_shownLines = std::move(lines);
}

void QSubtitleInfoList::setHideTrackRow(std::vector<int> rows)
{
    m_hiddenRows = std::move(rows);
}

bool QSubtitleInfoList::isHideTrackRow(int row) const
{
    return std::find(m_hiddenRows.begin(), m_hiddenRows.end(), row) != m_hiddenRows.end();
}

void QSubtitleInfoList::setExported(bool withLooks)
{
    const auto isRestyled = [](const QBaseSubtitleInfo &line) {
        return line.isRestyled();
    };
    const bool hasHiddenLines = m_shownLines.size() < m_lines.size();
    const bool isComplete =
        withLooks || std::none_of(m_shownLines.begin(), m_shownLines.end(), isRestyled);
    m_isEdited = m_isEdited && (hasHiddenLines || !isComplete);
}
