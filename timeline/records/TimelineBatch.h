#pragma once

#include <QPointer>

class QTrackManager;

/// Put around whatever may change many blocks (undo, redo, delete, paste, select): during its
/// lifetime the track manager holds back `emitBlockSelectChange` and `emitPlayDurationChange` and
/// emits each once at the end, if at all, followed by `emitBatchFinished`. What concerns a single
/// block is told at once. Batches may nest.
///
/// Views whose work grows with the number of blocks ask `QTrackManager::isInBatch` and do it on
/// `emitBatchFinished`.
class TimelineBatch
{
public:
    explicit TimelineBatch(QTrackManager *manager);
    ~TimelineBatch();

private:
    Q_DISABLE_COPY(TimelineBatch)

    QPointer<QTrackManager> m_manager;
};
