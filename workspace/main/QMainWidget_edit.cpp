// What the user does with the lines on the timeline.
#include "AskMessageDlg.h"
#include "BlockTimes.h"
#include "LineStyleCommand.h"
#include "OverlayUpdate.h"
#include "QGestureEditWindow.h"
#include "QGestureSubject.h"
#include "QMainWidget.h"
#include "QMenuBarManager.h"
#include "QSubtitleListManager.h"
#include "QSubtitleProEditorCtrl.h"
#include "QSubtitleProEditorView.h"
#include "QSubtitleProEditorWgt.h"
#include "QTLMenuManager.h"
#include "QTLPlayControl.h"
#include "QTLPlayManager.h"
#include "QTLSpeedRateController.h"
#include "QTLToolBarWgt.h"
#include "QTimeSignView.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXBaseButton.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"
#include "RowStart.h"
#include "SubTiTleInfoTransform.h"
#include "SubtitleBlock.h"
#include "TimelineBatch.h"
#include "TreeRange.h"
#include "YesNoSetting.h"

#include <QGuiApplication>
#include <QLineEdit>
#include <QScopedValueRollback>
#include <QUndoStack>

#include <algorithm>
#include <memory>

// New lines

void QMainWidget::OnActionNewSubtitle()
{
    const qint64 videoLength = m_playManager->playDuration();
    if (m_mediaPath.isEmpty() || m_proView->hasEditorFoucus() ||
        m_playManager->currtPlayTime() >= videoLength || !hasListForNewLine())
        return;
    int row = 0;
    if (const QMediaBlockChunk *selected = onlySelectedBlock()) {
        const qint64 end = selected->getBlockStartTime() + selected->getBlockDuration();
        if (end < videoLength)
            changedPlayTime(end);
        row = trackManager()->indexOf(static_cast<QTrackItemChunk *>(selected->getParent()));
    }

    const qint64 duration = SubTiTleInfoTransform::getCommomDuration() * 1000;
    std::unique_ptr<QMediaBlockChunk> block(m_timeline->creatMediaBlock(duration, MediaText));
    block->setWatermarkEnable(true);
    QBaseSubtitleInfo line;
    line.beginsAtLeft = mostLinesBeginAtLeft();
    block->setVariant(QVariant::fromValue(line));
    const TimelineBatch batch(trackManager());
    if (!m_timeline->addBlockChunkToPlayTime(block.get(), true, row))
        return;
    selectOnly(block.release());
    trackView()->setFocus();  // the Tab key leads to the text, Return to the next line
}

bool QMainWidget::mostLinesBeginAtLeft() const
{
    // Arabic lines of ASS files begin at the left also where their marks are not placed for that.
    const bool marksTell = m_lists->getCurItem()->getASSFileScriptInfo();
    int difference = 0;
    for (const QTrackItemChunk *track : tracksOf(*trackManager()->trackChunks())) {
        for (const QMediaBlockChunk *block : blocksOf(*track)) {
            const QBaseSubtitleInfo *line = subtitleLine(block);
            if (line && marksTell)
                difference += RowStart::marksFirst(*line);
            else if (line)
                difference += line->beginsAtLeft ? 1 : -1;
        }
    }
    return difference > 0;
}

/// Without any list a new line begins one.
bool QMainWidget::hasListForNewLine()
{
    if (m_lists->GetItemCount() == 0) {
        m_lists->setCurItem(m_lists->AddSubtitleList({}, -1, QString()));
        m_timeline->undoManager()->setUndoEnable(true);
    }
    return m_lists->getCurItem() != nullptr;
}

// Commands of the menus

void QMainWidget::OnActCpoyBkChunk()
{
    m_timeline->menuManager()->copySelectBkChunk();
}

void QMainWidget::OnActPasteBkChunk()
{
    m_timeline->menuManager()->pasteBkChunk();
}

void QMainWidget::QnActDeleteBkChunk()
{
    m_proView->finishEditing();
    m_timeline->menuManager()->deleteSelectBkChunk();
}

void QMainWidget::OnActSelectAllBkChunk()
{
    trackView()->selectAllBlock();
}

void QMainWidget::OnActionDeSelectAll()
{
    trackView()->deSelectAllBlock();
}

void QMainWidget::OnActionSplite()
{
    m_proView->finishEditing();
    trackView()->cutApartSelectChunk();
}

void QMainWidget::OnDelectThisTrack()
{
    if (AskMessageDlg::isConfirmed(
            this, tr("Deleting this track will also remove its subtitles. Continue?"),
            YesNoSettings::kAskBeforeTrackGoes))
        m_timeline->menuManager()->actDelectThisTrack();
}

