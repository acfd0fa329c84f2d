#include "PacketReader.h"

#include <chrono>

namespace {

constexpr int64_t kMostBytes = 64 << 20;            // of waiting packets
constexpr int64_t kRoomForOthers = 16 << 20;        // left to the streams that don't look ahead
constexpr std::chrono::milliseconds kPatience(20);  // with a slow disk; a seek may be waiting

}  // namespace

PacketReader::PacketReader(MediaInput &input)
    : m_input(input)
    , m_queues(input.format()->nb_streams)
{
    for (unsigned i = 0; i < input.format()->nb_streams; ++i)
        input.stream(int(i)).discard = AVDISCARD_ALL;
}

void PacketReader::want(int stream, bool on)
{
    if (stream < 0)
        return;
    Queue &queue = m_queues[size_t(stream)];
    queue.wanted = on;
    m_input.stream(stream).discard = on ? AVDISCARD_DEFAULT : AVDISCARD_ALL;
    if (on)
        return;
    for (const PacketPointer &packet : queue.packets)
        m_waiting -= packet->size;
    queue.packets.clear();
}

ReadStep PacketReader::next(int stream, PacketPointer &packet)
{
    std::deque<PacketPointer> &packets = m_queues[size_t(stream)].packets;
    const ReadStep step = packets.empty() ? readAhead() : ReadStep::Ready;
    if (packets.empty())
        return step;
    packet = std::move(packets.front());
    packets.pop_front();
    m_waiting -= packet->size;
    return ReadStep::Ready;
}

/// `Working` when there may be more.
ReadStep PacketReader::readAhead()
{
    if (m_ended)
        return ReadStep::End;
    if (m_waiting > kMostBytes)
        return ReadStep::Full;

    PacketPointer read(av_packet_alloc());
    // After a failure FFmpeg goes on where the file makes sense again, maybe seconds later.
    if (!read || !m_input.read(read.get()) || m_input.isBrokenOff()) {
        m_ended = true;
        return ReadStep::End;
    }
    const auto index = size_t(read->stream_index);
    // Some containers find further streams while they are read.
    if (index < m_queues.size() && m_queues[index].wanted) {
        m_waiting += read->size;
        m_queues[index].packets.push_back(std::move(read));
    }
    return ReadStep::Working;
}

bool PacketReader::isKeyFrameDue(int stream, int64_t time)
{
    if (m_waiting > kMostBytes - kRoomForOthers)
        return true;
    const auto deadline = std::chrono::steady_clock::now() + kPatience;
    const std::deque<PacketPointer> &packets = m_queues[size_t(stream)].packets;
    for (size_t i = 0;; ++i) {
        while (i == packets.size()) {
            if (std::chrono::steady_clock::now() > deadline)
                return false;
            if (readAhead() != ReadStep::Working)
                return true;
        }
        const AVPacket &packet = *packets[i];
        const bool isTimed = packet.pts != AV_NOPTS_VALUE;
        if (m_input.timeOf(stream, isTimed ? packet.pts : packet.dts) > time)
            return false;
        if (packet.flags & AV_PKT_FLAG_KEY)
            return true;
    }
}

void PacketReader::seek(int stream, int64_t time)
{
    for (Queue &queue : m_queues)
        queue.packets.clear();
    m_waiting = 0;
    m_ended = !m_input.seek(stream, time);
    ++m_generation;
}
