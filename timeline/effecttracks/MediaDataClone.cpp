#include "MediaDataClone.h"

#include "QBaseMediaDataController.h"
#include "QTLMediaChunk.h"

void cloneMediaData(QTLMediaChunk &target, const QTLMediaChunk &source)
{
    QBaseMediaDataController *data = source.getMediaDataController();
    if (!data)
        return;
    QBaseMediaDataController *clone = data->mediaClone();
    target.setMediaDataController(clone);
    if (clone)
        clone->release();  // the target holds a reference of its own
}
