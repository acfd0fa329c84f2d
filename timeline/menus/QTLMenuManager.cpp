#include "QTLMenuManager.h"

#include "QTLMediaSignEventFilter.h"
#include "QTLMenuManagerDelegate.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTrackHeaderView.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXMenu.h"
#include "QVXTimeLineWgt.h"

QTLMenuManager::QTLMenuManager(QVXTimeLineWgt *timeline, QObject *parent)
    : QObject(parent)
    , m_timeline(timeline)
{
    InitTrackMenu();
    InitBlockMenu();
    InitSpeedMenu();
    InitSignMenu();
    QTLMenuManager::retranslateUi();
}

QTLMenuManager::~QTLMenuManager() = default;

QAction *QTLMenuManager::makeAction(void (QTLMenuManager::*slot)())
{
    auto *action = new QAction(this);
    connect(action, &QAction::triggered, this, slot);
    return action;
}

/// Its entries are put together each time it opens.
void QTLMenuManager::InitTrackMenu()
{
    m_trackMenu = new QVXMenu(trackView());
    m_insertTrackMenu = new QVXMenu(m_trackMenu);
    m_trackPaste = makeAction(&QTLMenuManager::actTrackPasteBkChunk);
    m_trackAbove = makeAction(&QTLMenuManager::actInsetTrackTop);
    m_trackBelow = makeAction(&QTLMenuManager::actInsetTrackBottom);
    m_trackAdd = makeAction(&QTLMenuManager::actAddTrack);
    m_trackDelete = makeAction(&QTLMenuManager::actDelectThisTrack);
    m_trackDeleteEmpty = makeAction(&QTLMenuManager::actDelectEmptyTrack);
    m_trackRename = makeAction(&QTLMenuManager::actTrackRename);
    m_trackSelectAll = makeAction(&QTLMenuManager::actTrackSelectAll);
    m_trackVisible = makeAction(&QTLMenuManager::actChangeTrackDisable);
    m_trackLocked = makeAction(&QTLMenuManager::actChangeTrackLocked);
    for (QAction *&level : m_trackLevels)
        level = makeAction(&QTLMenuManager::actChangeTrackLevels);
    m_previousMedia = makeAction(&QTLMenuManager::actSeekPreMedia);
    m_nextMedia = makeAction(&QTLMenuManager::actSeekNextMedia);
    m_insertTrackMenu->addActions({m_trackAbove, m_trackBelow});
}

void QTLMenuManager::InitBlockMenu()
{
    m_blockMenu = new QVXMenu(trackView());
    m_blockCut = makeAction(&QTLMenuManager::shearBkChunk);
    m_blockCopy = makeAction(&QTLMenuManager::copySelectBkChunk);
    m_blockPaste = makeAction(&QTLMenuManager::pasteBkChunk);
    m_blockDelete = makeAction(&QTLMenuManager::deleteSelectBkChunk);
    m_blockMenu->addActions({m_blockCut, m_blockCopy, m_blockPaste});
    m_blockMenu->addSeparator();
    m_blockMenu->addAction(m_blockDelete);
}

void QTLMenuManager::InitSpeedMenu()
{
    m_speedMenu = new QVXMenu(trackView());
    m_slowMenu = new QVXMenu(m_speedMenu);
    m_fastMenu = new QVXMenu(m_speedMenu);
    m_speedCustom = makeAction(&QTLMenuManager::changeSpeedCustom);
    m_speedNormal = makeAction(&QTLMenuManager::changeSpeedNarmal);
    m_speedMenu->addAction(m_speedCustom);
    m_speedMenu->addSeparator();
    m_speedMenu->addMenu(m_slowMenu);
    m_speedMenu->addMenu(m_fastMenu);
    m_speedMenu->addAction(m_speedNormal);
    addSpeeds(*m_slowMenu, {"0.5", "0.25", "0.1", "0.05", "0.01"});
    addSpeeds(*m_fastMenu, {"2", "4", "8", "20", "50", "100"});

    m_freezeMenu = new QVXMenu(trackView());
    m_freezeDuration = makeAction(&QTLMenuManager::changeFrameDuration);
    m_freezeDelete = makeAction(&QTLMenuManager::deleteFrameFreezeFrame);
    m_freezeMenu->addActions({m_freezeDuration, m_freezeDelete});
}

void QTLMenuManager::addSpeeds(QVXMenu &menu, const QStringList &factors)
{
    for (const QString &factor : factors) {
        QAction *action = makeAction(&QTLMenuManager::changeMediaSpeed);
        action->setText(factor + QLatin1Char('x'));
        menu.addAction(action);
    }
}

void QTLMenuManager::InitSignMenu()
{
    m_signMenu = new QVXMenu(trackView());
    m_signEdit = makeAction(&QTLMenuManager::actEditMediaSign);
    m_signDelete = makeAction(&QTLMenuManager::actDeleteMediaSign);
    m_signDeleteAll = makeAction(&QTLMenuManager::actClearAllSign);
    m_signMenu->addActions({m_signEdit, m_signDelete, m_signDeleteAll});
}

