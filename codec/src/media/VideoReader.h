#pragma once

#include "StreamDecoder.h"

#include <set>

/// Decodes the pictures of one stream, beginning with exactly the one that shows at a given time:
/// the last whose own time is not after it.
class VideoReader
{
public:
    using Watcher = std::function<void(const Picture &)>;

    /// `watcher` sees every picture that is decoded, also those on the way to another.
    explicit VideoReader(PacketReader &packets, Watcher watcher = {});

    /// False when there is no decoder for the stream.
    [[nodiscard]] bool open(int stream);

    /// The next picture will be the one shown at the time. Decodes on from where it is when that is
    /// quicker than going back to a key frame, unless `anew`. True when it went to another place in
    /// the file.
    bool aim(int64_t time, bool anew);

    /// One packet or one picture at most, so that the caller can change its mind in between. At the
    /// end the picture tells only what was left out.
    ReadStep step(Picture &picture);

    /// While the picture aimed for is not found: the best one so far; null without one.
    const Picture *nearest() const { return m_found || !m_last ? nullptr : &m_last; }

    /// Playing is late. 0: decode everything, 1: leave out what no other picture needs, but stills,
    /// 2: leave out everything up to the next key frame, too, if that should have been shown by
    /// `now`.
    void setHurry(int level, int64_t now)
    {
        m_hurry = level;
        m_now = now;
    }

private:
    /// How the file was entered: where the index is rough or missing, a seek ends on any packet.
    enum class Entry { KeyAwaited, TooLate, Made };

    bool reachable(int64_t time) const;
    void startAt(int64_t time);
    void stepBack();
    ReadStep search(Picture &picture);
    ReadStep found(Picture &picture);
    ReadStep decode(Picture &picture);
    bool enters(const AVPacket &packet);
    AVDiscard skippedOf(const AVPacket &packet);
    AVDiscard skippedInHurry(const AVPacket &packet);
    bool isStill(const AVPacket &packet) const;
    void receive(Picture &picture);
    int64_t firstLeftOut(int64_t before);

    PacketReader &m_packets;
    StreamDecoder m_decoder;
    const Watcher m_watcher;
    int m_hurry = 0;
    int64_t m_now = 0;
    bool m_torn = false;        // a picture was left out that the next ones need
    bool m_keyAwaited = false;  // its picture tells whether playing is still late
    Entry m_entry = Entry::Made;

    int64_t m_target = 0;
    bool m_found = false;      // the picture for m_target was handed out
    int64_t m_start = 0;       // where the latest seek in the file went
    int64_t m_stepBack = 0;    // how far the next one goes behind the target
    int64_t m_latestSent = 0;  // time of the latest packet that is not after the target
    int64_t m_wholeFrom = 0;   // no picture from this time on was left out by a search
    int64_t m_previous = 0;    // time of the picture decoded before
    Picture m_last;            // handed out last, or the best candidate for the target
    Picture m_following;       // decoded beyond the target

    std::set<int64_t> m_awaited;  // times of the packets whose pictures may still come
};
