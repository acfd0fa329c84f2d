#pragma once

#include "MediaInput.h"
#include "Picture.h"

#include <deque>
#include <vector>

/// Hands the packets of each stream to whoever asks for them, in whatever order they lie in the
/// file. Packets that were read on the way wait in memory.
class PacketReader
{
public:
    explicit PacketReader(MediaInput &input);

    MediaInput &input() const { return m_input; }

    /// Packets of other streams are thrown away, most containers do not even read them.
    void want(int stream, bool on);

    /// Reads one packet at most; `Working` when it belonged to another stream.
    ReadStep next(int stream, PacketPointer &packet);

    /// Whether the next key frame of the stream is not after the time. Reads on for that, but not
    /// for long: false until it is clear. True also when the medium ends before the time, or when
    /// little room is left, which the other streams need, too.
    bool isKeyFrameDue(int stream, int64_t time);

    /// Goes to the key frame of the stream at or before the time; what waits is dropped.
    void seek(int stream, int64_t time);

    /// Raised by every seek: decoders have to begin anew.
    int generation() const { return m_generation; }

private:
    struct Queue
    {
        bool wanted = false;
        std::deque<PacketPointer> packets;
    };

    ReadStep readAhead();

    MediaInput &m_input;
    std::vector<Queue> m_queues;  // by stream
    int64_t m_waiting = 0;        // bytes in all queues
    int m_generation = 0;
    bool m_ended = false;
};
