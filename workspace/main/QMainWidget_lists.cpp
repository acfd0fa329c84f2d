// The subtitle lists: how their lines come onto the timeline and back.
#include "AnalySubtitleInfo.h"
#include "MediaSuffixes.h"
#include "QInitTrackThread.h"
#include "QMainWidget.h"
#include "QProIndicatorDlg.h"
#include "QSubtitleListManager.h"
#include "QSubtitleProEditorView.h"
#include "QSubtitleProEditorWgt.h"
#include "QTLMenuManager.h"
#include "QTLPlayManager.h"
#include "QTLPlayWidget.h"
#include "QTextToSubtitles.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"
#include "RowStart.h"
#include "SubTiTleInfoTransform.h"
#include "SubtitleBlock.h"
#include "SubtitleSuffix.h"
#include "TreeRange.h"
#include "UndoPause.h"
#include "orv_global.h"

#include <QFileInfo>
#include <QUndoStack>

#include <algorithm>
#include <utility>

namespace {

constexpr qint64 kMicroseconds = 1000;  // in a millisecond

/// Where the lines of row 0 are: a timeline in the reverse layout has a placeholder before them.
int firstTrack(const QVXTimeLineWgt &timeline)
{
    return timeline.getIsReverse() ? 1 : 0;
}

QBaseSubtitleInfo lineToSave(const QMediaBlockChunk &block, int row)
{
    QBaseSubtitleInfo line = *subtitleLine(&block);
    // Both ends as the panel shows them: what was not touched stays as it was typed.
    const qint64 start = block.getBlockStartTime();
    const qint64 end = start + block.getBlockDuration();
    line.startTime = start / kMicroseconds;
    line.duration = end / kMicroseconds - start / kMicroseconds;
    line.trackRow = row;
    return line;
}

}  // namespace

// From a list to the timeline

void QMainWidget::OnSubtitleListOperat(bool bCurChange)
{
    const QSubtitleInfoList *list = m_lists->getCurItem();
    if (!list) {
        OnRefreshSubtitleChunk();
        m_timeline->undoManager()->setUndoEnable(false);
    } else if (bCurChange) {
        std::vector<QBaseSubtitleInfo> lines;
        list->getData(lines);
        InitTrackChunk(lines);
    }
}

void QMainWidget::InitTrackChunk(std::vector<QBaseSubtitleInfo> &subtitleInfo)
{
    OnPalyPause();
    m_playWidget->changeUpdatePlayer(false);
    m_timeline->setUpdatesEnabled(false);
    m_timeline->undoManager()->setUndoEnable(false);
    m_pendingLines = &subtitleInfo;
    if (subtitleInfo.empty()) {
        startLoadInfoItem();
    } else {
        // Half a list on the timeline would be taken for the whole one when it is written back.
        QProIndicatorDlg dialog(this);
        dialog.setClosableByUser(false);
        m_loadingDialog = &dialog;
        connect(m_lineThread, &QInitTrackThread::emitAddSubtileFinish, &dialog, &QWidget::close);
        connect(&dialog, &QProIndicatorDlg::emitShowDlg, this, &QMainWidget::startLoadInfoItem);
        CenterDlg(dialog);
        dialog.exec();
        m_loadingDialog = nullptr;
    }
    m_pendingLines = nullptr;
    hideTracksOfList();
    scrollTo(m_timeline->sourceToSortIndex(firstTrack(*m_timeline)), 0);
    m_playWidget->changeUpdatePlayer(true);
    m_timeline->setUpdatesEnabled(true);
    m_timeline->undoManager()->setUndoEnable(true);
}

void QMainWidget::startLoadInfoItem()
{
    // The dialog asks again each time that it shows, as after it was minimised.
    std::vector<QBaseSubtitleInfo> *lines = std::exchange(m_pendingLines, nullptr);
    if (!lines)
        return;
    int width = 0;
    int height = 0;
    m_lists->getCurItemResXResY(width, height);
    OrvSetScriptResolution(width, height);
    OnRefreshSubtitleChunk();
    m_lineThread->InitTrackChunk(*lines);
}

