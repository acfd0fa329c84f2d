#include "QVXConverter.h"

#include "QUiCommonInterface.h"
#include "Truncated.h"
#include "WholeFile.h"

#include <QFile>
#include <QSaveFile>

namespace {

constexpr qint64 kPollUs = 100000;
constexpr qint64 kPausedPollUs = 500000;
constexpr int kCopiedPiece = 1 << 20;

uint progressOf(const LibraryJob::Progress &progress)
{
    if (progress.total == 0)
        return 0;
    const double share =
        float(progress.done) * double(QVXConverter::kFullProgress) / float(progress.total);
    return std::min(truncated<uint>(share), QVXConverter::kFullProgress);
}

/// Writes the whole stream or nothing.
bool saveStream(OrvStream *stream, const QString &path, const std::atomic<bool> &isStopAsked)
{
    // It has a position of its own, at the first byte.
    const auto whole = StreamHandle::adopt(OrvStreamCreateSubStream(stream, 0, 0));
    QSaveFile file(path);
    if (!whole || !file.open(QIODevice::WriteOnly))
        return false;
    qint64 left = OrvStreamGetSize(stream);
    QByteArray piece(kCopiedPiece, Qt::Uninitialized);
    while (const qint64 count = OrvStreamRead(whole.get(), piece.data(), piece.size())) {
        left -= count;
        if (isStopAsked || left < 0 || file.write(piece.constData(), count) != count)
            return false;
    }
    return left == 0 && commitWhole(file);
}

struct Names
{
    const char *input;
    const char *output;
    const char *format;
};

/// Whether tracks could be bound shows only when the job is started.
bool bind(OrvConv *job, const QBaseConverterInfo &info, const Names &names, OrvConvParams *params)
{
    const auto [input, output, format] = names;
    OrvStream *const inputStream = info.inputStream.get();
    OrvStream *const outputStream = info.outputStream.get();
    if (info.hasTracks()) {
        const auto &[a, b, c] = info.tracks;
        if (outputStream)
            OrvConvOpenTracksToStream(job, a.get(), b.get(), c.get(), outputStream, format, params);
        else
            OrvConvOpenTracksToFile(job, a.get(), b.get(), c.get(), output, format, params);
        return true;
    }
    if (inputStream) {
        return outputStream
                   ? OrvConvOpenStreamToStream(job, inputStream, outputStream, format, params)
                   : OrvConvOpenStreamToFile(job, inputStream, output, format, params);
    }
    if (info.isAlternativeInput) {
        return outputStream ? OrvConvOpenAltFileToStream(job, input, outputStream, format, params)
                            : OrvConvOpenAltFileToFile(job, input, output, format, params);
    }
    return outputStream ? OrvConvOpenStreamToStream(job, streamOfFile(info.inputPath).get(),
                                                    outputStream, format, params)
                        : OrvConvOpenFileToFile(job, input, output, format, params);
}

/// False when tags that belong into the file could not be saved.
bool tagOutput(QBaseConvertController &controller)
{
    // Whatever lies at the output path then is not this job's work.
    const QBaseConverterInfo &info = *controller.converterInfo();
    if (info.outputStream && !info.isFileCopy)
        return true;
    return controller.setAudioTag() || !controller.isTaggable();
}

}  // namespace

QVXConverter::QVXConverter(QObject *parent)
    : JoinableThread(parent)
{
    connect(this, &QVXConverter::emitConvertState, this, &QVXConverter::changeState);
}

QVXConverter::~QVXConverter()
{
    QVXConverter::stopConvert();
}

bool QVXConverter::startConvert(QBaseConvertController *controller)
{
    const QBaseConverterInfo *const info = controller ? controller->converterInfo() : nullptr;
    if (!info || !replaceJob(LibraryJob::newConversion(info->isCopyJob)))
        return false;
    holdController(controller);
    queueState(kStart);
    emit emitConvertState(kStart);
    start();
    return true;
}

bool QVXConverter::stopConvert()
{
    // The flag comes first: an open call that the stop breaks off must not pass for a failure.
    m_isStopAsked = true;
    {
        const std::lock_guard lock(m_mutex);
        if (m_job)
            m_job->stop();
    }
    if (join())
        takeJob();
    return true;
}

bool QVXConverter::pauseConvert()
{
    return switchTo(kPaused, &LibraryJob::pause);
}

bool QVXConverter::continueConvert()
{
    return switchTo(kRunning, &LibraryJob::resume);
}

bool QVXConverter::switchTo(State state, bool (LibraryJob::*change)())
{
    {
        const std::lock_guard lock(m_mutex);
        if (!m_job || !(*m_job.*change)())
            return false;
        queueState(state);  // under the lock, so before the final state
    }
    emit emitConvertState(state);
    return true;
}

