#include "QTLMenuManagerDel.h"

#include "QInitCtrlStyle.h"
#include "QTLMenuManager.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXMenu.h"
#include "QVXTimeLineWgt.h"

#include <QAction>

QTLMenuManagerDel::QTLMenuManagerDel(QVXTimeLineWgt *timeline, QObject *parent)
    : QTLMenuManagerDelegate(parent)
    , m_timeline(timeline)
{
    InitTrackMenu();
    InitBlockMenu();
    retranslateUi();
}

/// An entry for a signal or a slot of this object.
template <class Member>
QAction *QTLMenuManagerDel::makeAction(Member member)
{
    auto *action = new QAction(this);
    connect(action, &QAction::triggered, this, member);
    return action;
}

QVXMenu *QTLMenuManagerDel::makeMenu()
{
    auto *menu = new QVXMenu(m_timeline->trackViewView());
    QInitCtrlStyle::InitVxMenu(menu);
    return menu;
}

void QTLMenuManagerDel::InitTrackMenu()
{
    m_trackMenu = makeMenu();
    m_insertMenu = makeMenu();
    m_above = makeAction(&QTLMenuManagerDel::insertTrackABove);
    m_below = makeAction(&QTLMenuManagerDel::insertTrackBottom);
    m_deleteTrack = makeAction(&QTLMenuManagerDel::OnDelectThisTrack);
    m_deleteEmptyTracks = makeAction(&QTLMenuManagerDel::actDelectEmptyTrack);
    m_deleteBlank = makeAction(&QTLMenuManagerDel::OnActRemoveAllESubtitle);
    m_selectAll = makeAction(&QTLMenuManagerDel::actTrackSelectAll);
    m_selectTrack = makeAction(&QTLMenuManagerDel::OnActTrackSelect);
    m_find = makeAction(&QTLMenuManagerDel::OnActFindBkChunk);
    m_create = makeAction(&QTLMenuManagerDel::OnActCreateBkChunk);
    m_deselectAll = makeAction(&QTLMenuManagerDel::actActTrackDelSelectAll);

    m_insertMenu->addAction(m_above);
    m_insertMenu->addAction(m_below);
    m_trackMenu->addMenu(m_insertMenu);
    m_trackMenu->addAction(m_deleteTrack);
    m_trackMenu->addAction(m_deleteEmptyTracks);
    m_trackMenu->addSeparator();
    m_trackMenu->addAction(m_deleteBlank);
    m_trackMenu->addSeparator();
    m_trackMenu->addAction(m_selectAll);
    m_trackMenu->addAction(m_selectTrack);
    m_trackMenu->addSeparator();
    m_trackMenu->addAction(m_find);
}

void QTLMenuManagerDel::InitBlockMenu()
{
    m_blockMenu = makeMenu();
    m_styleMenu = makeMenu();
    m_applyToAll = makeAction(&QTLMenuManagerDel::OnActApplyAllTrack);
    m_applyToTrack = makeAction(&QTLMenuManagerDel::OnActApplyCurTrack);
    m_split = makeAction(&QTLMenuManagerDel::splitBkChunk);
    m_previous = makeAction(&QTLMenuManagerDel::OnActPreviousBkChunk);
    m_next = makeAction(&QTLMenuManagerDel::OnActNextBkChunk);
    m_delete = makeAction(&QTLMenuManagerDel::deleteSelectBkChunk);

    m_styleMenu->addAction(m_applyToAll);
    m_styleMenu->addAction(m_applyToTrack);
}

void QTLMenuManagerDel::retranslateUi()
{
    m_insertMenu->setTitle(tr("Insert Track"));
    m_above->setText(tr("Above"));
    m_below->setText(tr("Bottom"));
    m_deleteTrack->setText(tr("Delete Track"));
    m_deleteEmptyTracks->setText(tr("Delete All Empty Tracks"));
    m_deleteBlank->setText(tr("Delete All Blank Subtitle"));
    m_selectAll->setText(tr("Select All"));
    m_selectTrack->setText(tr("Select Current Track Subtitle"));
    m_find->setText(tr("Find Subtitle Blocks"));
    m_create->setText(tr("Create New Subtitle"));
    m_deselectAll->setText(tr("Deselect All"));

    m_styleMenu->setTitle(tr("Subtitle Style"));
    m_applyToAll->setText(tr("Apply to all tracks"));
    m_applyToTrack->setText(tr("Apply to current track"));
    m_split->setText(tr("Split"));
    m_previous->setText(tr("Previous Subtitle"));
    m_next->setText(tr("Next Subtitle"));
    m_delete->setText(tr("Delete"));
}

QMenu *QTLMenuManagerDel::showMenu(const QPoint &, QTrackItemChunk *track, QMediaBlockChunk *block,
                                   void *)
{
    if (!track)
        return nullptr;
    return block ? blockMenu(*track) : trackMenu(*track);
}

/// Style, split and steps are about one line; several can only be deleted.
QMenu *QTLMenuManagerDel::blockMenu(const QTrackItemChunk &track)
{
    const int selected = m_timeline->trackManager(false)->getBlockChunkSelectCount();
    m_split->setEnabled(m_timeline->trackViewView()->checkIsSelectInPlayhead());
    m_delete->setEnabled(selected > 0 && !(selected == 1 && track.getIsMainTrack()));

    m_blockMenu->clear();
    if (selected == 1) {
        m_blockMenu->addMenu(m_styleMenu);
        m_blockMenu->addAction(m_split);
        m_blockMenu->addSeparator();
        m_blockMenu->addAction(m_previous);
        m_blockMenu->addAction(m_next);
        m_blockMenu->addSeparator();
    }
    m_blockMenu->addAction(m_delete);
    return m_blockMenu;
}

QMenu *QTLMenuManagerDel::trackMenu(const QTrackItemChunk &track)
{
    // One row is the placeholder on top.
    constexpr int kRowsWithTwoTracks = 3;
    m_deleteTrack->setEnabled(track.trackIsVisible() && !track.getIsMainTrack() &&
                              !track.getIsEmptyTrack() &&
                              m_timeline->trackItemCount() >= kRowsWithTwoTracks);
    return m_trackMenu;
}

void QTLMenuManagerDel::actTrackSelectAll()
{
    m_timeline->trackViewView()->selectAllBlock();
}

void QTLMenuManagerDel::actActTrackDelSelectAll()
{
    m_timeline->trackViewView()->deSelectAllBlock();
}

void QTLMenuManagerDel::OnActTrackSelect()
{
    tlMenuManager()->actTrackSelectAll();
}

void QTLMenuManagerDel::insertTrackABove()
{
    tlMenuManager()->actInsetTrackTop();
}

void QTLMenuManagerDel::insertTrackBottom()
{
    tlMenuManager()->actInsetTrackBottom();
}

void QTLMenuManagerDel::actDelectEmptyTrack()
{
    tlMenuManager()->actDelectEmptyTrack();
}

void QTLMenuManagerDel::splitBkChunk()
{
    m_timeline->trackViewView()->cutApartSelectChunk();
}

void QTLMenuManagerDel::deleteSelectBkChunk()
{
    tlMenuManager()->deleteSelectBkChunk();
}
