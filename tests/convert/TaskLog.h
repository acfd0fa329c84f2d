#pragma once

#include "MediaTaskThread.h"

#include <QVector>

/// The signals of a task, as its owner's event loop delivers them.
class TaskLog : public QObject
{
public:
    explicit TaskLog(MediaTaskThread &task)
    {
        connect(&task, &MediaTaskThread::emitProgress, this,
                [this](int percent) { progress << percent; });
        connect(&task, &MediaTaskThread::emitFinish, this, [this] { ++finishCount; });
    }

    bool hasRisenToTheEnd() const
    {
        return std::is_sorted(progress.begin(), progress.end()) && progress.endsWith(100);
    }

    QVector<int> progress;
    int finishCount = 0;
};
