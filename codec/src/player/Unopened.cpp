// Answers of a library without media, until each function has its own source.
#include "orvane.h"

void OrvGlobalSetup() {}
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
