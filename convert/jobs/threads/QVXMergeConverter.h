#pragma once

#include "QVXConverter.h"

/// Joins stretches of several files in one output, without tags, chapters and sub-media. The file
/// is completed, and `kDone` reported, whenever no segment waits. One that comes later has it
/// written anew, so add them all at once.
class QVXMergeConverter : public QVXConverter
{
    Q_OBJECT

public:
    using QVXConverter::QVXConverter;
    ~QVXMergeConverter() override;

public slots:
    /// Stops the former merge and takes path, format and encoding of the output from the
    /// controller, which is not kept. Nothing runs before the first segment.
    bool startConvert(QBaseConvertController *controller) override;

    /// Appends the controller's input file with its trim, crop, effects and subtitle. False when it
    /// cannot be read, and without a merge or after its stop or failure. The owner's thread only.
    virtual bool addMergerTask(QBaseConvertController *controller);

protected:
    void run() override;
    std::optional<State> finalState(LibraryJob::Status status) override;

private:
    void watchAgain();

    bool m_isWatched = false;  // the thread will ask the merger again; under m_mutex
};
