#ifndef ORV_PLAYER_H
#define ORV_PLAYER_H

#include "orv_types.h"

#ifdef __cplusplus
extern "C" {
#endif
#pragma GCC visibility push(default)

/* A player has one medium, one clock and one list of overlays, and any number of handles on them.
 * Only the frame callback belongs to the single handle. Except for the open calls,
 * OrvPlayerStepFrame and OrvPlayerTakeSnapshot no call waits for the medium. */

/* A player without a medium. Bit 0: shows video, bit 1: plays sound. */
OrvPlayer *OrvPlayerCreate(uint32_t flags);

/* A further handle on the same player; costs next to nothing. */
OrvPlayer *OrvPlayerCreateView(OrvPlayer *player);

/* Frees the handle; the last one closes the medium. Afterwards the handle's callback neither runs
 * nor will run, so this must not be called from it. */
void OrvPlayerDestroy(OrvPlayer *player);

/* Opens a medium, paused at 0; answers 0 when nothing in it can be decoded. May take long: call it
 * on a worker thread, other threads may go on using the player. width x height: largest picture
 * wanted, 0: the medium's own. pull 1: no sound device and no pacing, the caller takes the sound
 * with OrvPlayerReadAudioFrame. */
int OrvPlayerOpenFile(OrvPlayer *player, const char *path, uint32_t width, uint32_t height,
                      int reserved, int pull);
int OrvPlayerOpenStream(OrvPlayer *player, OrvStream *stream, uint32_t width, uint32_t height,
                        int reserved, int pull);

/* From another thread: an open call in progress and every later one fails at once. */
void OrvPlayerAbort(OrvPlayer *player);

/* Closes the medium; overlays stay. */
void OrvPlayerCloseInput(OrvPlayer *player);

/* These answer 1 when there is a medium. A stop goes to the start and pauses there. */
int OrvPlayerPlay(OrvPlayer *player);
int OrvPlayerPause(OrvPlayer *player);
int OrvPlayerStop(OrvPlayer *player);

/* Returns at once. The current time is the new one from then on, the picture follows. */
int OrvPlayerSeek(OrvPlayer *player, int64_t time);

/* Around a series of seeks, such as a drag: while the exact picture is not ready, others may come
 * that are nearer to the target than the one shown; those beyond the tolerance only to keep the
 * picture from standing still. After the end the exact picture of the last target is shown. */
void OrvPlayerBeginAsyncSeek(OrvPlayer *player, int64_t tolerance);
void OrvPlayerEndAsyncSeek(OrvPlayer *player);

/* +1 or -1: the next or previous picture; 0 at either end. Waits up to half a second: a step that
 * cannot be made by then counts as made, and follows when the decoder has caught up. */
int OrvPlayerStepFrame(OrvPlayer *player, int step);

/* 1 from play until pause, stop or close, also at the end of the medium. */
int OrvPlayerIsPlaying(OrvPlayer *player);

/* 1 once the last picture has had its time and the sound is out. */
int OrvPlayerIsAtEnd(OrvPlayer *player);

int64_t OrvPlayerGetCurrentTime(OrvPlayer *player); /* media time at any speed */
int64_t OrvPlayerGetDuration(OrvPlayer *player);    /* above 0 when a medium is open */
int OrvPlayerHasVideo(OrvPlayer *player);
int OrvPlayerHasAudio(OrvPlayer *player);

/* Size of the delivered pictures, and the same with square pixels (the height is equal). */
int OrvPlayerGetVideoWidth(OrvPlayer *player);
int OrvPlayerGetVideoHeight(OrvPlayer *player);
int OrvPlayerGetDisplayWidth(OrvPlayer *player);
int OrvPlayerGetDisplayHeight(OrvPlayer *player);

/* The callback runs on a thread of the player, one call at a time: for every picture while playing,
 * once when a seek, stop or step has its picture, and for each refresh. It copies what it wants,
 * the frame's data is gone when it returns, and answers 1 when it took the frame. Pictures are
 * planar 4:2:0 (limited range, BT.601 up to 576 rows and BT.709 above) or, for sources with RGB or
 * alpha, BGRA. A null callback removes the old one and waits for it when it is running. */
void OrvPlayerSetFrameCallback(OrvPlayer *player, OrvFrameCallback callback, void *context);

/* Delivers the current picture with the overlays of this moment to this handle's callback, also
 * when nothing has changed. */
void OrvPlayerRefreshFrame(OrvPlayer *player);

/* Length of the sound that OrvPlayerGetAudioData returns. */
void OrvPlayerSetInterval(OrvPlayer *player, int64_t interval);

/* 50 to 200, sound keeps its pitch; 0: as fast as possible, without sound. */
void OrvPlayerSetSpeed(OrvPlayer *player, int percent);

/* The reciprocal of the speed, which says nothing new: remembered only. */
void OrvPlayerSetTimeScale(OrvPlayer *player, int percent);

/* Around changes of the volume, which need no pause here: without effect. */
void OrvPlayerHoldAudio(OrvPlayer *player, int hold);

/* 100: unchanged; above, the sound is amplified and cut at full scale. */
void OrvPlayerSetVolume(OrvPlayer *player, uint32_t percent);

/* The sound being heard as a WAV file in memory (44 bytes of header, one channel, 16 bits), null
 * when there is none. levels 1: unsigned magnitudes from 0 to 65535 in place of samples. */
uint8_t *OrvPlayerGetAudioData(OrvPlayer *player, int levels);
void OrvPlayerFreeAudioData(uint8_t *data);

/* The current picture, 0 x 0: with square pixels. flags 0: with overlays, 288: without. */
OrvBitmap *OrvPlayerTakeSnapshot(OrvPlayer *player, uint32_t width, uint32_t height,
                                 uint32_t flags);
uint32_t OrvSnapshotGetSize(const OrvBitmap *image); /* bytes of the BMP file */
void OrvPlayerFreeSnapshot(OrvBitmap *image);

void OrvPlayerSetDecodeOption(OrvPlayer *player, int option, int value);
void OrvPlayerSetAudioOption(OrvPlayer *player, int option, int value);

/* After an open call with pull 1: the next run of samples, to be released; null at the end. */
OrvFrame *OrvPlayerReadAudioFrame(OrvPlayer *player);

/* Push tracks as medium: attach them, then prepare. The check callback is asked once for each
 * attached track, and 0 leaves that track out. */
void OrvPlayerAttachTracks(OrvPlayer *player, OrvTrack *video, OrvTrack *audio, OrvTrack *third,
                           int a, int b, int c, int d);
void OrvPlayerSetOpenFlag(OrvPlayer *player, int flag);
void OrvPlayerSetTrackFlag(OrvPlayer *player, int flag);
void OrvPlayerSetFrameRate(OrvPlayer *player, int numerator, int denominator);
void OrvPlayerSetCheckCallback(OrvPlayer *player, OrvCheckCallback callback, void *context);
const void *OrvCheckGetValue(OrvCheckItem *item); /* the track asked about */
int OrvPlayerPrepare(OrvPlayer *player, int reserved);

#pragma GCC visibility pop
#ifdef __cplusplus
}
#endif

#endif
