#include "QBaseTrackHeaderControl.h"

QBaseTrackHeaderControl::~QBaseTrackHeaderControl() = default;

QImage QBaseTrackHeaderControl::trackImage(QTrackItemChunk *)
{
    return {};
}

bool QBaseTrackHeaderControl::trackBgColor(QTrackItemChunk *, QColor &)
{
    return false;
}

int QBaseTrackHeaderControl::release()
{
    const int references = --m_references;
    if (references == 0)
        delete this;
    return references;
}
