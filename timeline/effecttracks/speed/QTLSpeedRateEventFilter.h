#pragma once

#include "QTLBaseTrackViewEventFilter.h"
#include "QTLSpeedRateInfo.h"

#include <QList>

struct TLMediaMultiSpeed;
struct TLMediaTimeSpeed;

/// Edits the speed sections of blocks. Times in microseconds; `time` counts from the start of the
/// block's whole play length, trimmed ends included. Nothing happens to blocks without audio and
/// video, nor while speed editing is switched off.
class QTLSpeedRateEventFilter : public QTLBaseTrackViewEventFilter
{
    Q_OBJECT

public:
    explicit QTLSpeedRateEventFilter(QWidget *trackView);
    ~QTLSpeedRateEventFilter() override;

    void deletedBlockChunk(QMediaBlockChunk *block, bool final) override;

    /// Gives the block these sections, or its own when the list is empty, and computes how much of
    /// the source its trims hide.
    static bool initMediaMultiSpeedData(QMediaBlockChunk *block, QList<QTLSpeedRateInfo> &sections);

    bool addSpeedInfo(QMediaBlockChunk *block, qint64 time, bool freeze);
    bool restoreMediaSpeedInfo(QMediaBlockChunk *block, qint64 time);
    bool changeChunkSpeedInfo(QMediaBlockChunk *block, qint64 time, qint64 playDuration);

    // One undo step each.
    bool deleteMediaSpeed(QMediaBlockChunk *block, qint64 time);
    bool setMediaSpeedDuration(QMediaBlockChunk *block, qint64 time, qint64 playDuration);

    /// The block and the section under a point of the viewport; false when there is none.
    bool getMediaSpeedForPos(const QPoint &position, QMediaBlockChunk **block, qint64 &start,
                             qint64 &sourceDuration, qint64 &playDuration) const;

    // Give the block recorded values, for undo commands.
    void refreshMediaMultiSpeedInfo(QMediaBlockChunk *block, const TLMediaMultiSpeed *record);
    void refreshMediaSpeedTimeInfo(QMediaBlockChunk *block, const TLMediaTimeSpeed *record);

public slots:
    void mediaOperatedTrimChange(QMediaBlockChunk *block, int operate);

private:
    void announceSpeed(QMediaBlockChunk *block);

    QMediaBlockChunk *m_selectedBlock = nullptr;
};
