#pragma once

#include "PressPoint.h"
#include "QTLBaseTrackViewEventFilter.h"
#include "TLMediaMultiSpeed.h"

#include <QList>
#include <QPersistentModelIndex>

class QTLSpeedRateController;
class QTLSpeedRateDelegate;
struct TLMediaTimeSpeed;

/// Edits the speed sections of blocks, and handles the mouse on the band that shows them: a click
/// selects a section, one on its label opens the menu, and its right edge can be dragged.
///
/// Times in microseconds; `playTime` counts from the start of the block's whole play length,
/// trimmed ends included. Nothing happens to blocks without audio and video, nor while speed
/// editing is switched off. An edit that answers false or 0 has changed nothing.
class QTLSpeedRateEventFilter : public QTLBaseTrackViewEventFilter
{
    Q_OBJECT

public:
    /// The parts into which the trims of its block divide a section.
    enum sectionLogic {
        SectionHiddenLeft = 0,
        SectionVisible = 1,
        SectionHiddenRight = 2,
    };

    explicit QTLSpeedRateEventFilter(QWidget *trackView);
    ~QTLSpeedRateEventFilter() override;

    void reRefresh() override;
    void deletedBlockChunk(QMediaBlockChunk *block, bool final) override;
    /// Null while the timeline is being built.
    QTLSpeedRateDelegate *speedRateDelegate() const;

    /// Gives the block these sections, or its own when the list is empty, and computes how much of
    /// the source its trims hide.
    static bool initMediaMultiSpeedData(QMediaBlockChunk *block, QList<QTLSpeedRateInfo> &sections);
    /// The same for one speed. -1 keeps the play duration, 0 stands for that of the source.
    bool initMediaSpeedData(QMediaBlockChunk *block, qint64 playDuration);

    /// False when there is no section or the trims hide all of it.
    bool getMediaSectionTrimInfo(QMediaBlockChunk *block, qint64 playTime, qint64 &hiddenLeft,
                                 qint64 &visible, qint64 &hiddenRight) const;
    qint64 getMediaValidDuration(QMediaBlockChunk *block, qint64 sectionStart, qint64 sectionPlay,
                                 sectionLogic part) const;
    /// The time of the timeline lies in the block or on one of its ends.
    bool getTimeIsCanSpeedEnable(QMediaBlockChunk *block, qint64 time) const;

    /// Cuts a section in two, or inserts a freeze frame of 5 s or as far as the next block.
    /// Recorded within the caller's bracket.
    bool addSpeedInfo(QMediaBlockChunk *block, qint64 playTime, bool freeze);
    /// The same at a time of the timeline, for one selected block of each track.
    bool addSpeedInfoSelectedForTime(qint64 time, bool freeze);
    // Not recorded. The block grows as far as the next one at most.
    /// Back to normal speed; a freeze frame is removed.
    bool restoreMediaSpeedInfo(QMediaBlockChunk *block, qint64 playTime);
    /// Speeds lie between 0.01 and 100. Also stops at the fixed length of the timeline.
    bool changeChunkSpeedInfo(QMediaBlockChunk *block, qint64 playTime, qint64 playDuration);

    // One undo step each.
    bool deleteMediaSpeed(QMediaBlockChunk *block, qint64 playTime);
    bool setMediaSpeedDuration(QMediaBlockChunk *block, qint64 playTime, qint64 playDuration);
    bool addSpeedToMedia(QMediaBlockChunk *block, qint64 playTime, bool freeze);
    /// Freeze frames at the play head.
    void addSpeedInfoSelected();
    /// Replaces all sections by one and returns the block's new duration. `speed` comes back as the
    /// one that next block and minimum duration allow.
    qint64 setMediaFileSpeedRate(QMediaBlockChunk *block, double &speed);
    /// The speed at which the whole source plays for `playTotal`, which comes back corrected. For
    /// blocks of one section: only the first changes.
    bool changeMediaSpeed(QMediaBlockChunk *block, qint64 &playTotal);
    /// Records a change that is made, and deletes the bridges that it has pulled apart.
    void takeSpeedCommands(QMediaBlockChunk *block, const TLMediaMultiSpeed &before,
                           const TLMediaMultiSpeed &after, const QString &name);

    // Give the block recorded values, for undo commands.
    void refreshMediaMultiSpeedInfo(QMediaBlockChunk *block, const TLMediaMultiSpeed *record);
    void refreshMediaSpeedTimeInfo(QMediaBlockChunk *block, const TLMediaTimeSpeed *record);

    /// The block whose band lies under a point.
    QMediaBlockChunk *fineOpearteMediaChunk(const QPoint &position) const;
    /// The section of a block in the pixel column of a point.
    bool getOpearteMediaSection(QMediaBlockChunk *block, const QPoint &position, qint64 &start,
                                qint64 &sourceDuration, qint64 &playDuration, bool &onEdge) const;
    /// Both; false when there is none.
    bool getMediaSpeedForPos(const QPoint &position, QMediaBlockChunk **block, qint64 &start,
                             qint64 &sourceDuration, qint64 &playDuration) const;

    bool mousePress(QMouseEvent *event) override;
    bool mouseMove(QMouseEvent *event) override;
    bool mouseRelease(QMouseEvent *event) override;
    void showSpeedTipsInfo();
    /// Records the drag so far. One that is back where it began leaves no trace.
    void mouseOperateRelaseUndo();

public slots:
    void mediaOperatedTrimChange(QMediaBlockChunk *block, int operate);
    /// The selected section goes with the selection of its block.
    void mediaBlockSelectChange();

protected:
    void finishGesture() override;
    void forgetGesture() override;

private:
    /// The edge of a section in the hand, with the values at the press.
    struct Drag
    {
        QMediaBlockChunk *block = nullptr;
        QPersistentModelIndex row;
        TLMediaMultiSpeed record;
        qint64 sectionStart = 0;
        qint64 sectionPlay = 0;
        qint64 sectionVisible = 0;
        PressPoint press;
        int pointerX = 0;  // now, in the viewport
    };

    /// For a play duration that is computed, so that it fits its type: some thirty years.
    static constexpr double kLongestPlay = 1e15;

    QTLSpeedRateController *beginEdit(QMediaBlockChunk *block) const;
    void announceSpeed(QMediaBlockChunk *block);
    bool recordAsParent(const QString &name, const std::function<bool()> &edit);
    bool recordChange(QMediaBlockChunk *block, const QString &name,
                      const std::function<bool()> &edit);

    void selectSection(QMediaBlockChunk *block, qint64 start);
    QRect bandOf(const QMediaBlockChunk *block, const QModelIndex &row) const;
    void dragEdge(const QPoint &position);
    bool hover(const QPoint &position);

    QMediaBlockChunk *m_selectedBlock = nullptr;  // its controller knows the section
    Drag m_drag;
};
