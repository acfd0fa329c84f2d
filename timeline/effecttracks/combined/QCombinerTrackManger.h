#pragma once

#include "TimelineTypes.h"

#include <QObject>

class QMediaBlockChunk;
class QTLCombinerController;
class QTrackItemChunk;
class QTrackManager;

/// Edits the tracks inside one combined block. The blocks on them are placed by ratios, in percent
/// of the combined block's play duration. Made for one operation at a time.
class QCombinerTrackManger : public QObject
{
    Q_OBJECT

public:
    explicit QCombinerTrackManger(QObject *parent = nullptr);

    void setCombinerMediaChunk(QMediaBlockChunk *block);
    /// The root of the block's tracks; null without a block.
    QTrackItemChunk *currtTrackItems() const;

    /// Puts a new block on a track of its own. Null without a combined block.
    QMediaBlockChunk *addMediaChunk(blockMediaType type, qint64 sourceDuration, double startRatio,
                                    double durationRatio, qint64 trimLeft);
    static QMediaBlockChunk *creatRotioBlockChunk(blockMediaType type, qint64 duration,
                                                  qint64 trimLeft);

    /// Gives `child` the times for these ratios, which are changed where they leave no room. Media
    /// of unknown length are taken to end there.
    void changeMediaRatioToTime(QMediaBlockChunk *child, double startRatio, double durationRatio);
    // These go over every block inside; false without a combined block.
    bool syncRatioToTime();  // leaves their ratios as they are
    bool syncTimeToRatio();
    bool syncMediaParentObject();

    static void releaseCombinerAllMedia(QTLCombinerController *controller);
    static void copyCombinerAllMediaData(QMediaBlockChunk *target, QMediaBlockChunk *source);
    static void copyCombinerController(QTLCombinerController *target,
                                       QTLCombinerController *source);

    /// The manager through which the application copies the data of blocks. Managers register and
    /// unregister themselves.
    static void setTrackManager(QTrackManager *manager);
    static QTrackManager *getTrackManger();

private:
    QMediaBlockChunk *m_combined = nullptr;
};