/// The owner's signals overtake those of the thread that still wait in the event queue. This puts
/// the state behind them, too, or an older one would be the last to arrive.
void QVXConverter::queueState(State state)
{
    QMetaObject::invokeMethod(this, "changeState", Qt::QueuedConnection, Q_ARG(int, state));
}

bool QVXConverter::replaceJob(std::unique_ptr<LibraryJob> job)
{
    if (currentThread() == this)
        return false;
    stopConvert();
    m_isStopAsked = false;
    const std::lock_guard lock(m_mutex);
    m_job = std::move(job);
    return m_job != nullptr;
}

LibraryJob *QVXConverter::job() const
{
    const std::lock_guard lock(m_mutex);
    return m_job.get();
}

/// Its end waits for the library's thread, and so takes place outside the lock.
std::unique_ptr<LibraryJob> QVXConverter::takeJob()
{
    const std::lock_guard lock(m_mutex);
    return std::move(m_job);
}

void QVXConverter::holdController(QBaseConvertController *controller)
{
    m_controller = CountedHandle<QBaseConvertController>::share(controller);
}

const char *QVXConverter::orNull(const QByteArray &text)
{
    return text.isEmpty() ? nullptr : text.constData();
}

void QVXConverter::run()
{
    const auto running = runLock();
    emit emitConvertProgress(1);
    State state = kFailed;
    try {
        state = m_controller && job() ? produce(*m_controller.get()) : unlessStopped(kFailed);
    } catch (const std::exception &error) {
        qWarning("The conversion has failed: %s", error.what());
    }
    takeJob();
    announceEnd(state);
}

QVXConverter::State QVXConverter::produce(QBaseConvertController &controller)
{
    const QBaseConverterInfo &info = *controller.converterInfo();
    const State state = info.isFileCopy ? copyFile(info) : convert(controller);
    return state == kDone && !tagOutput(controller) ? kFailed : state;
}

QVXConverter::State QVXConverter::copyFile(const QBaseConverterInfo &info) const
{
    if (m_isStopAsked)
        return kStopped;
    const bool isCopied = info.inputStream
                              ? saveStream(info.inputStream.get(), info.outputPath, m_isStopAsked)
                              : QFile::copy(info.inputPath, info.outputPath);
    return isCopied ? kDone : unlessStopped(kFailed);
}

QVXConverter::State QVXConverter::convert(QBaseConvertController &controller)
{
    OrvConv *const conversion = job()->conversion();
    const ParamsHandle params(OrvConvCreateParams());
    if (!params)
        return kFailed;
    controller.setOutputParamConfig(params.get());
    controller.setWatarmarkerConfig(params.get());
    controller.setChapter(params.get());
    controller.setVideoEffect(OrvConvGetEffectTarget(conversion));
    controller.setAudioEffect(OrvConvGetEffectTarget(conversion));
    emit emitConvertState(kPreparing);

    const QBaseConverterInfo &info = *controller.converterInfo();
    const QByteArray input = info.inputPath.toUtf8();
    const QByteArray output = info.outputPath.toUtf8();
    const QByteArray format = info.formatName.toUtf8();
    if (!bind(conversion, info, {orNull(input), orNull(output), orNull(format)}, params.get()))
        return unlessStopped(kFailed);
    emit emitConvertState(kBound);

    OrvConvSetTrimRange(conversion, info.trim.start, info.trim.duration);
    if (!job()->start())
        return unlessStopped(kFailed);
    emit emitConvertState(kRunning);
    const State state = watchJob();
    job()->close();
    return state;
}

QVXConverter::State QVXConverter::watchJob()
{
    for (uint reported = 0;;) {
        std::unique_lock lock(m_mutex);
        const LibraryJob::Status status = m_job->status();
        if (const std::optional<State> state = finalState(status))
            return *state;
        const uint progress = progressOf(m_job->progress());
        lock.unlock();

        const bool isPaused = status == LibraryJob::Status::Paused;
        if (!isPaused && progress > reported)
            emit emitConvertProgress(reported = progress);
        QUiCommonInterface::Sleep(isPaused ? kPausedPollUs : kPollUs);
    }
}

std::optional<QVXConverter::State> QVXConverter::finalState(LibraryJob::Status status)
{
    switch (status) {
    case LibraryJob::Status::Complete:
        return kDone;
    case LibraryJob::Status::Failed:
        return kFailed;
    case LibraryJob::Status::Stopped:
        return kStopped;
    default:
        return std::nullopt;
    }
}

void QVXConverter::announceEnd(State state)
{
    emit emitConvertProgress(kFullProgress);
    emit emitConvertState(state);
}
