#include "QSubtitleInfoList.h"

#include <algorithm>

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
