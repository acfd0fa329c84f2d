#pragma once

#include "QVXWidget.h"

/// The central widget as the menu bar and the output toolbar see it: what their entries and
/// buttons do there. It decides itself whether there is anything to do.
class WorkspaceCommands : public QVXWidget
{
public:
    using QVXWidget::QVXWidget;

    virtual void OnActImportMediaFile() = 0;

    virtual void OnBtnUndo() = 0;
    virtual void OnbtnRedo() = 0;
    virtual void OnActCpoyBkChunk() = 0;
    virtual void OnActPasteBkChunk() = 0;
    virtual void QnActDeleteBkChunk() = 0;
    virtual void OnActionNewSubtitle() = 0;
    virtual void OnActionPreSubtitle() = 0;
    virtual void OnActionNextSubtitle() = 0;
    virtual void OnActionSplite() = 0;
    virtual void OnActSelectAllBkChunk() = 0;
    virtual void OnActionDeSelectAll() = 0;
    virtual void OnActionSearch() = 0;

    virtual void OnActPlayOrPause() = 0;
    virtual void OnActFullOrRestore() = 0;
    virtual void OnBtnAddScale() = 0;
    virtual void OnBtnSubScale() = 0;
    virtual void OnFitTimeline() = 0;
    virtual void OnActBeginBkChunk() = 0;
    virtual void OnActEndBkChunk() = 0;

    virtual void OnActExportSubtitleFile() = 0;

    /// Writes the timeline back into the current list; false when there is none.
    virtual bool OnSaveTmpSubtitleList() = 0;
    /// A list was chosen, renamed or deleted; `bCurChange` when another list may be current now.
    virtual void OnSubtitleListOperat(bool bCurChange) = 0;
};
