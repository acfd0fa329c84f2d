#include "orv_convert.h"

#include "ConvertJob.h"
#include "Guarded.h"
#include "Merger.h"

struct OrvConvTarget
{
};

struct OrvConv : ConvertJob
{
    using ConvertJob::ConvertJob;

    OrvConvTarget target;
};

struct OrvMerger : Merger
{
};

namespace {

const OrvConvParams &orDefaults(const OrvConvParams *params)
{
    static const OrvConvParams s_defaults;
    return params ? *params : s_defaults;
}

/// `Input` is a path or a stream.
template <class Input>
InputAddress addressOf(Input input, bool hasPrograms, const OrvConvParams *params)
{
    InputAddress address{MediaAddress::of(input), {}};
    if (hasPrograms)
        address.program = orDefaults(params).clip.program;
    return address;
}

template <class Input, class Output>
int openMedium(OrvConv *job, Input input, bool hasPrograms, Output output, const char *format,
               const OrvConvParams *params)
{
    return job && guarded(false, [&] {
               return job->open(addressOf(input, hasPrograms, params),
                                {MediaAddress::of(output), format}, orDefaults(params));
           });
}

int addSegment(OrvMerger *merger, const char *input, bool hasPrograms, const TimeRange &range,
               const OrvConvParams *params)
{
    return merger && guarded(false, [&] {
               return merger->add(addressOf(input, hasPrograms, params), range,
                                  orDefaults(params).clip);
           });
}

}  // namespace

OrvConv *OrvConvCreate(int)
{
    return new (std::nothrow) OrvConv(false);
}

OrvConv *OrvConvCreateCopy(int)
{
    return new (std::nothrow) OrvConv(true);
}

void OrvConvDestroy(OrvConv *job)
{
    delete job;
}

int OrvConvOpenFileToFile(OrvConv *job, const char *input, const char *output, const char *format,
                          OrvConvParams *params)
{
    return openMedium(job, input, false, output, format, params);
}

int OrvConvOpenAltFileToFile(OrvConv *job, const char *input, const char *output,
                             const char *format, OrvConvParams *params)
{
    return openMedium(job, input, true, output, format, params);
}

int OrvConvOpenAltFileToStream(OrvConv *job, const char *input, OrvStream *output,
                               const char *format, OrvConvParams *params)
{
    return openMedium(job, input, true, output, format, params);
}

int OrvConvOpenStreamToFile(OrvConv *job, OrvStream *input, const char *output, const char *format,
                            OrvConvParams *params)
{
    return openMedium(job, input, false, output, format, params);
}

int OrvConvOpenStreamToStream(OrvConv *job, OrvStream *input, OrvStream *output, const char *format,
                              OrvConvParams *params)
{
    return openMedium(job, input, false, output, format, params);
}

int OrvConvOpenTracksToFile(OrvConv *job, OrvTrack *a, OrvTrack *b, OrvTrack *c, const char *output,
                            const char *format, OrvConvParams *params)
{
    return job && guarded(false, [&] {
               return job->open({a, b, c}, {MediaAddress::of(output), format}, orDefaults(params));
           });
}

int OrvConvOpenTracksToStream(OrvConv *job, OrvTrack *a, OrvTrack *b, OrvTrack *c,
                              OrvStream *output, const char *format, OrvConvParams *params)
{
    return job && guarded(false, [&] {
               return job->open({a, b, c}, {MediaAddress::of(output), format}, orDefaults(params));
           });
}

void OrvConvSetTrimRange(OrvConv *job, int64_t start, int64_t duration)
{
    if (job)
        job->setRange(TimeRange::of(start, duration));
}

OrvConvTarget *OrvConvGetEffectTarget(OrvConv *job)
{
    return job ? &job->target : nullptr;
}

int OrvConvStart(OrvConv *job)
{
    return job && job->control().start();
}

int OrvConvPause(OrvConv *job)
{
    return job && job->control().pause();
}

void OrvConvStop(OrvConv *job)
{
    if (job)
        job->control().stop();
}

void OrvConvClose(OrvConv *job)
{
    if (job)
        job->control().close();
}

int OrvConvIsRunning(OrvConv *job)
{
    return job && job->control().isRunning();
}

int OrvConvIsPaused(OrvConv *job)
{
    return job && job->control().isPaused();
}

int OrvConvIsStopped(OrvConv *job)
{
    return job && job->control().isStopped();
}

int OrvConvIsFinished(OrvConv *job)
{
    return job && job->control().isFinished();
}

int OrvConvHasFailed(OrvConv *job)
{
    return job && job->control().hasFailed();
}

uint64_t OrvConvGetProgressTotal(OrvConv *job)
{
    return job ? job->control().total() : 0;
}

uint64_t OrvConvGetProgressDone(OrvConv *job)
{
    return job ? job->control().done() : 0;
}

OrvMerger *OrvMergerCreate(int)
{
    return new (std::nothrow) OrvMerger;
}

void OrvMergerDestroy(OrvMerger *merger)
{
    delete merger;
}

int OrvMergerSetOutput(OrvMerger *merger, const char *output, const char *format,
                       OrvConvParams *params)
{
    return merger && guarded(false, [&] {
               return merger->open(MediaAddress::of(output), format, orDefaults(params).output);
           });
}

int OrvMergerAddSegment(OrvMerger *merger, const char *input, int64_t start, int64_t duration,
                        OrvConvParams *params)
{
    return addSegment(merger, input, false, TimeRange::of(start, duration), params);
}

int OrvMergerAddSegmentAlt(OrvMerger *merger, const char *input, int64_t start, int64_t duration,
                           OrvConvParams *params)
{
    return addSegment(merger, input, true, TimeRange::of(start, duration), params);
}

int OrvMergerStart(OrvMerger *merger)
{
    return merger && merger->control().start();
}

int OrvMergerPause(OrvMerger *merger)
{
    return merger && merger->control().pause();
}

void OrvMergerStop(OrvMerger *merger)
{
    if (merger)
        merger->control().stop();
}

void OrvMergerClose(OrvMerger *merger)
{
    if (merger)
        merger->control().close();
}

int OrvMergerIsRunning(OrvMerger *merger)
{
    return merger && merger->control().isRunning();
}

int OrvMergerIsPaused(OrvMerger *merger)
{
    return merger && merger->control().isPaused();
}

int OrvMergerIsStopped(OrvMerger *merger)
{
    return merger && merger->control().isStopped();
}

int OrvMergerIsFinished(OrvMerger *merger)
{
    return merger && merger->control().isFinished();
}

int OrvMergerHasFailed(OrvMerger *merger)
{
    return merger && merger->control().hasFailed();
}

uint64_t OrvMergerGetProgressTotal(OrvMerger *merger)
{
    return merger ? merger->control().total() : 0;
}

uint64_t OrvMergerGetProgressDone(OrvMerger *merger)
{
    return merger ? merger->control().done() : 0;
}
