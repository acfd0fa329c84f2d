#pragma once

#include "orvane.h"

#include <QByteArray>
#include <QSize>
#include <QVector>

#include <atomic>
#include <condition_variable>
#include <mutex>

/// What the frame callback got: the planes without the ends of their rows.
struct ShownPicture
{
    int format = 0;
    QSize size;
    QByteArray bytes;
    qint64 time = 0;   // of the picture
    qint64 clock = 0;  // of the player when it was shown
    std::chrono::steady_clock::time_point when;
};

/// A player that remembers the pictures it shows.
class TestPlayer
{
public:
    explicit TestPlayer(uint32_t flags = 0xFFFFD7FF)
        : handle(OrvPlayerCreate(flags))
    {
        OrvPlayerSetFrameCallback(handle, take, this);
    }
    ~TestPlayer() { OrvPlayerDestroy(handle); }
    TestPlayer(const TestPlayer &) = delete;
    TestPlayer &operator=(const TestPlayer &) = delete;

    operator OrvPlayer *() const { return handle; }

    bool open(const QByteArray &path)
    {
        return OrvPlayerOpenFile(handle, path, 0, 0, 0, 0) == 1 &&
               (OrvPlayerHasVideo(handle) == 0 || waitFor(1));
    }

    /// True as soon as this many pictures have come since the last `clear`.
    bool waitFor(int count, int milliseconds = 30000)
    {
        std::unique_lock lock(mutex);
        return changed.wait_for(lock, std::chrono::milliseconds(milliseconds),
                                [this, count] { return pictures.size() >= count; });
    }

    /// True as soon as the last picture is that of this time.
    bool waitForTime(qint64 time)
    {
        std::unique_lock lock(mutex);
        return changed.wait_for(lock, std::chrono::seconds(30), [this, time] {
            return !pictures.isEmpty() && pictures.last().time == time;
        });
    }

    void clear()
    {
        const std::lock_guard lock(mutex);
        pictures.clear();
    }

    QVector<ShownPicture> shown() const
    {
        const std::lock_guard lock(mutex);
        QVector<ShownPicture> copy = pictures;
        copy.detach();  // while it is locked: more pictures may come
        return copy;
    }

    ShownPicture last() const
    {
        const std::lock_guard lock(mutex);
        return pictures.isEmpty() ? ShownPicture() : pictures.last();
    }

    /// The picture that a seek shows; empty when none comes.
    ShownPicture seek(qint64 time)
    {
        clear();
        OrvPlayerSeek(handle, time);
        return waitFor(1) ? last() : ShownPicture();
    }

    OrvPlayer *const handle;
    bool keepsBytes = true;
    std::atomic<int> calls = 0;  // of the callback, counted before the gate
    std::mutex gate;             // whoever locks it holds the player up in its callback

private:
    static int take(void *context, OrvFrame *frame)
    {
        static_cast<TestPlayer *>(context)->take(frame);
        return 1;
    }

    void take(const OrvFrame *frame)
    {
        ++calls;
        const std::lock_guard passing(gate);
        ShownPicture picture;
        picture.when = std::chrono::steady_clock::now();
        picture.clock = OrvPlayerGetCurrentTime(handle);
        picture.format = OrvFrameGetPixelFormat(frame);
        picture.size = {OrvFrameGetWidth(frame), OrvFrameGetHeight(frame)};
        picture.time = OrvFrameGetTime(frame);
        const bool packed = picture.format == OrvPixelBgra;
        for (int plane = 0; keepsBytes && plane < (packed ? 1 : 3); ++plane) {
            const int half = plane > 0;
            const int length =
                packed ? picture.size.width() * 4 : (picture.size.width() + half) >> half;
            const auto data = reinterpret_cast<const char *>(OrvFrameGetPlane(frame, plane));
            for (int y = 0; y < (picture.size.height() + half) >> half; ++y)
                picture.bytes.append(data + y * OrvFrameGetLineSize(frame, plane), length);
        }
        const std::lock_guard lock(mutex);
        pictures.append(picture);
        changed.notify_all();
    }

    mutable std::mutex mutex;
    std::condition_variable changed;
    QVector<ShownPicture> pictures;
};
