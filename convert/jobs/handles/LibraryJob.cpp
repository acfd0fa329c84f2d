#include "LibraryJob.h"

#include "MediaHandles.h"

std::unique_ptr<LibraryJob> LibraryJob::newConversion(bool copiesPackets)
{
    OrvConv *const conversion =
        copiesPackets ? OrvConvCreateCopy(kOrvReserved) : OrvConvCreate(kOrvReserved);
    return std::unique_ptr<LibraryJob>(conversion ? new LibraryJob(conversion, nullptr) : nullptr);
}

std::unique_ptr<LibraryJob> LibraryJob::newMerger()
{
    OrvMerger *const merger = OrvMergerCreate(kOrvReserved);
    return std::unique_ptr<LibraryJob>(merger ? new LibraryJob(nullptr, merger) : nullptr);
}

LibraryJob::LibraryJob(OrvConv *conversion, OrvMerger *merger)
    : m_conversion(conversion)
    , m_merger(merger)
{
}

LibraryJob::~LibraryJob()
{
    close();
    call(OrvConvDestroy, OrvMergerDestroy);
}

bool LibraryJob::start()
{
    return call(OrvConvStart, OrvMergerStart);
}

bool LibraryJob::pause()
{
    return call(OrvConvIsRunning, OrvMergerIsRunning) && call(OrvConvPause, OrvMergerPause);
}

bool LibraryJob::resume()
{
    return call(OrvConvIsPaused, OrvMergerIsPaused) && start();
}

void LibraryJob::stop()
{
    call(OrvConvStop, OrvMergerStop);
}

void LibraryJob::close()
{
    call(OrvConvClose, OrvMergerClose);
}

LibraryJob::Status LibraryJob::status() const
{
    if (call(OrvConvIsFinished, OrvMergerIsFinished))
        return call(OrvConvHasFailed, OrvMergerHasFailed) ? Status::Failed : Status::Complete;
    if (call(OrvConvIsStopped, OrvMergerIsStopped))
        return Status::Stopped;
    return call(OrvConvIsPaused, OrvMergerIsPaused) ? Status::Paused : Status::Working;
}

LibraryJob::Progress LibraryJob::progress() const
{
    return {call(OrvConvGetProgressTotal, OrvMergerGetProgressTotal),
            call(OrvConvGetProgressDone, OrvMergerGetProgressDone)};
}
