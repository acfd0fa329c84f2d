#pragma once

#include "WorkspaceCommands.h"

#include <QStringList>

/// A central widget that does nothing but note what it is asked for.
class RecordingWorkspace : public WorkspaceCommands
{
public:
    using WorkspaceCommands::WorkspaceCommands;

    void note(const QString &call) { m_calls << call; }
    QStringList calls() const { return m_calls; }
    /// Those since the last time.
    QStringList takeCalls()
    {
        QStringList calls;
        calls.swap(m_calls);
        return calls;
    }

    void OnActImportMediaFile() override { m_calls << "open"; }
    void OnBtnUndo() override { m_calls << "undo"; }
    void OnbtnRedo() override { m_calls << "redo"; }
    void OnActCpoyBkChunk() override { m_calls << "copy"; }
    void OnActPasteBkChunk() override { m_calls << "paste"; }
    void QnActDeleteBkChunk() override { m_calls << "delete"; }
    void OnActionNewSubtitle() override { m_calls << "new"; }
    void OnActionPreSubtitle() override { m_calls << "previous"; }
    void OnActionNextSubtitle() override { m_calls << "next"; }
    void OnActionSplite() override { m_calls << "split"; }
    void OnActSelectAllBkChunk() override { m_calls << "select all"; }
    void OnActionDeSelectAll() override { m_calls << "deselect all"; }
    void OnActionSearch() override { m_calls << "find"; }
    void OnActPlayOrPause() override { m_calls << "play"; }
    void OnActFullOrRestore() override { m_calls << "full screen"; }
    void OnBtnAddScale() override { m_calls << "zoom in"; }
    void OnBtnSubScale() override { m_calls << "zoom out"; }
    void OnFitTimeline() override { m_calls << "zoom to fit"; }
    void OnActBeginBkChunk() override { m_calls << "beginning"; }
    void OnActEndBkChunk() override { m_calls << "end"; }
    void OnActExportSubtitleFile() override { m_calls << "export"; }
    bool OnSaveTmpSubtitleList() override
    {
        m_calls << "save lists";
        return true;
    }
    void OnSubtitleListOperat(bool bCurChange) override
    {
        m_calls << (bCurChange ? "list changed" : "list renamed");
    }

private:
    QStringList m_calls;
};
