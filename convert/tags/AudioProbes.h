#pragma once

#include <cstdint>

class IByteStream;

// Each returns an offset in the stream, or -1 when it does not find what it looks for.

/// The end of an ID3v2 tag that begins the stream and lies inside it.
int64_t ProbeId3v2End(IByteStream *stream);
/// The same for a tag that is marked "ea3".
int64_t ProbeEa3End(IByteStream *stream);
/// The "EA3" header behind such a tag, or at the start.
int64_t ProbeEa3Stream(IByteStream *stream);

/// The first of three frames that agree, shortly behind a leading ID3v2 tag. The end of the stream
/// or a tag may stand for the third.
int64_t ProbeMpegAudioStream(IByteStream *stream);
int64_t ProbeMpegLayer3Stream(IByteStream *stream);
int64_t ProbeAdtsStream(IByteStream *stream);

/// A plausible header of Monkey's Audio, shortly behind a leading ID3v2 tag.
int64_t ProbeApeAudioStream(IByteStream *stream);

/// Where the content begins: behind a leading ID3v2 tag, else at 0.
int64_t offsetBehindId3v2(IByteStream &stream);