/// The timeline without blocks. It drops them without a word, so everybody forgets them first.
void QMainWidget::OnRefreshSubtitleChunk()
{
    m_editedBlock = nullptr;
    m_proView->resetEditorWgt();
    m_proPanel->setEnabled(false);
    m_undoStack->clear();
    clearSubtitleList();
    m_playManager->refreshPlayObject(false);
    m_timeline->recreateRefresh();
}

/// All lines of the current list that the workspace holds, with a block or without.
void QMainWidget::clearSubtitleList()
{
    clearTrackMediaInfoList();
    m_linesWithoutBlock.clear();
}

void QMainWidget::clearTrackMediaInfoList()
{
    m_playManager->releaseMediaSettings(trackManager()->trackChunks());
}

void QMainWidget::addInfoToTimeline(void *line)
{
    if (!m_loadingDialog)
        return;  // the program is about to end
    QBaseSubtitleInfo &info = *static_cast<QBaseSubtitleInfo *>(line);
    const qint64 videoLength = m_playWidget->playDuration() / kMicroseconds;
    QMediaBlockChunk *block = nullptr;
    if (info.startTime >= 0 && info.startTime <= videoLength) {
        if (info.startTime < videoLength)
            info.duration = std::min(info.duration, videoLength - info.startTime);
        block = m_timeline->addTrackBlockChunk(trackForRow(info.trackRow),
                                               info.duration * kMicroseconds,
                                               info.startTime * kMicroseconds, MediaText);
    }
    if (!block) {
        m_linesWithoutBlock.push_back(info);
        return;
    }
    block->setWatermarkEnable(true);
    block->setVariant(QVariant::fromValue(info));
    m_timeline->refreshBlockData(block);
    showBlockText(block);
}

/// The timeline has room for one row of text.
void QMainWidget::showBlockText(QMediaBlockChunk *block)
{
    QString text = subtitleLine(block)->text;
    block->setBlockName(text.replace(QLatin1Char('\n'), QLatin1Char(' ')).toStdString());
}

/// Makes the tracks that are missing up to it.
QTrackItemChunk *QMainWidget::trackForRow(int row)
{
    const int index = std::max(row, 0) + firstTrack(*m_timeline);
    while (trackManager()->getTrackCount() <= index)
        m_timeline->addTrackItemChunk(TrackItemAny);
    return static_cast<QTrackItemChunk *>(trackManager()->trackChunks()->getChildren(index));
}

void QMainWidget::hideTracksOfList()
{
    const QSubtitleInfoList *list = m_lists->getCurItem();
    if (!list)
        return;
    const int first = firstTrack(*m_timeline);
    for (int track = first; track < trackManager()->getTrackCount(); ++track) {
        if (list->isHideTrackRow(track - first))
            m_timeline->setRowTrackVisible(m_timeline->sourceToSortIndex(track), false);
    }
}

void QMainWidget::OnActAddTrack()
{
    m_timeline->menuManager()->actAddTrack();
}

// From the timeline to its list

