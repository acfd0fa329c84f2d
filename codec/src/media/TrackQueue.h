#pragma once

#include "OrvFrame.h"
#include "Picture.h"
#include "SoundReader.h"

#include <atomic>
#include <deque>
#include <functional>
#include <mutex>

/// Raw frames that a caller has pushed and a player or a job has not yet taken. Any thread.
class TrackQueue
{
public:
    explicit TrackQueue(int kind)
        : kind(kind)
    {
    }

    const int kind;  // OrvTrackKind

    // What the caller says about the frames.
    std::atomic<int> width{0};
    std::atomic<int> height{0};
    std::atomic<int> sampleRate{0};
    std::atomic<int> channels{0};

    /// What the oldest frame in the queue says of itself, else what the caller has said.
    struct Description
    {
        int width = 0;
        int height = 0;
        int sampleRate = 0;
        int channels = 0;
    };
    Description description() const;

    /// Told of every push, with the queue locked; one at a time.
    void setWatcher(std::function<void()> watcher);

    void setSeekCallback(OrvTrackSeekCallback callback, void *context);

    /// Lets the caller fill the track anew. False without a callback.
    bool refill(int64_t time);

    void clear();

    /// Copies the data. False when the frame does not describe them soundly.
    bool push(const OrvFrame &frame);

    /// False when the queue is empty.
    bool take(Picture &picture);
    bool take(SoundRun &run);

    /// The end was marked, and every frame has been taken.
    bool hasEnded() const;

    uint64_t bytes() const;
    int64_t lastTime() const;  // of the frames in the queue

private:
    struct Entry
    {
        Picture picture;
        SoundRun run;
        int64_t time = 0;
        uint64_t bytes = 0;
        Description description;
    };

    static bool copyPicture(const OrvFrame &frame, Entry &entry);
    static bool copySound(const OrvFrame &frame, Entry &entry);
    bool takeEntry(Entry &entry);

    mutable std::mutex m_mutex;
    std::deque<Entry> m_entries;
    uint64_t m_bytes = 0;  // of all entries
    bool m_isEndMarked = false;
    std::function<void()> m_watcher;
    OrvTrackSeekCallback m_callback = nullptr;
    void *m_context = nullptr;
};

/// A counted handle on a queue.
struct OrvTrack
{
    std::atomic<int> references{1};
    const std::shared_ptr<TrackQueue> queue;
};
