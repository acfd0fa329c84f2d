#ifndef ORV_GLOBAL_H
#define ORV_GLOBAL_H

#include "orv_types.h"

#ifdef __cplusplus
extern "C" {
#endif
#pragma GCC visibility push(default)

/* All of these are optional and may be called in any order, and again. */

/* Threads of each decoder opened from now on; 0 or below: chosen from the processor count. */
void OrvSetThreadCount(int count);

/* 1 on success. Both arguments are reserved. */
int OrvInitialize(int a, int b);

/* Begins to load the system's fonts in the background, so that the first text does not wait. */
void OrvGlobalSetup(void);

void OrvSetGlobalOption(int option);

/* Reserved: the library writes nothing there. */
void OrvSetDataFolder(const char *path);

/* Pixel formats that the frame callback may deliver; 0 and 30 are possible and the default. */
void OrvSetOutputPixelFormats(const int32_t *formats, int count);

/* Resolution that effects of texts are written for; sizes of texts do not depend on it. */
void OrvSetScriptResolution(int width, int height);

/* 0xAARRGGBB as limited-range YUV (matrix: see OrvColorMatrix), for the three calls below. */
uint32_t OrvColorFromRgba(uint32_t argb, int matrix, int reserved);
uint8_t OrvColorGetY(uint32_t color);
uint8_t OrvColorGetU(uint32_t color);
uint8_t OrvColorGetV(uint32_t color);

#pragma GCC visibility pop
#ifdef __cplusplus
}
#endif

#endif