bool QMainWidget::OnSaveTmpSubtitleList()
{
    QSubtitleInfoList *list = m_lists->getCurItem();
    if (!list)
        return false;
    m_proView->finishEditing();

    std::vector<QBaseSubtitleInfo> all;
    std::vector<QBaseSubtitleInfo> shown;
    std::vector<int> hiddenRows;
    int row = -firstTrack(*m_timeline);
    for (const QTrackItemChunk *track : tracksOf(*trackManager()->trackChunks())) {
        if (!track->trackIsVisible())
            hiddenRows.push_back(row);
        std::vector<IBaseChunk *> blocks;
        track->getLocationSortList(blocks, true);
        for (IBaseChunk *chunk : blocks) {
            const auto *block = static_cast<QMediaBlockChunk *>(chunk);
            if (!subtitleLine(block))
                continue;
            all.push_back(lineToSave(*block, row));
            if (track->trackIsVisible())
                shown.push_back(all.back());
        }
        ++row;
    }
    for (const QBaseSubtitleInfo &line : m_linesWithoutBlock) {
        all.push_back(line);
        if (std::find(hiddenRows.begin(), hiddenRows.end(), line.trackRow) == hiddenRows.end())
            shown.push_back(line);
    }
    list->setData(std::move(all));
    list->setShowData(std::move(shown));
    list->setHideTrackRow(std::move(hiddenRows));
    return true;
}

// New lists stand in front of the others.

void QMainWidget::OnNewSubtitleTrack()
{
    OnSaveTmpSubtitleList();
    m_lists->setCurItem(m_lists->AddSubtitleList({}, 0, QString()));
    OnSubtitleListOperat(true);
}

void QMainWidget::OnAddSubtitleFile()
{
    OnSaveTmpSubtitleList();
    const QString path = askForFile(QLatin1String(MediaSuffixes::kSubtitle));
    if (path.isEmpty())
        return;
    AnalySubtitleInfo reader(nullptr);
    readSubtitleFile(reader, path);
    if (reader.OperatState() == AnalySubtitleInfo::StateStopped)
        return;
    if (reader.OperatState() != AnalySubtitleInfo::StateDone) {
        showWarning(tr("Failed to open the file."));
        return;
    }
    std::vector<QBaseSubtitleInfo> lines;
    reader.getSubtitleInfo(lines);
    const QString name = QFileInfo(path).baseName();
    const AssFileScriptInfo *script = reader.getAssScriptInfo();
    m_lists->setCurItem(script ? m_lists->AddSubtitleList(std::move(lines), 0, *script, name)
                               : m_lists->AddSubtitleList(std::move(lines), 0, name));
    OnSubtitleListOperat(true);
}

/// Shows that it is busy; closing that stops it. A file of an unknown type is not even begun.
void QMainWidget::readSubtitleFile(AnalySubtitleInfo &reader, const QString &path)
{
    const SubtitleSuffix *kind = SubtitleSuffix::of(QFileInfo(path));
    if (!kind)
        return;
    QProIndicatorDlg dialog(this);
    CenterDlg(dialog);
    connect(&reader, &AnalySubtitleInfo::emitExited, &dialog, &QWidget::close);
    reader.setVideoHeight(m_playManager->getMediaFormatInfo().height);
    reader.OnAnalySubtitleInfo(path, kind->type);
    dialog.exec();
    if (reader.OperatState() == AnalySubtitleInfo::StateRunning)
        reader.OnStopImportFile();
}

/// Each line of a text becomes a subtitle, one after the other from the start of the video.
void QMainWidget::OnBtnTextToSubtitle()
{
    QTextToSubtitles dialog(m_playManager->playDuration() / kMicroseconds);
    CenterDlg(dialog);
    if (dialog.exec() != QDialog::Accepted || dialog.effectText().isEmpty())
        return;
    OnSaveTmpSubtitleList();

    const qint64 duration = SubTiTleInfoTransform::getCommomDuration();
    SubtitleFileData data;
    for (const QString &text : dialog.effectText().split(QLatin1Char('\n'))) {
        if (text.trimmed().isEmpty())
            continue;
        QBaseSubtitleInfo line;
        line.text = text;
        line.startTime = qint64(data.lines.size()) * duration;
        line.duration = duration;
        data.lines.push_back(line);
    }
    RowStart::setIn(data);
    AnalySubtitleInfo::sortSrtItemList(data.lines);
    m_lists->setCurItem(m_lists->AddSubtitleList(std::move(data.lines), 0, QString()));
    OnSubtitleListOperat(true);
    markEdited();
}
