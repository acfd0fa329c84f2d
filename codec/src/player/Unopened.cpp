// Answers of a library without media, until each function has its own source.
#include "orvane.h"

void OrvGlobalSetup() {}
int OrvFrameGetPixelFormat(const OrvFrame *)
{
    return 0;
}
int OrvFrameGetWidth(const OrvFrame *)
{
    return 0;
}
int OrvFrameGetHeight(const OrvFrame *)
{
    return 0;
}
uint8_t *OrvFrameGetPlane(const OrvFrame *, int)
{
    return nullptr;
}
int OrvFrameGetLineSize(const OrvFrame *, int)
{
    return 0;
}
int64_t OrvFrameGetTime(const OrvFrame *)
{
    return 0;
}
int64_t OrvFrameGetDuration(const OrvFrame *)
{
    return 0;
}
int OrvFrameCheckSilence(const OrvFrame *, double)
{
    return 0;
}
OrvFrame *OrvFrameCreate()
{
    return nullptr;
}
void OrvFrameRelease(OrvFrame *) {}
void OrvFrameSetSize(OrvFrame *, int, int) {}
void OrvFrameSetPixelFormat(OrvFrame *, int) {}
void OrvFrameSetColorMatrix(OrvFrame *, int) {}
void OrvFrameSetPlane(OrvFrame *, int, const void *, int) {}
void OrvFrameSetTime(OrvFrame *, int64_t) {}
void OrvFrameSetSampleRate(OrvFrame *, int) {}
void OrvFrameSetChannels(OrvFrame *, int) {}
void OrvFrameSetSampleFormat(OrvFrame *, int) {}
void OrvFrameSetSamples(OrvFrame *, const void *, int) {}
OrvTrack *OrvTrackCreate(int)
{
    return nullptr;
}
OrvTrack *OrvTrackRetain(OrvTrack *track)
{
    return track;
}
void OrvTrackRelease(OrvTrack *) {}
void OrvTrackSetCodecTag(OrvTrack *, uint32_t) {}
void OrvTrackSetVideoSize(OrvTrack *, int, int) {}
void OrvTrackSetFormat(OrvTrack *, int) {}
void OrvTrackSetFlag(OrvTrack *, int) {}
void OrvTrackSetValue(OrvTrack *, int64_t) {}
void OrvTrackSetSampleRate(OrvTrack *, int) {}
void OrvTrackSetChannels(OrvTrack *, int) {}
void OrvTrackSetBitsPerSample(OrvTrack *, int) {}
void OrvTrackSetAudioExtra(OrvTrack *, int) {}
void OrvTrackSetSeekCallback(OrvTrack *, OrvTrackSeekCallback, void *) {}
void OrvTrackReset(OrvTrack *) {}
int OrvTrackPushFrame(OrvTrack *, OrvFrame *)
{
    return 0;
}
uint64_t OrvTrackGetQueuedBytes(OrvTrack *)
{
    return 0;
}
OrvPlayer *OrvPlayerCreate(uint32_t)
{
    return nullptr;
}
OrvPlayer *OrvPlayerCreateView(OrvPlayer *)
{
    return nullptr;
}
void OrvPlayerDestroy(OrvPlayer *) {}
int OrvPlayerOpenFile(OrvPlayer *, const char *, uint32_t, uint32_t, int, int)
{
    return 0;
}
int OrvPlayerOpenStream(OrvPlayer *, OrvStream *, uint32_t, uint32_t, int, int)
{
    return 0;
}
void OrvPlayerAbort(OrvPlayer *) {}
void OrvPlayerCloseInput(OrvPlayer *) {}
int OrvPlayerPlay(OrvPlayer *)
{
    return 0;
}
int OrvPlayerPause(OrvPlayer *)
{
    return 0;
}
int OrvPlayerStop(OrvPlayer *)
{
    return 0;
}
int OrvPlayerSeek(OrvPlayer *, int64_t)
{
    return 0;
}
void OrvPlayerBeginAsyncSeek(OrvPlayer *, int64_t) {}
void OrvPlayerEndAsyncSeek(OrvPlayer *) {}
int OrvPlayerStepFrame(OrvPlayer *, int)
{
    return 0;
}
int OrvPlayerIsPlaying(OrvPlayer *)
{
    return 0;
}
int OrvPlayerIsAtEnd(OrvPlayer *)
{
    return 0;
}
int64_t OrvPlayerGetCurrentTime(OrvPlayer *)
{
    return 0;
}
int64_t OrvPlayerGetDuration(OrvPlayer *)
{
    return 0;
}
int OrvPlayerHasVideo(OrvPlayer *)
{
    return 0;
}
int OrvPlayerHasAudio(OrvPlayer *)
{
    return 0;
}
int OrvPlayerGetVideoWidth(OrvPlayer *)
{
    return 0;
}
int OrvPlayerGetVideoHeight(OrvPlayer *)
{
    return 0;
}
int OrvPlayerGetDisplayWidth(OrvPlayer *)
{
    return 0;
}
int OrvPlayerGetDisplayHeight(OrvPlayer *)
{
    return 0;
}
void OrvPlayerSetFrameCallback(OrvPlayer *, OrvFrameCallback, void *) {}
void OrvPlayerRefreshFrame(OrvPlayer *) {}
void OrvPlayerSetInterval(OrvPlayer *, int64_t) {}
void OrvPlayerSetSpeed(OrvPlayer *, int) {}
void OrvPlayerSetTimeScale(OrvPlayer *, int) {}
void OrvPlayerHoldAudio(OrvPlayer *, int) {}
void OrvPlayerSetVolume(OrvPlayer *, uint32_t) {}
uint8_t *OrvPlayerGetAudioData(OrvPlayer *, int)
{
    return nullptr;
}
void OrvPlayerFreeAudioData(uint8_t *) {}
OrvBitmap *OrvPlayerTakeSnapshot(OrvPlayer *, uint32_t, uint32_t, uint32_t)
{
    return nullptr;
}
void OrvPlayerSetDecodeOption(OrvPlayer *, int, int) {}
void OrvPlayerSetAudioOption(OrvPlayer *, int, int) {}
OrvFrame *OrvPlayerReadAudioFrame(OrvPlayer *)
{
    return nullptr;
}
void OrvPlayerAttachTracks(OrvPlayer *, OrvTrack *, OrvTrack *, OrvTrack *, int, int, int, int) {}
void OrvPlayerSetOpenFlag(OrvPlayer *, int) {}
void OrvPlayerSetTrackFlag(OrvPlayer *, int) {}
void OrvPlayerSetFrameRate(OrvPlayer *, int, int) {}
void OrvPlayerSetCheckCallback(OrvPlayer *, OrvCheckCallback, void *) {}
const void *OrvCheckGetValue(OrvCheckItem *)
{
    return nullptr;
}
int OrvPlayerPrepare(OrvPlayer *, int)
{
    return 0;
}
