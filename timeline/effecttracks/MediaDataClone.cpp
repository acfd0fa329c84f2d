#include "MediaDataClone.h"

#include "QBaseMediaDataController.h"
#include "QTLMediaChunk.h"

void cloneMediaData(QTLMediaChunk &target, const QTLMediaChunk &source)
{
    cloneMediaData(target, source.getMediaDataController());
}

void cloneMediaData(QTLMediaChunk &target, QBaseMediaDataController *data)
{
    if (!data)
        return;
    QBaseMediaDataController *clone = data->mediaClone();
    target.setMediaDataController(clone);
    if (clone)
        clone->release();  // the target holds a reference of its own
}
