#ifndef ORV_TYPES_H
#define ORV_TYPES_H

/* What every function of the library keeps to:
 *
 * - A result that says yes or no, or success or failure, is exactly 1 or 0.
 * - A null handle is accepted everywhere; the call then does nothing and answers 0 or null.
 * - Times are microseconds of media time, counted from the start of the medium.
 * - Strings are UTF-8. The library copies what it is given; what it returns belongs to the handle
 *   that was asked and lives until that handle is closed or asked for the same thing again.
 * - Calls may come from any thread. A reader is used by one thread at a time, except for its abort
 *   call.
 */

#include <stdint.h>

typedef struct OrvPlayer OrvPlayer;   /* a player, or a further view on one */
typedef struct OrvOverlay OrvOverlay; /* an entry of a player's list of overlays */
typedef struct OrvAudioOverlay OrvAudioOverlay;
typedef struct OrvReader OrvReader;
typedef struct OrvPacket OrvPacket;
typedef struct OrvFrame OrvFrame;   /* one picture, or one run of sound samples */
typedef struct OrvTrack OrvTrack;   /* a queue of raw frames that the caller fills */
typedef struct OrvStream OrvStream; /* bytes of a file, of memory or of a part of another stream */
typedef struct OrvBlob OrvBlob;     /* bytes owned by what they were asked from */
typedef struct OrvBitmap OrvBitmap; /* a complete 32-bit BMP file in memory */
typedef struct OrvCheckItem OrvCheckItem;
typedef struct OrvConv OrvConv;             /* a conversion job */
typedef struct OrvConvParams OrvConvParams; /* what a job or a merger is to make */
typedef struct OrvConvTarget OrvConvTarget;
typedef struct OrvMerger OrvMerger;
typedef struct OrvRecognizer OrvRecognizer;

typedef int (*OrvFrameCallback)(void *context, OrvFrame *frame);
typedef int (*OrvTrackSeekCallback)(void *context, int64_t time);
typedef int (*OrvCheckCallback)(void *context, OrvCheckItem *item);

/* Pixel formats, the same numbers on every machine. The frame callback delivers the first two. */
enum OrvPixelFormat {
    OrvPixelYuv420 = 0, /* three planes, limited range */
    OrvPixelBgra = 30,  /* packed, straight alpha */
    OrvPixelRgb24 = 2,
    OrvPixelBgr24 = 3,
    OrvPixelRgba = 28,
    OrvPixelYuva420 = 35,
    OrvPixelRgb0 = 296, /* the fourth byte means nothing */
    OrvPixelBgr0 = 298
};

/* Sample formats, interleaved. */
enum OrvSampleFormat {
    OrvSampleU8 = 0,
    OrvSampleS16 = 1,
    OrvSampleS32 = 2,
    OrvSampleFloat = 3,
    OrvSampleDouble = 4
};

/* Matrices between RGB and planar pictures. */
enum OrvColorMatrix {
    OrvMatrixBt709 = 1, /* pictures higher than 576 rows */
    OrvMatrixBt601 = 5
};

#endif
