#pragma once

#include "CTagFieldList.h"
#include "RangeReader.h"

// The list of comments that FLAC and Ogg Vorbis share: a vendor, a count, and texts "KEY=value".

/// Reads a block of `length` bytes at the position of the stream. A comment that does not fit ends
/// the reading; only a vendor that does not fit gives -1.
int ReadVorbisComments(CTagFieldList *fields, IByteStream *stream, int source, int64_t length);
int ParseVorbisComments(CTagFieldList *fields, const void *memory, int source, int64_t length);

/// Completes `block`, which holds a vendor with its length; an empty vendor becomes the usual one
/// of `source`. Leaves out what would exceed `capacity`, and the pictures of FLAC. Returns the
/// block's length, or -1 when not even vendor and count fit.
int64_t WriteVorbisComments(const CTagFieldList *fields, ByteString &block, int source,
                            int64_t capacity);

/// How a new block begins after `oldBlock`: with the first 60 bytes of its vendor.
ByteString keptVorbisVendor(RangeReader oldBlock);

/// Prunes the list and makes a block of at most `capacity` bytes from it. `vendor` is as
/// `keptVorbisVendor` gives it. A picture of FLAC stays when its own block would be no larger.
ByteString buildVorbisComments(CTagFieldList &fields, ByteString vendor, int source,
                               int64_t capacity);

/// The picture structure of FLAC, which a comment holds in base64.
void readFlacPicture(CTagFieldList &fields, RangeReader structure, int source);
ByteString flacPictureBytes(ByteView picture);