void QTLMenuManager::retranslateUi()
{
    m_insertTrackMenu->setTitle(tr("Insert Track"));
    m_trackPaste->setText(tr("Paste"));
    m_trackAbove->setText(tr("Above"));
    m_trackBelow->setText(tr("Bottom"));
    m_trackAdd->setText(tr("Add Track"));
    m_trackDelete->setText(tr("Delect Track"));
    m_trackDeleteEmpty->setText(tr("Remove All Empty Tracks"));
    m_trackRename->setText(tr("Rename Track"));
    m_trackSelectAll->setText(tr("Select All Media on Track"));
    m_trackVisible->setText(tr("Turn Track Off"));
    m_trackLocked->setText(tr("Lock Track"));
    m_trackLevels[LevelToFront]->setText(tr("Bring to Front"));
    m_trackLevels[LevelForward]->setText(tr("Bring Forward"));
    m_trackLevels[LevelBackward]->setText(tr("Send Backward"));
    m_trackLevels[LevelToBack]->setText(tr("Send to Back"));
    m_previousMedia->setText(tr("Previous Media"));
    m_nextMedia->setText(tr("Next Media"));

    m_blockCut->setText(tr("Cut"));
    m_blockCopy->setText(tr("Copy"));
    m_blockPaste->setText(tr("Paste"));
    m_blockDelete->setText(tr("Delete"));

    m_speedCustom->setText(tr("Speed Custom"));
    m_slowMenu->setTitle(tr("Slow"));
    m_fastMenu->setTitle(tr("Fast"));
    m_speedNormal->setText(tr("Normal"));
    m_freezeDuration->setText(tr("Duration"));
    m_freezeDelete->setText(tr("Delete"));

    m_signEdit->setText(tr("Modify Marker"));
    m_signDelete->setText(tr("Delete"));
    m_signDeleteAll->setText(tr("Delete All Markers"));
}

void QTLMenuManager::setMenuDelegate(QTLMenuManagerDelegate *hook)
{
    m_hook = hook;
    hook->setTLMenuManager(this);
}

QList<QVXMenu *> QTLMenuManager::trackMenus() const
{
    return {m_trackMenu, m_insertTrackMenu, m_blockMenu,  m_speedMenu,
            m_slowMenu,  m_fastMenu,        m_freezeMenu, m_signMenu};
}

QVXTLUndoManager *QTLMenuManager::undoManager() const
{
    return m_timeline->undoManager();
}

QTrackView *QTLMenuManager::trackView() const
{
    return m_timeline->trackViewView();
}

int QTLMenuManager::rowAtPoint() const
{
    return trackView()->getTrackRow(m_point);
}

QTrackItemChunk *QTLMenuManager::trackAtPoint() const
{
    QTrackItemChunk *track = nullptr;
    QMediaBlockChunk *block = nullptr;
    trackView()->getInfoForPoint(m_point, &track, &block);
    return track;
}

QTLMenuManager::SpeedSection QTLMenuManager::speedAtPoint() const
{
    SpeedSection section;
    const QTLSpeedRateEventFilter *filter = trackView()->speedRateFilter();
    if (!filter->getMediaSpeedForPos(m_point, &section.block, section.start, section.sourceDuration,
                                     section.playDuration))
        section.block = nullptr;
    return section;
}

void QTLMenuManager::showCustomContextMenu(const QPoint &point)
{
    m_point = point;
    QTrackItemChunk *track = nullptr;
    QMediaBlockChunk *block = nullptr;
    trackView()->getInfoForPoint(point, &track, &block);
    if (QMenu *menu = showMenuState(point, track, block))
        menu->popup(trackView()->viewport()->mapToGlobal(point));
}

void QTLMenuManager::showCustomHeaderMenu(const QPoint &point)
{
    m_point = QPoint(0, point.y());
    QTrackItemChunk *track = nullptr;
    QMediaBlockChunk *block = nullptr;
    trackView()->getInfoForPoint(QPoint(-1, point.y()), &track, &block);
    if (QMenu *menu = showHeaderMenuState(point, track))
        menu->popup(trackView()->trackHeaderView()->viewport()->mapToGlobal(point));
}

void QTLMenuManager::showCustomSpeedMenu(const QPoint &point)
{
    m_point = point;
    const SpeedSection section = speedAtPoint();
    if (!section.block)
        return;
    if (QMenu *menu = showSpeedMenuState(point, section.block, section.start,
                                         section.sourceDuration, section.playDuration))
        menu->popup(trackView()->viewport()->mapToGlobal(point));
}

