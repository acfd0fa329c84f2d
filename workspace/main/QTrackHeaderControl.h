#pragma once

#include "QBaseTrackHeaderControl.h"

/// Gives the header of the spare track the colour of the rows.
class QTrackHeaderControl : public QBaseTrackHeaderControl
{
public:
    bool trackBgColor(QTrackItemChunk *track, QColor &color) override;
};
