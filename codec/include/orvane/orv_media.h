#ifndef ORV_MEDIA_H
#define ORV_MEDIA_H

#include "orv_types.h"

#ifdef __cplusplus
extern "C" {
#endif
#pragma GCC visibility push(default)

/* ---- Reader: what is in a medium, its subtitles, single pictures ---- */

/* A closed reader; the argument is reserved (-1). */
OrvReader *OrvReaderCreate(int reserved);

/* The open calls close what was open and answer 1 on success. */
int OrvReaderOpenFile(OrvReader *reader, const char *path);

/* For input that holds several programs; one is then chosen by OrvReaderSelectProgram. */
int OrvReaderOpenFileAlt(OrvReader *reader, const char *path);

/* Reads the stream from its first byte and keeps a reference on it until the close. */
int OrvReaderOpenStream(OrvReader *reader, OrvStream *stream);

/* Closes the medium and keeps the handle. */
void OrvReaderClose(OrvReader *reader);
void OrvReaderDestroy(OrvReader *reader);

/* From any thread: the running call and every later one fail at once, open calls too, until the
 * reader is closed. */
void OrvReaderAbort(OrvReader *reader);

/* From now on only the streams of this program (counted from 0) exist; 1 when it does. */
int OrvReaderSelectProgram(OrvReader *reader, int program);

/* Names of the container format, separated by commas. */
const char *OrvReaderGetFormatName(OrvReader *reader);

/* A C string, or for "cover_image" an OrvBlob; null when absent. */
const void *OrvReaderGetMetadata(OrvReader *reader, const char *key);

int64_t OrvReaderGetDuration(OrvReader *reader); /* 0: unknown */
int OrvReaderIsSeekable(OrvReader *reader);
int OrvReaderHasVideo(OrvReader *reader); /* a cover picture is no video */

/* The picture as it is displayed: turned, and with square pixels. 0 without video. */
int OrvReaderGetWidth(OrvReader *reader);
int OrvReaderGetHeight(OrvReader *reader);

/* Average rate. Answers 0 and writes nothing when it is unknown. */
int OrvReaderGetFrameRate(OrvReader *reader, int *numerator, int *denominator);

int OrvReaderGetSampleRate(OrvReader *reader); /* 0 without sound */
int OrvReaderGetChannels(OrvReader *reader);   /* 0 without sound */

/* A: clockwise rotation for display (0, 90, 180, 270). B: 1 when the picture is mirrored left to
 * right before that. The setters replace them for OrvReaderDecodeVideoFrame. */
int OrvReaderGetTransformA(OrvReader *reader);
int OrvReaderGetTransformB(OrvReader *reader);
void OrvReaderSetTransformA(OrvReader *reader, int value);
void OrvReaderSetTransformB(OrvReader *reader, int value);

int OrvReaderGetChapterCount(OrvReader *reader);
int64_t OrvReaderGetChapterStart(OrvReader *reader, int chapter);
int64_t OrvReaderGetChapterDuration(OrvReader *reader, int chapter);
const char *OrvReaderGetChapterTitle(OrvReader *reader, int chapter); /* null: none */

/* Embedded subtitle streams, counted from 0. */
enum OrvSubtitleKind {
    OrvSubtitlePictures = 0, /* no text to be had */
    OrvSubtitlePlain = 1,
    OrvSubtitleAss = 2
};
int OrvReaderGetSubtitleCount(OrvReader *reader);
int OrvReaderGetSubtitleKind(OrvReader *reader, int i);
const char *OrvReaderGetSubtitleTitle(OrvReader *reader, int i);    /* null: none */
const char *OrvReaderGetSubtitleLanguage(OrvReader *reader, int i); /* null: none */
const char *OrvReaderGetSubtitleHeader(OrvReader *reader, int i);   /* null unless ASS */

/* The next event of any text stream, whose number is written to i, as the fields "ReadOrder,Layer,
 * Style,Name,MarginL,MarginR,MarginV,Effect,Text"; valid until the next call. Null at the end and
 * after an abort. Duration 0: the medium gives none. May have to read the whole medium; not to be
 * mixed with OrvReaderReadPacket on one open medium. */
const char *OrvReaderReadSubtitle(OrvReader *reader, int *i, int64_t *start, int64_t *duration);

/* 1 once bytes of the medium could not be read: the end may then have come too early. */
int OrvReaderHasFailed(OrvReader *reader);

/* The next packet in the order of the file, the caller's to free; null at the end. */
OrvPacket *OrvReaderReadPacket(OrvReader *reader);
int64_t OrvPacketGetPts(const OrvPacket *packet); /* INT64_MIN: none */
int64_t OrvPacketGetDts(const OrvPacket *packet); /* INT64_MIN: none */
uint32_t OrvPacketGetDuration(const OrvPacket *packet);
void OrvPacketFree(OrvPacket *packet);

/* The picture shown at the time (exact 0: the key frame before it will do), scaled to width x
 * height (0 x 0: its own size); depth is 32. Null on failure. */
OrvBitmap *OrvReaderDecodeVideoFrame(OrvReader *reader, int64_t time, int exact, int width,
                                     int height, int depth);
void OrvReaderFreeFrame(OrvBitmap *bitmap);

/* ---- Frames ---- */

int OrvFrameGetPixelFormat(const OrvFrame *frame);
int OrvFrameGetWidth(const OrvFrame *frame);
int OrvFrameGetHeight(const OrvFrame *frame);
uint8_t *OrvFrameGetPlane(const OrvFrame *frame, int plane); /* null outside 0 to 3 */
int OrvFrameGetLineSize(const OrvFrame *frame, int plane);   /* bytes in a row */
int64_t OrvFrameGetTime(const OrvFrame *frame);
int64_t OrvFrameGetDuration(const OrvFrame *frame);

/* Of a frame of sound: 1 when no sample exceeds threshold (0 to 1) times full scale. */
int OrvFrameCheckSilence(const OrvFrame *frame, double threshold);

/* An empty frame for OrvTrackPushFrame. Data set here is borrowed until the frame is pushed. */
OrvFrame *OrvFrameCreate(void);
void OrvFrameRelease(OrvFrame *frame);
void OrvFrameSetSize(OrvFrame *frame, int width, int height);
void OrvFrameSetPixelFormat(OrvFrame *frame, int format);
void OrvFrameSetColorMatrix(OrvFrame *frame, int matrix);
void OrvFrameSetPlane(OrvFrame *frame, int plane, const void *data, int lineSize);
void OrvFrameSetTime(OrvFrame *frame, int64_t time);
void OrvFrameSetSampleRate(OrvFrame *frame, int rate);
void OrvFrameSetChannels(OrvFrame *frame, int channels);
void OrvFrameSetSampleFormat(OrvFrame *frame, int format);
void OrvFrameSetSamples(OrvFrame *frame, const void *data, int count); /* count per channel */

/* ---- Push tracks: raw frames from the caller as a medium ---- */

enum OrvTrackKind { OrvTrackVideo = 1, OrvTrackAudio = 2 };
OrvTrack *OrvTrackCreate(int kind);
OrvTrack *OrvTrackRetain(OrvTrack *track); /* answers its argument */
void OrvTrackRelease(OrvTrack *track);

/* "VFRM" or "AFRM", the first letter in the lowest byte. */
void OrvTrackSetCodecTag(OrvTrack *track, uint32_t tag);
void OrvTrackSetVideoSize(OrvTrack *track, int width, int height);
void OrvTrackSetFormat(OrvTrack *track, int format); /* of pixels or of samples */
void OrvTrackSetFlag(OrvTrack *track, int flag);
void OrvTrackSetValue(OrvTrack *track, int64_t value);
void OrvTrackSetSampleRate(OrvTrack *track, int rate);
void OrvTrackSetChannels(OrvTrack *track, int channels);
void OrvTrackSetBitsPerSample(OrvTrack *track, int bits);
void OrvTrackSetAudioExtra(OrvTrack *track, int value);

/* Called on a thread of the player when it seeks: the callback empties the track and fills it from
 * the time on. One callback for each seek, so it refills all tracks that belong together. */
void OrvTrackSetSeekCallback(OrvTrack *track, OrvTrackSeekCallback callback, void *context);

/* Drops what is queued. */
void OrvTrackReset(OrvTrack *track);

/* Queues a copy. A frame without data marks the end of the track. */
int OrvTrackPushFrame(OrvTrack *track, OrvFrame *frame);
uint64_t OrvTrackGetQueuedBytes(OrvTrack *track);

#pragma GCC visibility pop
#ifdef __cplusplus
}
#endif

#endif
