#include "orv_recognizer.h"

#include "Guarded.h"
#include "TrackQueue.h"
#include "orv_media.h"

struct OrvRecognizer
{
    const std::unique_ptr<OrvReader, decltype(&OrvReaderDestroy)> reader{OrvReaderCreate(-1),
                                                                         OrvReaderDestroy};
    bool hasFile = false;
    std::atomic<bool> isComplete{false};
};

OrvRecognizer *OrvRecognizerCreate(int)
{
    return guarded(static_cast<OrvRecognizer *>(nullptr), [] { return new OrvRecognizer; });
}

int OrvRecognizerOpenFile(OrvRecognizer *recognizer, const char *path)
{
    if (!recognizer)
        return 0;
    OrvRecognizerClose(recognizer);
    return recognizer->hasFile = OrvReaderOpenFile(recognizer->reader.get(), path);
}

/// The track is not kept, since nothing would ever be taken from it.
int OrvRecognizerOpenTrack(OrvRecognizer *recognizer, OrvTrack *, OrvTrack *audio, OrvTrack *)
{
    OrvRecognizerClose(recognizer);
    return recognizer && audio && audio->queue->kind == OrvTrackAudio;
}

int OrvRecognizerStart(OrvRecognizer *recognizer)
{
    return recognizer && (recognizer->isComplete = recognizer->hasFile);
}

int OrvRecognizerGetState(OrvRecognizer *recognizer)
{
    return recognizer && recognizer->isComplete;
}

const void *OrvRecognizerGetTag(OrvRecognizer *recognizer, const char *key)
{
    return OrvRecognizerGetState(recognizer) ? OrvReaderGetMetadata(recognizer->reader.get(), key)
                                             : nullptr;
}

void OrvRecognizerStop(OrvRecognizer *recognizer)
{
    if (recognizer)
        OrvReaderAbort(recognizer->reader.get());
}

void OrvRecognizerClose(OrvRecognizer *recognizer)
{
    if (!recognizer)
        return;
    recognizer->isComplete = recognizer->hasFile = false;
    OrvReaderClose(recognizer->reader.get());
}

void OrvRecognizerDestroy(OrvRecognizer *recognizer)
{
    delete recognizer;
}
