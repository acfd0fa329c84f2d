#include "QTrackHeaderControl.h"

#include "QTrackItemChunk.h"

bool QTrackHeaderControl::trackBgColor(QTrackItemChunk *track, QColor &color)
{
    if (!track || !track->getIsEmptyTrack())
        return false;
    color = Qt::white;
    return true;
}
