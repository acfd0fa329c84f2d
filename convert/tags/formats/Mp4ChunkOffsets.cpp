#include "Mp4ChunkOffsets.h"

#include "Mp4Atom.h"
#include "StreamEditing.h"

namespace {

constexpr int64_t kEntriesPerBlock = 1024;

/// One pass over the offset tables of all tracks.
class OffsetShift
{
public:
    enum class Pass { Check, Write };

    OffsetShift(IByteStream &stream, int64_t start, int64_t length, int64_t delta, Pass pass)
        : m_stream(stream)
        , m_moov(RangeReader(stream, start).take(length))
        , m_delta(start + length < stream.GetSize() ? delta : 0)
        , m_pass(pass)
    {
    }

    bool run() const
    {
        RangeReader children = m_moov;
        while (const std::optional<Mp4Atom> child = Mp4Atom::next(children)) {
            // Fragments and compressed headers have offsets of their own; media in here means
            // that the size of "moov" is wrong.
            if (child->type == "mvex" || child->type == "cmov" || child->type == "mdat")
                return false;
            if (child->type == "trak" && !shiftTrack(child->data))
                return false;
        }
        return children.isAtEnd();
    }

private:
    bool shiftTrack(RangeReader parent) const
    {
        for (ByteView type : {"mdia", "minf", "stbl"}) {
            const std::optional<Mp4Atom> child = Mp4Atom::find(parent, type);
            if (!child)
                return parent.isAtEnd();
            parent = child->data;
        }
        while (const std::optional<Mp4Atom> table = Mp4Atom::next(parent)) {
            if (table->type == "stco" || table->type == "co64")
                return shiftTable(table->data, table->type == "stco" ? 4 : 8);
        }
        return parent.isAtEnd();
    }

    bool shiftTable(RangeReader table, int width) const
    {
        table.skip(4);  // version and flags
        RangeReader entries = table.take(int64_t{table.big(4)} * width);
        while (m_delta != 0 && entries.left() > 0) {
            const int64_t offset = entries.position();
            const ByteString old =
                entries.bytes(std::min(entries.left(), kEntriesPerBlock * width));
            const std::optional<ByteString> block = shifted(old, width);
            if (!block ||
                (m_pass == Pass::Write && *block != old && !writeAt(m_stream, offset, *block)))
                return false;
        }
        return entries.isOk();
    }

    /// None when an entry would wrap.
    std::optional<ByteString> shifted(ByteView entries, int width) const
    {
        const uint64_t largest = ~uint64_t{0} >> (64 - 8 * width);
        const uint64_t distance = std::abs(m_delta);
        ByteString block;
        for (size_t at = 0; at < entries.size(); at += width) {
            uint64_t entry = fromBigEndian(entries.substr(at, width));
            if (entry > static_cast<uint64_t>(m_moov.position())) {
                if (distance > (m_delta > 0 ? largest - entry : entry))
                    return std::nullopt;
                entry += m_delta;
            }
            block += bigEndian(entry, width);
        }
        return block;
    }

    IByteStream &m_stream;
    RangeReader m_moov;
    int64_t m_delta;  // 0 when nothing lies behind "moov"
    Pass m_pass;
};

}  // namespace

bool canFixMp4ChunkOffsets(IByteStream &stream, int64_t start, int64_t length, int64_t delta)
{
    return OffsetShift(stream, start, length, delta, OffsetShift::Pass::Check).run();
}

bool FixMp4ChunkOffsets(IByteStream &stream, int64_t start, int64_t length, int64_t delta)
{
    return OffsetShift(stream, start, length, delta, OffsetShift::Pass::Write).run();
}
