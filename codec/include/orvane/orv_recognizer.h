#ifndef ORV_RECOGNIZER_H
#define ORV_RECOGNIZER_H

#include "orv_types.h"

#ifdef __cplusplus
extern "C" {
#endif
#pragma GCC visibility push(default)

/* Tells what a piece of sound is. Identifying it by how it sounds would need an outside service,
 * which the library does not have: a file gives the tags that are stored in it, and for a track
 * nothing starts. Used by one thread at a time, except for the stop and the state. */

OrvRecognizer *OrvRecognizerCreate(int reserved); /* -1 */

/* The open calls close what was open and answer 1 on success. Of tracks it takes the sound. */
int OrvRecognizerOpenFile(OrvRecognizer *recognizer, const char *path);
int OrvRecognizerOpenTrack(OrvRecognizer *recognizer, OrvTrack *video, OrvTrack *audio,
                           OrvTrack *third);

/* 1 for a file, which is complete when the call returns; 0 for a track. */
int OrvRecognizerStart(OrvRecognizer *recognizer);

/* 1: complete, else 0. */
int OrvRecognizerGetState(OrvRecognizer *recognizer);

/* A C string, or for "cover_image" an OrvBlob; null when unknown or not yet complete. */
const void *OrvRecognizerGetTag(OrvRecognizer *recognizer, const char *key);

/* Ends an open call that is running. What is complete stays so until the close. */
void OrvRecognizerStop(OrvRecognizer *recognizer);

/* Keeps the handle, which can be opened again. */
void OrvRecognizerClose(OrvRecognizer *recognizer);
void OrvRecognizerDestroy(OrvRecognizer *recognizer);

#pragma GCC visibility pop
#ifdef __cplusplus
}
#endif

#endif
