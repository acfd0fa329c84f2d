#include "Mp4Atom.h"

std::optional<Mp4Atom> Mp4Atom::nextMaybeCut(RangeReader &parent)
{
    // QuickTime may close a list of atoms with four zeros.
    if (parent.left() == 4 && parent.startsWith(zeroBytes(4)))
        parent.skip(4);
    if (parent.left() == 0)
        return std::nullopt;
    const int64_t offset = parent.position();
    int64_t size = parent.big(4);
    const ByteString type = parent.bytes(4);
    if (size == 1)
        size = parent.bigLength();
    const int64_t dataSize = size - (parent.position() - offset);
    const bool isCut = dataSize > parent.left();
    const RangeReader data = parent.takeAtMost(dataSize);
    if (!data.isOk())
        return std::nullopt;
    if (isCut)
        parent.fail();
    return Mp4Atom{offset, type, data, isCut};
}

std::optional<Mp4Atom> Mp4Atom::next(RangeReader &parent)
{
    const std::optional<Mp4Atom> atom = nextMaybeCut(parent);
    return atom && !atom->isCut ? atom : std::nullopt;
}

std::optional<Mp4Atom> Mp4Atom::find(RangeReader &parent, ByteView type)
{
    std::optional<Mp4Atom> atom = next(parent);
    while (atom && atom->type != type)
        atom = next(parent);
    return atom;
}

ByteString Mp4Atom::toBytes(ByteView type, ByteView data)
{
    return bigEndian(kHeaderSize + data.size(), 4).append(type).append(data);
}
