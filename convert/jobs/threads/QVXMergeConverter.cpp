#include "QVXMergeConverter.h"

namespace {

/// Null without memory.
ParamsHandle paramsOf(QBaseConvertController &controller)
{
    ParamsHandle params(OrvConvCreateParams());
    controller.setOutputParamConfig(params.get());
    return params;
}

}  // namespace

QVXMergeConverter::~QVXMergeConverter()
{
    QVXConverter::stopConvert();
}

bool QVXMergeConverter::startConvert(QBaseConvertController *controller)
{
    const QBaseConverterInfo *const info = controller ? controller->converterInfo() : nullptr;
    if (!info || !replaceJob(LibraryJob::newMerger()))
        return false;
    const ParamsHandle params = paramsOf(*controller);
    if (params &&
        OrvMergerSetOutput(job()->merger(), orNull(info->outputPath.toUtf8()),
                           orNull(info->formatName.toUtf8()), params.get()) &&
        job()->start())
        return true;
    stopConvert();
    return false;
}

bool QVXMergeConverter::addMergerTask(QBaseConvertController *controller)
{
    const QBaseConverterInfo *const info = controller ? controller->converterInfo() : nullptr;
    if (!info || currentThread() == this || !job())
        return false;
    holdController(controller);
    const ParamsHandle params = paramsOf(*controller);
    const auto add = info->isAlternativeInput ? OrvMergerAddSegmentAlt : OrvMergerAddSegment;
    if (!params || !add(job()->merger(), orNull(info->inputPath.toUtf8()), info->trim.start,
                        info->trim.duration, params.get()))
        return false;
    watchAgain();
    return true;
}

/// A thread that has seen the end may still be running, and would swallow the start.
void QVXMergeConverter::watchAgain()
{
    {
        const std::lock_guard lock(m_mutex);
        if (std::exchange(m_isWatched, true))
            return;
    }
    join();
    start();
}

void QVXMergeConverter::run()
{
    const auto running = runLock();
    emit emitConvertState(kRunning);
    announceEnd(job() ? watchJob() : kFailed);
}

std::optional<QVXConverter::State> QVXMergeConverter::finalState(LibraryJob::Status status)
{
    const std::optional<State> state = QVXConverter::finalState(status);
    m_isWatched = !state;
    return state;
}