void QTLMenuManager::showCustomMediaSignMenu(const QPoint &point)
{
    m_point = point;
    QMediaBlockChunk *block = nullptr;
    QTimeSignInfo *sign = trackView()->mediaSignFilter()->fineOpearteSign(point, &block);
    if (!sign)
        return;
    if (QMenu *menu = showMediaSignMenuState(point, block, sign))
        menu->popup(trackView()->viewport()->mapToGlobal(point));
}

QMenu *QTLMenuManager::showMenuState(const QPoint &point, QTrackItemChunk *track,
                                     QMediaBlockChunk *block)
{
    if (m_hook)
        return m_hook->showMenu(point, track, block, nullptr);
    if (block) {
        if (m_timeline->trackManager(false)->getBlockChunkSelectCount() == 0)
            return nullptr;
        updateBlockActions(track);
        return m_blockMenu;
    }
    fillTrackMenu(track);
    updateTrackActions(track);
    return m_trackMenu;
}

QMenu *QTLMenuManager::showHeaderMenuState(const QPoint &point, QTrackItemChunk *track)
{
    return m_hook ? m_hook->showHeaderMenu(point, track, nullptr) : nullptr;
}

QMenu *QTLMenuManager::showTransitionMenuState(const QPoint &point, QTransitionBridgeChunk *bridge)
{
    return m_hook ? m_hook->showTransitionMenu(point, bridge, nullptr) : nullptr;
}

QMenu *QTLMenuManager::showSpeedMenuState(const QPoint &point, QMediaBlockChunk *block,
                                          qint64 startTime, qint64 srcDuration,
                                          qint64 speedDuration)
{
    QMenu *menu = m_hook ? m_hook->showSpeedMenuState(point, block, startTime, srcDuration,
                                                      speedDuration, nullptr)
                         : nullptr;
    if (menu)
        return menu;
    return srcDuration != 0 ? m_speedMenu : m_freezeMenu;
}

QMenu *QTLMenuManager::showMediaSignMenuState(const QPoint &point, QMediaBlockChunk *block,
                                              QTimeSignInfo *sign)
{
    QMenu *menu = m_hook ? m_hook->showMediaSignMenuState(point, block, sign, nullptr) : nullptr;
    return menu ? menu : m_signMenu;
}

void QTLMenuManager::fillTrackMenu(const QTrackItemChunk *track)
{
    m_trackMenu->clear();
    m_trackMenu->addAction(m_trackPaste);
    m_trackMenu->addSeparator();
    if (!m_timeline->getCombinedMediaChunk()) {
        if (track) {
            m_trackMenu->addMenu(m_insertTrackMenu);
            m_trackMenu->addAction(m_trackDelete);
        } else {
            m_trackMenu->addAction(m_trackAdd);
        }
        m_trackMenu->addActions({m_trackDeleteEmpty, m_trackRename});
        m_trackMenu->addSeparator();
        m_trackMenu->addActions({m_trackSelectAll, m_trackVisible, m_trackLocked});
        m_trackMenu->addSeparator();
    } else if (track && !track->getIsEmptyTrack()) {
        for (QAction *level : m_trackLevels)
            m_trackMenu->addAction(level);
        m_trackMenu->addSeparator();
    }
    m_trackMenu->addActions({m_previousMedia, m_nextMedia});
}

void QTLMenuManager::updateTrackActions(const QTrackItemChunk *track)
{
    const bool isMain = track && track->getIsMainTrack();
    const bool isFilled = track && !track->getIsEmptyTrack();
    m_trackPaste->setEnabled(!trackView()->clipboardIsEmpty());
    m_trackAbove->setEnabled(!isMain);
    m_trackDelete->setEnabled(isFilled && !isMain);
    m_trackRename->setEnabled(isFilled && !isMain);
    m_trackSelectAll->setEnabled(track && track->getChildrenCount() != 0);
    m_previousMedia->setEnabled(trackView()->canSeekToMedia(false));
    m_nextMedia->setEnabled(trackView()->canSeekToMedia(true));

    bool visible = true;
    bool locked = false;
    const bool hasVisible = m_timeline->getRowTrackVisible(rowAtPoint(), visible);
    const bool hasLocked = m_timeline->getRowTrackLocked(rowAtPoint(), locked);
    m_trackVisible->setEnabled(isFilled && !isMain && hasVisible);
    m_trackVisible->setText(visible ? tr("Turn Track Off") : tr("Turn Track On"));
    m_trackLocked->setEnabled(isFilled && hasLocked);
    m_trackLocked->setText(locked ? tr("Unlock Track") : tr("Lock Track"));
}

void QTLMenuManager::updateBlockActions(const QTrackItemChunk *track)
{
    // The main track keeps its one block.
    const bool isMain = track && track->getIsMainTrack();
    const bool enabled = !isMain || m_timeline->trackManager(false)->getBlockChunkSelectCount() > 1;
    m_blockCut->setEnabled(enabled);
    m_blockCopy->setEnabled(enabled);
    m_blockDelete->setEnabled(enabled);
    m_blockPaste->setEnabled(!trackView()->clipboardIsEmpty());
}
