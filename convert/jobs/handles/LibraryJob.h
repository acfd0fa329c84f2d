#pragma once

#include "orv_types.h"

#include <QtGlobal>

#include <memory>

/// A conversion or a merger of the media library; once they are open, both are driven alike. All
/// calls may come from any thread. Its end stops work that is still going on, and waits for it.
class LibraryJob
{
public:
    enum class Status { Working, Paused, Stopped, Complete, Failed };

    struct Progress
    {
        quint64 total;  // 0 while it is not known
        quint64 done;
    };

    /// Null when the library gives none.
    static std::unique_ptr<LibraryJob> newConversion(bool copiesPackets);
    static std::unique_ptr<LibraryJob> newMerger();

    LibraryJob(const LibraryJob &) = delete;
    LibraryJob &operator=(const LibraryJob &) = delete;
    ~LibraryJob();

    /// One of the two is null.
    OrvConv *conversion() const { return m_conversion; }
    OrvMerger *merger() const { return m_merger; }

    [[nodiscard]] bool start();

    /// False unless it was running.
    bool pause();

    /// False unless it was paused.
    bool resume();

    /// For good; returns at once.
    void stop();

    /// Stops and waits, so that the status is final. Not beside a running open call.
    void close();

    Status status() const;
    Progress progress() const;

private:
    LibraryJob(OrvConv *conversion, OrvMerger *merger);

    /// Makes the one of two like-named calls that fits the handle.
    template <class Result>
    Result call(Result (*onConversion)(OrvConv *), Result (*onMerger)(OrvMerger *)) const
    {
        return m_conversion ? onConversion(m_conversion) : onMerger(m_merger);
    }

    OrvConv *const m_conversion;  // owned, as is the merger
    OrvMerger *const m_merger;
};