/// Deletes the lines without text; the others keep their times.
void QMainWidget::OnActRemoveAllESubtitle()
{
    m_proView->finishEditing();
    const TimelineBatch batch(trackManager());
    trackView()->deSelectAllBlock();
    for (const QTrackItemChunk *track : tracksOf(*trackManager()->trackChunks())) {
        if (!trackView()->trackIsEditEnable(track))
            continue;
        for (QMediaBlockChunk *block : blocksOf(*track)) {
            const QBaseSubtitleInfo *line = subtitleLine(block);
            if (line && line->text.isEmpty())
                block->SetCheck(2);
        }
    }
    trackView()->deleteAllSelectBlock();
}

/// The editor has no dialog for the texts of a marker: it keeps its own.
void QMainWidget::OnEditSign(QTimeSignInfo *sign)
{
    if (sign)
        m_timeline->timeSignView()->changeSingInfo(sign, QTimeSignInfo(*sign));
}

// Style

void QMainWidget::OnSutitleApplyToAll()
{
    if (!isConfirmed(tr("Are you sure to apply the settings to all subtitles in the video?"),
                     tr("Apply to All")))
        return;
    std::vector<QTrackItemChunk *> tracks;
    for (QTrackItemChunk *track : tracksOf(*trackManager()->trackChunks()))
        tracks.push_back(track);
    copyStyleTo(tracks);
}

void QMainWidget::OnSutitleApplyToTrack()
{
    if (m_editedBlock)
        copyStyleTo({static_cast<QTrackItemChunk *>(m_editedBlock->getParent())});
}

/// From the edited line to those on the visible ones of these tracks. It is one of them, so that it
/// stays selected when the step is undone.
void QMainWidget::copyStyleTo(const std::vector<QTrackItemChunk *> &tracks)
{
    m_proView->finishEditing();
    const QBaseSubtitleInfo *style = subtitleLine(m_editedBlock);
    if (!style)
        return;
    std::vector<QMediaBlockChunk *> blocks;
    for (const QTrackItemChunk *track : tracks) {
        if (!track->trackIsVisible())
            continue;
        for (QMediaBlockChunk *block : blocksOf(*track))
            blocks.push_back(block);
    }
    setStyle(blocks, *style);
}

void QMainWidget::OnSubtitleEditorReset()
{
    m_proView->finishEditing();
    if (!m_editedBlock)
        return;
    setStyle({m_editedBlock}, QBaseSubtitleInfo());
    showEditedLine();
}

/// As one undo step, if that changes anything.
void QMainWidget::setStyle(const std::vector<QMediaBlockChunk *> &blocks,
                           const QBaseSubtitleInfo &style)
{
    m_timeline->undoManager()->finishGesture();
    const OverlayUpdate update(m_playManager->playObject());
    auto step = std::make_unique<LineStyleCommand>(m_timeline, blocks, style);
    if (step->apply())
        m_undoStack->push(step.release());
}

/// In the panel and as a box on the picture.
void QMainWidget::showEditedLine()
{
    m_proCtrl->setCurSelectItme(m_editedBlock);
    m_proCtrl->refreshGesture(m_editedBlock);
}

/// The panel, or an undo step of it, has changed the line of a block.
void QMainWidget::OnSubtitleChange(QMediaBlockChunk *block)
{
    const QBaseSubtitleInfo *line = subtitleLine(block);
    if (!line)
        return;
    const bool newSize = line->bLayoutChanged;
    showBlockText(block);
    m_timeline->refreshBlockData(block);
    m_timeline->refreshTrackItem(static_cast<QTrackItemChunk *>(block->getParent()));
    if (newSize)
        m_proCtrl->refreshGesture(block);
}

// Selection

QList<QMediaBlockChunk *> QMainWidget::selectedBlocks() const
{
    QList<QMediaBlockChunk *> selected;
    trackManager()->getBlockChunkSelectList(selected, false);
    return selected;
}

QMediaBlockChunk *QMainWidget::onlySelectedBlock() const
{
    return trackManager()->getBlockChunkSelectCount() == 1 ? selectedBlocks().value(0) : nullptr;
}

void QMainWidget::blockSelectChange()
{
    OnShowBkChunkSelected(trackManager()->getBlockChunkSelectCount() > 0);
    m_editedBlock = onlySelectedBlock();
    m_proPanel->setEnabled(m_editedBlock != nullptr);
    if (m_editedBlock) {
        initChunkSpeed(m_editedBlock);
        changedPlayTime(m_editedBlock->getBlockStartTime());
        m_timeline->refreshBlockData(m_editedBlock);
        m_proCtrl->setCurSelectItme(m_editedBlock);
    } else {
        m_proView->resetEditorWgt();
    }
    splitBtnChange(trackView()->checkIsSelectInPlayhead());
    // After a click beside the fields, keys are meant for them until the user himself goes to
    // another line.
    if (!m_isInHistory && window()->focusWidget() == m_proView)
        trackView()->setFocus();
    if (trackManager()->getBlockChunkSelectCount() > 0)
        takeKeysFromToolbars();
}

