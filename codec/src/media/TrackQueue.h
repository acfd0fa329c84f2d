#ifndef TRACKQUEUE_H
#define TRACKQUEUE_H

#include "OrvFrame.h"
#include "Picture.h"
#include "SoundReader.h"

#include <atomic>
#include <deque>
#include <mutex>

/// Raw frames that a caller has pushed and a player has not yet taken. Any thread.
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

    void setSeekCallback(OrvTrackSeekCallback callback, void *context);

    /// Lets the caller fill the track anew. False without a callback.
    bool refill(int64_t time);

    void clear();

    /// Copies the data. False when the frame does not describe them soundly.
    bool push(const OrvFrame &frame);

    /// False when the queue is empty.
    bool take(Picture &picture);
    bool take(SoundRun &run);

    uint64_t bytes() const;
    int64_t lastTime() const;  // of the frames in the queue

private:
    struct Entry
    {
        Picture picture;
        SoundRun run;
        int64_t time = 0;
        uint64_t bytes = 0;
    };

    static bool copyPicture(const OrvFrame &frame, Entry &entry);
    static bool copySound(const OrvFrame &frame, Entry &entry);
    bool takeEntry(Entry &entry);

    mutable std::mutex m_mutex;
    std::deque<Entry> m_entries;
    OrvTrackSeekCallback m_callback = nullptr;
    void *m_context = nullptr;
};

/// A counted handle on a queue.
struct OrvTrack
{
    std::atomic<int> references{1};
    const std::shared_ptr<TrackQueue> queue;
};

#endif
