// What the entries of the menus do.
#include "QTLMenuManager.h"

#include "QTLMediaSignEventFilter.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTLTransitionEventFilter.h"
#include "QTimeSignView.h"
#include "QTrackHeaderView.h"
#include "QTrackItemChunk.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "UndoBracket.h"

#include <QAction>

#include <algorithm>

void QTLMenuManager::actTrackPasteBkChunk()
{
    trackView()->pasteBlockChunkForPoint(m_point);
}

void QTLMenuManager::actAddTrack()
{
    m_timeline->addTrackItemChunk(TrackItemAny);
}

void QTLMenuManager::actInsetTrackTop()
{
    insertTrack(true);
}

void QTLMenuManager::actInsetTrackBottom()
{
    insertTrack(false);
}

/// In the reverse layout the track above is the next one.
void QTLMenuManager::insertTrack(bool above)
{
    int row = trackView()->getTrackSourceRow(m_point);
    if (row >= 0 && above == m_timeline->getIsReverse())
        ++row;
    m_timeline->insertTrackItemChunk(TrackItemAny, std::max(row, 0));
}

void QTLMenuManager::actDelectEmptyTrack()
{
    m_timeline->delectEmptyTrack();
}

void QTLMenuManager::actDelectThisTrack()
{
    m_timeline->removeTrackItemChunk(m_timeline->indexOf(trackAtPoint()));
}

void QTLMenuManager::actTrackRename()
{
    trackView()->trackHeaderView()->editTrackName(rowAtPoint());
}

void QTLMenuManager::actTrackSelectAll()
{
    trackView()->setlectTrackAllBlockChunk(rowAtPoint());
}

void QTLMenuManager::actChangeTrackDisable()
{
    bool visible = true;
    if (m_timeline->getRowTrackVisible(rowAtPoint(), visible))
        m_timeline->setRowTrackVisible(rowAtPoint(), !visible);
}

void QTLMenuManager::actChangeTrackLocked()
{
    bool locked = true;
    if (m_timeline->getRowTrackLocked(rowAtPoint(), locked))
        m_timeline->setRowTrackLocked(rowAtPoint(), !locked);
}

void QTLMenuManager::actChangeTrackLevels()
{
    const auto level = std::find(m_trackLevels.begin(), m_trackLevels.end(), sender());
    if (level != m_trackLevels.end())
        changeTrackLevels(trackAtPoint(), TrackLevelsOperate(level - m_trackLevels.begin()));
}

void QTLMenuManager::changeTrackLevels(QTrackItemChunk *track, TrackLevelsOperate moveOperate)
{
    if (!track)
        return;
    // The placeholders keep their places at the end of the rows.
    const bool reverse = m_timeline->getIsReverse();
    const int spare = m_timeline->getEmptyTrack() ? 1 : 0;
    const int first = reverse ? 1 + spare : 0;
    const int last = m_timeline->trackItemCount() - 1 - (reverse ? 0 : spare);
    const int row = m_timeline->indexOf(track);
    int target = row;
    switch (moveOperate) {
    case LevelToFront:
        target = first;
        break;
    case LevelForward:
        target = row - 1;
        break;
    case LevelBackward:
        target = row + 1;
        break;
    case LevelToBack:
        target = last;
        break;
    }
    if (target >= first && target <= last)
        m_timeline->trackMoveTo(row, target);
}

void QTLMenuManager::actSeekNextMedia()
{
    trackView()->seekToMedia(true);
}

void QTLMenuManager::actSeekPreMedia()
{
    trackView()->seekToMedia(false);
}

void QTLMenuManager::copySelectBkChunk()
{
    trackView()->copyBlockChunk();
}

void QTLMenuManager::pasteBkChunk()
{
    trackView()->pasteBlockChunk();
}

void QTLMenuManager::shearBkChunk()
{
    trackView()->shearBlockChunk();
}

void QTLMenuManager::deleteSelectBkChunk()
{
    trackView()->deleteAllSelectBlock();
}

void QTLMenuManager::deleteSelectTransChunk()
{
    trackView()->transitionFilter()->deleteSelectTransitionChunk();
}

void QTLMenuManager::changeSpeedCustom()
{
    const SpeedSection section = speedAtPoint();
    if (section.block)
        emit emitSpeedCustom(section.block, section.start, section.sourceDuration,
                             section.playDuration);
}

void QTLMenuManager::changeMediaSpeed()
{
    const auto *action = qobject_cast<QAction *>(sender());
    const double speed = action ? action->text().chopped(1).toDouble() : 0.0;
    const SpeedSection section = speedAtPoint();
    if (section.block && section.sourceDuration != 0 && speed > 0.0)
        trackView()->speedRateFilter()->setMediaSpeedDuration(
            section.block, section.start, qint64(section.sourceDuration / speed));
}

void QTLMenuManager::changeSpeedNarmal()
{
    const SpeedSection section = speedAtPoint();
    if (section.block && section.sourceDuration != 0)
        trackView()->speedRateFilter()->setMediaSpeedDuration(section.block, section.start,
                                                              section.sourceDuration);
}

void QTLMenuManager::changeFrameDuration()
{
    const SpeedSection section = speedAtPoint();
    if (section.block)
        emit emitFrameDuration(section.block, section.start, section.playDuration);
}

void QTLMenuManager::deleteFrameFreezeFrame()
{
    const SpeedSection section = speedAtPoint();
    if (section.block)
        trackView()->speedRateFilter()->deleteMediaSpeed(section.block, section.start);
}

void QTLMenuManager::actEditMediaSign()
{
    QTLMediaSignEventFilter *filter = trackView()->mediaSignFilter();
    QMediaBlockChunk *block = nullptr;
    if (QTimeSignInfo *sign = filter->fineOpearteSign(m_point, &block))
        emit filter->emitEditSign(block, sign);
}

void QTLMenuManager::actDeleteMediaSign()
{
    QTLMediaSignEventFilter *filter = trackView()->mediaSignFilter();
    QMediaBlockChunk *block = nullptr;
    if (QTimeSignInfo *sign = filter->fineOpearteSign(m_point, &block))
        filter->removeMediaSign(block, sign);
}

void QTLMenuManager::actClearAllSign()
{
    const UndoBracket bracket(undoManager(), QStringLiteral("QTLMenuManager::actClearAllSign"));
    trackView()->mediaSignFilter()->clear();
    m_timeline->timeSignView()->clear();
}