/// Nobody types on a toolbar or the ruler: what takes the keyboard there by a click passes it on to
/// the timeline. The field with the export path keeps it, since one can copy from there.
void QMainWidget::keyboardMoved(const QWidget *, const QWidget *to)
{
    const bool isClicked = QGuiApplication::mouseButtons() != Qt::NoButton;
    if (!isClicked || !isAncestorOf(to) || !trackView()->isVisible() ||
        qobject_cast<const QLineEdit *>(to))
        return;
    // Some windows get the keyboard only after the press. For any other reason the pressed button
    // would let go, and the click be lost.
    takeKeysFromToolbars(Qt::PopupFocusReason);
}

/// Whoever goes to a line by key or menu goes on with the Tab key to its text, but the keyboard may
/// still be where the mouse was last. Work in the panel and on the picture keeps it.
void QMainWidget::takeKeysFromToolbars(Qt::FocusReason reason)
{
    const QWidget *focus = window()->focusWidget();  // also while a dialog is open
    if (!m_proPanel->isAncestorOf(focus) && !m_gestureWindow->isAncestorOf(focus))
        trackView()->setFocus(reason);
}

/// A block whose speed can be edited gets its first section.
void QMainWidget::initChunkSpeed(QMediaBlockChunk *block)
{
    QTLSpeedRateController *speed = block ? block->getSpeedRateController() : nullptr;
    if (speed && speed->getIsSpeedEnable())
        speed->getMultiSpeedRate();
}

/// The change of the selection is told only after the block is gone.
void QMainWidget::blockDeleted(QMediaBlockChunk *block, bool forGood)
{
    if (forGood && block == m_editedBlock)
        m_editedBlock = nullptr;
}

void QMainWidget::OnDoubleClickMediaChunk(QMediaBlockChunk *block)
{
    if (block && block == m_editedBlock)
        m_proView->OnSelectedEditText();
}

void QMainWidget::splitBtnChange(bool bSplit)
{
    m_timelineToolbar->BtnCutAPart()->setEnabled(bSplit);
    if (m_menus)
        m_menus->setSplit(bSplit);
}

// Undo

void QMainWidget::OnBtnUndo()
{
    moveInHistory(&QUndoStack::undo);
}

void QMainWidget::OnbtnRedo()
{
    moveInHistory(&QUndoStack::redo);
}

void QMainWidget::moveInHistory(void (QUndoStack::*step)())
{
    if (trackView()->getIsOperating())
        return;
    m_proView->finishEditing();
    const QScopedValueRollback<bool> inHistory(m_isInHistory, true);
    const TimelineBatch batch(trackManager());  // tells of the selection at its end
    const OverlayUpdate update(m_playManager->playObject());
    const ChangedLines changed(*m_timeline);
    (m_undoStack->*step)();
    const auto line = changed.nearestTo(m_timeline->playControl()->timeInSight());
    if (!line)
        return;
    showChange(*line);
    deselectOthers(changed, line->block);
    takeKeysFromToolbars();
}

/// Lest the user takes back more than he sees: the line is selected, and timeline and picture show
/// it or the place where it was.
void QMainWidget::showChange(const ChangedLines::Line &line)
{
    const bool isSelectable =
        line.block && trackView()->trackIsEditEnable(
                          static_cast<const QTrackItemChunk *>(line.block->getParent()));
    if (isSelectable && !isSelected(*line.block)) {
        selectOnly(line.block);
        return;
    }
    if (line.block && line.block == m_editedBlock)
        showEditedLine();
    showPlace(line.row, line.start, line.end);
}

/// The next key or drag must not change lines that the user does not see. So those stay selected
/// that the step has changed. It also selects again what was selected at the edit: only `shown` of
/// it where he does not see all.
void QMainWidget::deselectOthers(const ChangedLines &changed, const QMediaBlockChunk *shown)
{
    const QList<QMediaBlockChunk *> selected = selectedBlocks();
    const bool isAllKnown =
        std::all_of(selected.begin(), selected.end(), [&](QMediaBlockChunk *block) {
            return changed.wasSelected(block) || isInSight(*block);
        });
    for (QMediaBlockChunk *block : selected) {
        if (block != shown && !(isAllKnown && changed.contains(block)))
            trackView()->selectBlock(block, false);
    }
}

void QMainWidget::canUndoOperate(bool bCan)
{
    m_timelineToolbar->setUndoEnable(bCan);
    if (m_menus)
        m_menus->setUndoEnable(bCan);
}

void QMainWidget::canRedoOperate(bool bCan)
{
    m_timelineToolbar->setRedoEnable(bCan);
    if (m_menus)
        m_menus->setRedoEnable(bCan);
}

/// Whatever is done, undone or redone moves the stack. A change of lists empties it.
void QMainWidget::updateUndoActions()
{
    if (m_undoStack->count() > 0)
        markEdited();
}

/// Also to be called by edits that are no steps.
void QMainWidget::markEdited()
{
    if (QSubtitleInfoList *list = m_lists->getCurItem())
        list->setEdited();
}
