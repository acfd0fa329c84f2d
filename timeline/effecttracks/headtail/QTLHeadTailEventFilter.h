#pragma once

#include "QTLBaseTrackViewEventFilter.h"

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

    QTLHeadTailManager *headTailManager() const;
    /// The receiver of `emitDragAddHeadTail` describes the dragged effect in it.
    QEffectHeadTailChunk *dragHeadTailChunk();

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
    void addHeadTailRefresh(QMediaBlockChunk *block, QEffectHeadTailChunk *effect, bool notify);
    void removeHeadTailChunk(QEffectHeadTailChunk *effect, bool notify);
    bool changeHeadTailCheck(QEffectHeadTailChunk *effect, int check);
    bool changeHeadTailDurtion(QEffectHeadTailChunk *effect, qint64 duration);

public slots:
    void mediaOperateStart();
    void mediaOperateEnd();
    void mediaOperatedTrimChange(QMediaBlockChunk *block, int operate);

signals:
    void emitDragAddHeadTail(QMimeData *mineData);

private:
    void setDrawHide(bool hide);

    QTLHeadTailManager *m_manager;  // child of the filter
    std::unique_ptr<QEffectHeadTailChunk> m_dragEffect;
    bool m_hideWhileOperating = false;
    bool m_changeRatio = false;
};
