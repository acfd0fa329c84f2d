#pragma once

#include "QTLBaseTrackViewEventFilter.h"
#include "TimelineTypes.h"

#include <memory>

class QEffectHeadTailChunk;
class QMimeData;
class QTLHeadTailDelegate;
class QTLHeadTailManager;

/// Takes head and tail effects that are dropped on blocks, deletes the selected ones and keeps them
/// in step with the length of their block. Owns the head and tail manager.
class QTLHeadTailEventFilter : public QTLBaseTrackViewEventFilter
{
    Q_OBJECT

public:
    explicit QTLHeadTailEventFilter(QWidget *trackView);
    ~QTLHeadTailEventFilter() override;

    void reRefresh() override;
    void deletedBlockChunk(QMediaBlockChunk *block, bool final) override;

    QTLHeadTailManager *headTailManager() const;
    /// Null while the timeline is being built.
    QTLHeadTailDelegate *headTailDelegate() const;

    /// Hides the effects of selected blocks while an edge is dragged.
    void setMediaOperateHide(bool hide);
    /// With it effects keep their percentage of a trimmed block, else their duration.
    void setMediaOperateChangeRatio(bool change);
    bool getMediaOperateChangeRatio() const;
    /// The block has effects that follow its length, so they do not limit it.
    bool getIsChangeRatioFollowParent(QMediaBlockChunk *block) const;

    void deleteSelectHeadTailChunk();
    void resetHeadTailCheckState();
    void syncEffectRatioToTime(QMediaBlockChunk *block);
    void syncEffectTimeToRatio(QMediaBlockChunk *block);
    /// Room for an effect on that side; 0 without a block.
    qint64 getHeadTailMaxRangeForMediaChunk(QMediaBlockChunk *block, bool head) const;

    // The manager's operations, followed by a repaint, for undo commands. With `notify` the
    // selection is announced as changed, too.
    bool addHeadTailRefresh(QMediaBlockChunk *block, QEffectHeadTailChunk *effect, bool notify);
    void removeHeadTailChunk(QEffectHeadTailChunk *effect, bool notify);
    bool changeHeadTailCheck(QEffectHeadTailChunk *effect, int check);
    bool changeHeadTailDurtion(QEffectHeadTailChunk *effect, qint64 duration);

    // Drags: QTLHeadTailEventFilter_drop.cpp.
    bool dragEnterEvent(QDragEnterEvent *event) override;
    bool dragMoveEvent(QDragMoveEvent *event) override;
    bool dragLeaveEvent(QDragLeaveEvent *event) override;
    bool dropEvent(QDropEvent *event) override;
    /// The preview. The receiver of `emitDragAddHeadTail` gives it a duration and, as its media
    /// type, those of the blocks that it is for.
    QEffectHeadTailChunk *dragHeadTailChunk();
    /// The nearest row with a block of these types that takes effects; -1 for none.
    int fineAcceptHeadTail(const QPoint &position, QFlags<blockMediaType> types) const;
    bool checkTrackAcceptHeadTail(const QTrackItemChunk *track, QFlags<blockMediaType> types) const;
    // These show the preview at the nearer end of the block there, if that accepts it and has room.
    bool dragHeadTailToTrack(const QPoint &position);
    bool dragHeadTailToMediaChunk(QMediaBlockChunk *block, int x);
    /// Puts an effect where the preview is and selects it, as one undo step. False without one.
    bool dropHeadTailChange();

public slots:
    void mediaOperateStart();
    void mediaOperateEnd();
    void mediaOperatedTrimChange(QMediaBlockChunk *block, int operate);

signals:
    void emitDragAddHeadTail(QMimeData *mineData);

private:
    void setDrawHide(bool hide);

    QMediaBlockChunk *previewBlock() const;
    void detachPreview();
    void resetDrag();

    QTLHeadTailManager *m_manager;  // child of the filter
    std::unique_ptr<QEffectHeadTailChunk> m_dragEffect;
    qint64 m_dragDuration = 0;  // before a block shortened it; 0 while no drag is over the view
    bool m_hideWhileOperating = false;
    bool m_changeRatio = false;
};
