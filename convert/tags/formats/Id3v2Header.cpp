#include "Id3v2Header.h"

std::optional<Id3v2Header> Id3v2Header::read(RangeReader &file, ByteView signature)
{
    if (file.bytes(3) != signature)
        return std::nullopt;
    Id3v2Header header;
    header.version = file.big(1);
    file.skip(1);  // revision
    header.flags = file.big(1);
    header.hasCertainSize = (RangeReader(file).big(4) & 0x80808080) == 0;
    header.bodySize = readSyncsafe(file);
    return file.isOk() ? std::optional(header) : std::nullopt;
}

uint32_t Id3v2Header::readSyncsafe(RangeReader &reader)
{
    uint32_t value = 0;
    for (char byte : reader.bytes(4))
        value = value << 7 | (byte & 0x7F);
    return value;
}

ByteString Id3v2Header::toBytes() const
{
    ByteString bytes = "ID3" + littleEndian(version, 2) + littleEndian(flags, 1);
    for (int shift = 21; shift >= 0; shift -= 7)
        bytes += static_cast<char>(bodySize >> shift & 0x7F);
    return bytes;
}
