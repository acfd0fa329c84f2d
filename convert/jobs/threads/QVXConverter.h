#pragma once

#include "IBaseConverter.h"
#include "JoinableThread.h"
#include "LibraryJob.h"
#include "QBaseConvertController.h"

#include <atomic>
#include <mutex>
#include <optional>

/// Runs one conversion at a time on a thread of its own. The slots are for the thread that owns the
/// object; `pauseConvert`, `continueConvert` and `stopConvert` may also be called by slots that are
/// connected directly.
class QVXConverter : public JoinableThread, public IBaseConverter
{
    Q_OBJECT

public:
    enum State {
        kStart = 0,
        kPreparing = 1,  ///< the controller has written the settings
        kBound = 2,      ///< input and output are open
        kStopped = 3,    ///< no output file was made, and an older one is as it was
        kDone = 4,       ///< the output is complete
        kRunning = 5,
        kFailed = 6,  ///< as after a stop; but when only the tagging failed, the new file stays
        kPaused = 8,
    };

    static constexpr uint kFullProgress = 10000;

    explicit QVXConverter(QObject *parent = nullptr);
    ~QVXConverter() override;

public slots:
    /// Stops the running job first. Holds a reference on the controller until the next start.
    bool startConvert(QBaseConvertController *controller) override;

    /// Waits for the thread; always true.
    bool stopConvert() override;

    /// False unless the job was running, or paused.
    bool pauseConvert() override;
    bool continueConvert() override;

    /// The last `State` that the owner's event loop has delivered.
    virtual int convertState() { return m_state; }

signals:
    void emitConvertState(int state);

    /// Rises to `kFullProgress`, which comes before every final state.
    void emitConvertProgress(uint nProgress);

protected slots:
    void changeState(int convertState) { m_state = convertState; }

protected:
    void run() override;

    /// Ends the former job and holds this one in its place. False without one, and on the
    /// converter's own thread, which cannot wait for itself.
    [[nodiscard]] bool replaceJob(std::unique_ptr<LibraryJob> job);

    /// For the owner, and for the converter's thread while it runs: it is freed only after that.
    LibraryJob *job() const;

    void holdController(QBaseConvertController *controller);

    /// Reports the progress of the started job until `finalState` gives one.
    State watchJob();

    /// The state that the job has ended in; none while it goes on. Called with `m_mutex` held.
    virtual std::optional<State> finalState(LibraryJob::Status status);

    void announceEnd(State state);

    /// Null for an empty text, which the library takes as not given.
    static const char *orNull(const QByteArray &text);

    mutable std::mutex m_mutex;  // never held during an open call, a wait or a signal

private:
    State produce(QBaseConvertController &controller);
    State convert(QBaseConvertController &controller);
    State copyFile(const QBaseConverterInfo &info) const;
    State unlessStopped(State state) const { return m_isStopAsked ? kStopped : state; }
    bool switchTo(State state, bool (LibraryJob::*change)());
    void queueState(State state);
    std::unique_ptr<LibraryJob> takeJob();

    // The owner's; the thread of a conversion reads the controller.
    CountedHandle<QBaseConvertController> m_controller;
    int m_state = kStart;

    // Both threads.
    std::atomic<bool> m_isStopAsked{false};
    std::unique_ptr<LibraryJob> m_job;  // under m_mutex
};
