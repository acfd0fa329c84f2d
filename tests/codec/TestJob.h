#pragma once

#include "orvane.h"

#include <QByteArray>
#include <QDeadlineTimer>
#include <QMetaType>
#include <QThread>

#include <functional>
#include <memory>

using Params = OrvConvParams *;

/// What a row of a table sets.
using SetUp = std::function<void(Params)>;
Q_DECLARE_METATYPE(SetUp)

using StreamHolder = std::unique_ptr<OrvStream, decltype(&OrvStreamRelease)>;

inline StreamHolder fileStream(const QByteArray &path, int mode = 0)
{
    return {OrvStreamOpenFile(path, mode), OrvStreamRelease};
}

/// Also on threads that have no event loop.
inline bool comesTrue(const std::function<bool()> &state)
{
    const QDeadlineTimer patience(120000);
    while (!state()) {
        if (patience.hasExpired())
            return false;
        QThread::msleep(2);
    }
    return true;
}

/// Parameters with the quickest H.264, since no test is about how well it packs.
class TestParams
{
public:
    explicit TestParams(const SetUp &setUp = {})
    {
        OrvConvSetH26xOption(*this, 0);
        if (setUp)
            setUp(*this);
    }

    operator Params() const { return m_params.get(); }

private:
    std::unique_ptr<OrvConvParams, decltype(&OrvConvDestroyParams)> m_params{OrvConvCreateParams(),
                                                                             OrvConvDestroyParams};
};

/// A conversion job. How it ends is told in a word: "refused", "failed", "complete" or "hangs".
class TestJob
{
public:
    enum Kind { Encoding, Copying };

    explicit TestJob(Kind kind = Encoding)
        : m_job(kind == Copying ? OrvConvCreateCopy(-1) : OrvConvCreate(-1), OrvConvDestroy)
    {
    }

    operator OrvConv *() const { return m_job.get(); }

    bool open(const QByteArray &input, const QString &output, const SetUp &setUp = {},
              const char *format = nullptr) const
    {
        return OrvConvOpenFileToFile(*this, input, output.toUtf8(), format, TestParams(setUp));
    }

    /// Starts a job that has been opened, and waits for its end. Times in milliseconds.
    QString run(qint64 startMs = 0, qint64 durationMs = 0) const
    {
        OrvConvSetTrimRange(*this, startMs * 1000, durationMs * 1000);
        return OrvConvStart(*this) ? outcome() : "refused";
    }

    QString outcome() const
    {
        if (!comesTrue([this] { return OrvConvIsFinished(*this); }))
            return "hangs";
        return OrvConvHasFailed(*this) ? "failed" : "complete";
    }

    QString convert(const QByteArray &input, const QString &output, const SetUp &setUp = {},
                    qint64 startMs = 0, qint64 durationMs = 0) const
    {
        return open(input, output, setUp) ? run(startMs, durationMs) : "refused";
    }

    QString reverse(const QByteArray &input, const QString &output, const SetUp &setUp = {},
                    qint64 startMs = 0, qint64 durationMs = 0) const
    {
        return open(input, output, setUp, "framedump") ? run(startMs, durationMs) : "refused";
    }

private:
    std::unique_ptr<OrvConv, decltype(&OrvConvDestroy)> m_job;
};
