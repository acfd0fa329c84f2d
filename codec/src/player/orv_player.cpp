#include "OrvBitmap.h"
#include "orv_player.h"

uint32_t OrvSnapshotGetSize(const OrvBitmap *image)
{
    return bitmapFileSize(image);
}

void OrvPlayerFreeSnapshot(OrvBitmap *image)
{
    freeBitmap(image);
}
