#pragma once

#include "OrvFrame.h"
#include "SoundReader.h"

#include <mutex>

/// The sound of a medium for a caller that takes it as fast as it can. Any thread, one after the
/// other.
class SoundPuller
{
public:
    /// Null when there is no sound that can be decoded.
    static std::unique_ptr<SoundPuller> create(std::shared_ptr<MediaInput> input);

    int64_t duration() const { return m_duration; }
    int64_t time() const;

    void seek(int64_t time);

    /// About 20 ms of sound; null at the end.
    std::unique_ptr<OrvFrame> next();

    /// From another thread: the running call ends at once, and so does every later one.
    void abort() { m_input->abort(); }

private:
    explicit SoundPuller(std::shared_ptr<MediaInput> input);

    const std::shared_ptr<MediaInput> m_input;
    int64_t m_duration = 0;
    mutable std::mutex m_mutex;
    PacketReader m_packets;
    SoundReader m_reader;
    SoundRun m_run;          // decoded last
    int64_t m_taken = 0;     // samples of it that were handed out
    int64_t m_position = 0;  // of the next sample
};
