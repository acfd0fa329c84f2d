#ifndef ORV_STREAM_H
#define ORV_STREAM_H

#include "orv_types.h"

#ifdef __cplusplus
extern "C" {
#endif
#pragma GCC visibility push(default)

/* Streams: a file, memory or a part of another stream, with a read position of its own. They are
 * counted; the functions that make one hand out one reference, which the caller releases. Counting
 * is atomic and every call may come from any thread, but a position shared by two threads is of no
 * use to either. */

/* mode 0 reads, 1 writes (creates or empties the file). Null when the file cannot be opened. */
OrvStream *OrvStreamOpenFile(const char *path, int mode);

/* copy 1 copies the bytes; with 0 they must outlive the stream. Null for no bytes. */
OrvStream *OrvStreamCreateFromMemory(const void *data, int64_t length, int copy);

/* The part from offset on, length 0: to the end, wherever that is. Keeps the stream alive. Key and
 * position are its own; the bytes pass through the keys of both. */
OrvStream *OrvStreamCreateSubStream(OrvStream *stream, int64_t offset, int64_t length);

/* One more reference; answers the same stream. */
OrvStream *OrvStreamRetain(OrvStream *stream);

/* One reference less; the last one closes the file. */
void OrvStreamRelease(OrvStream *stream);

/* Enciphers what is written and deciphers what is read from now on; 0: plain. It hides content from
 * a casual look and is no protection against an attacker. */
void OrvStreamSetKey(OrvStream *stream, uint32_t key);

/* The number of bytes read: fewer than asked for at the end, 0 on failure. */
int64_t OrvStreamRead(OrvStream *stream, void *buffer, int64_t length);

/* The number of bytes written; 0 for a stream that only reads. */
int64_t OrvStreamWrite(OrvStream *stream, const void *buffer, int64_t length);

/* Moves the position to this offset from the start. 1 on success, 0 for a negative offset. */
int OrvStreamSeek(OrvStream *stream, int64_t offset);

/* Bytes in the stream, 0 when unknown. */
int64_t OrvStreamGetSize(OrvStream *stream);

/* Blobs belong to the object that gave them out and live as long as it says. */
const uint8_t *OrvBlobGetData(const OrvBlob *blob);
int64_t OrvBlobGetSize(const OrvBlob *blob);

/* A bitmap is the bytes of a complete BMP file: 32 bits a pixel (blue, green, red, alpha), rows
 * from bottom to top, beginning at the offset stored at byte 10. The function that frees it stands
 * beside the one that made it. */
int OrvBitmapGetWidth(const OrvBitmap *bitmap);
int OrvBitmapGetHeight(const OrvBitmap *bitmap);

#pragma GCC visibility pop
#ifdef __cplusplus
}
#endif

#endif
