#pragma once

#include <QtGlobal>

/// What a pasted block remembers of a transition until its bridge is built again. Microseconds.
struct TLMediaTransInfo
{
    bool isHead = true;
    qint64 transitionDuration = 0;
    qint64 bridgeDuration = 0;    // of the partner across the bridge; 0 without one
    qint64 sourceTransition = 0;  // address of the copied transition, as an identity only
};
