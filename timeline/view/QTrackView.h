#pragma once

#include "VXTLMediaTimeInfo.h"

#include <QFlags>
#include <QPointer>
#include <QTableView>

class QEffectHeadTailChunk;
class QMediaBlockChunk;
class QTLCutEventFilter;
class QTLHeadTailEventFilter;
class QTLHeadTailManager;
class QTLKeyframeEventFilter;
class QTLMediaSignEventFilter;
class QTLMotionEventFilter;
class QTLMotionManager;
class QTLSpeedRateEventFilter;
class QTLTransitionEventFilter;
class QTLTransitionManager;
class QTimelinePrivate;
class QTrackItemChunk;
class QTrackManager;
class QVXTLUndoManager;
class QVXTimeLineWgt;

/// The tracks of the timeline with their blocks. Its parent is always the timeline widget, which
/// owns what the setters take. A block is selected while its check state is 2.
class QTrackView : public QTableView
{
    Q_OBJECT

public:
    /// Whether hidden tracks can be edited. Locked ones never can.
    enum TrackOperateMode {
        EditVisibleTracks = 0,
        EditAllTracks = 1,
    };
    /// Kinds of selection.
    enum mediaTypeCheckMutex {
        CheckBlocks = 1,
        CheckHeadTails = 2,
        CheckTransitions = 4,
    };
    Q_DECLARE_FLAGS(MediaTypeChecks, mediaTypeCheckMutex)

    explicit QTrackView(QVXTimeLineWgt *timeline);
    ~QTrackView() override;

    void setUndoManager(QVXTLUndoManager *manager);
    QVXTLUndoManager *undoManager() const;
    void setTrackManager(QTrackManager *manager);
    QTrackManager *trackManager() const;
    QTimelinePrivate *TimelineInfo() const;
    QVXTimeLineWgt *timelineWgt() const;

    QTLTransitionEventFilter *transitionFilter() const { return m_transitionFilter; }
    QTLMotionEventFilter *motionFilter() const { return m_motionFilter; }
    QTLSpeedRateEventFilter *speedRateFilter() const { return m_speedRateFilter; }
    QTLMediaSignEventFilter *mediaSignFilter() const { return m_mediaSignFilter; }
    QTLKeyframeEventFilter *keyframeFilter() const { return m_keyframeFilter; }
    QTLHeadTailEventFilter *headTailFilter() const { return m_headTailFilter; }
    QTLCutEventFilter *cutFilter() const { return m_cutFilter; }
    QTLTransitionManager *transitionManager() const;
    QTLMotionManager *motionManager() const;
    QTLHeadTailManager *headTailManager() const;

    void setTrackOperateMode(TrackOperateMode mode);
    TrackOperateMode trackOperateMode() const { return m_trackOperateMode; }
    bool trackIsEditEnable(const QTrackItemChunk *track) const;
    bool getIsReverse() const;

    // Selection. These announce a change of it once, and only if there was one.
    void deSelectAllBlock();
    void resetBlockCheckState();
    void resetEffectCheckState();
    void resetAllMediaCheckState();
    void resetOtherMediaCheckState(MediaTypeChecks kinds);
    bool changeBkChunkCheck(QMediaBlockChunk *block, int state);
    /// A selected block lies under the play head.
    bool checkIsSelectInPlayhead() const;

    // All times of a block at once, for undo. `operate` says what changed (`BlockOperate`).
    void getMediaTimeInfo(VXTLMediaTimeInfo *info, const QMediaBlockChunk *block) const;
    void refreshMediaTimeInfo(const VXTLMediaTimeInfo *info, QMediaBlockChunk *block, int operate);

    void showBlockTip(bool show, const QPoint &position, const QString &text);

signals:
    void emitStartResize();
    void emitEndResize();
    void emitIsCanSplit(bool bSplit);

private:
    void blockChunkDeleted(QMediaBlockChunk *block, bool bDelete);

    QPointer<QVXTLUndoManager> m_undoManager;
    QPointer<QTrackManager> m_trackManager;
    TrackOperateMode m_trackOperateMode = EditVisibleTracks;

    // Children of the view.
    QTLHeadTailEventFilter *m_headTailFilter = nullptr;
    QTLSpeedRateEventFilter *m_speedRateFilter = nullptr;
    QTLMotionEventFilter *m_motionFilter = nullptr;
    QTLKeyframeEventFilter *m_keyframeFilter = nullptr;
    QTLTransitionEventFilter *m_transitionFilter = nullptr;
    QTLMediaSignEventFilter *m_mediaSignFilter = nullptr;
    QTLCutEventFilter *m_cutFilter = nullptr;
};

Q_DECLARE_OPERATORS_FOR_FLAGS(QTrackView::MediaTypeChecks)
