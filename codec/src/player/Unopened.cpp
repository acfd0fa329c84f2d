// Answers of a library without media, until each function has its own source.
#include "orvane.h"

void OrvSetThreadCount(int) {}
int OrvInitialize(int, int)
{
    return 1;
}
void OrvGlobalSetup() {}
void OrvSetGlobalOption(int) {}
void OrvSetDataFolder(const char *) {}
void OrvSetOutputPixelFormats(const int32_t *, int) {}
void OrvSetScriptResolution(int, int) {}
uint32_t OrvColorFromRgba(uint32_t, int, int)
{
    return 0;
}
uint8_t OrvColorGetY(uint32_t)
{
    return 0;
}
uint8_t OrvColorGetU(uint32_t)
{
    return 0;
}
uint8_t OrvColorGetV(uint32_t)
{
    return 0;
}
OrvReader *OrvReaderCreate(int)
{
    return nullptr;
}
int OrvReaderOpenFile(OrvReader *, const char *)
{
    return 0;
}
int OrvReaderOpenFileAlt(OrvReader *, const char *)
{
    return 0;
}
int OrvReaderOpenStream(OrvReader *, OrvStream *)
{
    return 0;
}
void OrvReaderClose(OrvReader *) {}
void OrvReaderDestroy(OrvReader *) {}
void OrvReaderAbort(OrvReader *) {}
int OrvReaderSelectProgram(OrvReader *, int)
{
    return 0;
}
const char *OrvReaderGetFormatName(OrvReader *)
{
    return nullptr;
}
const void *OrvReaderGetMetadata(OrvReader *, const char *)
{
    return nullptr;
}
int64_t OrvReaderGetDuration(OrvReader *)
{
    return 0;
}
int OrvReaderIsSeekable(OrvReader *)
{
    return 0;
}
int OrvReaderHasVideo(OrvReader *)
{
    return 0;
}
int OrvReaderGetWidth(OrvReader *)
{
    return 0;
}
int OrvReaderGetHeight(OrvReader *)
{
    return 0;
}
int OrvReaderGetFrameRate(OrvReader *, int *, int *)
{
    return 0;
}
int OrvReaderGetSampleRate(OrvReader *)
{
    return 0;
}
int OrvReaderGetChannels(OrvReader *)
{
    return 0;
}
int OrvReaderGetTransformA(OrvReader *)
{
    return 0;
}
int OrvReaderGetTransformB(OrvReader *)
{
    return 0;
}
void OrvReaderSetTransformA(OrvReader *, int) {}
void OrvReaderSetTransformB(OrvReader *, int) {}
int OrvReaderGetChapterCount(OrvReader *)
{
    return 0;
}
int64_t OrvReaderGetChapterStart(OrvReader *, int)
{
    return 0;
}
int64_t OrvReaderGetChapterDuration(OrvReader *, int)
{
    return 0;
}
const char *OrvReaderGetChapterTitle(OrvReader *, int)
{
    return nullptr;
}
int OrvReaderGetSubtitleCount(OrvReader *)
{
    return 0;
}
int OrvReaderGetSubtitleKind(OrvReader *, int)
{
    return 0;
}
const char *OrvReaderGetSubtitleTitle(OrvReader *, int)
{
    return nullptr;
}
const char *OrvReaderGetSubtitleLanguage(OrvReader *, int)
{
    return nullptr;
}
const char *OrvReaderGetSubtitleHeader(OrvReader *, int)
{
    return nullptr;
}
const char *OrvReaderReadSubtitle(OrvReader *, int *, int64_t *, int64_t *)
{
    return nullptr;
}
OrvPacket *OrvReaderReadPacket(OrvReader *)
{
    return nullptr;
}
int64_t OrvPacketGetPts(const OrvPacket *)
{
    return 0;
}
int64_t OrvPacketGetDts(const OrvPacket *)
{
    return 0;
}
uint32_t OrvPacketGetDuration(const OrvPacket *)
{
    return 0;
}
void OrvPacketFree(OrvPacket *) {}
OrvBitmap *OrvReaderDecodeVideoFrame(OrvReader *, int64_t, int, int, int, int)
{
    return nullptr;
}
void OrvReaderFreeFrame(OrvBitmap *) {}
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
uint32_t OrvSnapshotGetSize(const OrvBitmap *)
{
    return 0;
}
void OrvPlayerFreeSnapshot(OrvBitmap *) {}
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
