#pragma once

#include "AssFileScriptInfo.h"
#include "QBaseSubtitleInfo.h"

#include <atomic>
#include <memory>
#include <vector>

/// One list of subtitle lines: an imported file, an embedded stream or a new list. Only the
/// registry makes and deletes lists. One thread at a time may touch the contents.
class QSubtitleInfoList
{
public:
    QSubtitleInfoList(const QSubtitleInfoList &) = delete;
    QSubtitleInfoList &operator=(const QSubtitleInfoList &) = delete;

    /// Place in the registry.
    int getIndex() const { return m_index; }

    /// Free text, also unfit for a file name.
    QString getName() const { return m_name; }
    void setName(QString name);

    /// Null for lists that come from no ASS file.
    AssFileScriptInfo *getASSFileScriptInfo() const { return m_script.get(); }

    /// All lines, and those of the visible tracks, which are the ones to be exported.
    void getData(std::vector<QBaseSubtitleInfo> &out) const;
    void getShowData(std::vector<QBaseSubtitleInfo> &out) const;
    void setData(std::vector<QBaseSubtitleInfo> lines);
    void setShowData(std::vector<QBaseSubtitleInfo> lines);

    void setHideTrackRow(std::vector<int> rows);
    bool isHideTrackRow(int row) const;

    // GUI thread only
    /// Whether there are edits that no export has written.
    bool isEdited() const { return m_isEdited; }
    void setEdited() { m_isEdited = true; }
    /// The shown lines are in a file now, which has their looks and places or only texts and times.
    /// Lines of hidden tracks are not, and may be the edited ones.
    void setExported(bool withLooks);

private:
    friend class QSubtitleListManager;
    /// What the lines look like, they have from where they come.
    explicit QSubtitleInfoList(std::vector<QBaseSubtitleInfo> lines);

    std::atomic_int m_index{-1};  // renumbered by the registry, from any thread
    QString m_name;
    std::unique_ptr<AssFileScriptInfo> m_script;
    std::vector<QBaseSubtitleInfo> m_lines;
    std::vector<QBaseSubtitleInfo> m_shownLines;
    std::vector<int> m_hiddenRows;
    bool m_isEdited = false;
};
