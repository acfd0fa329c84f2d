#pragma once

#include "QSubtitleListManager.h"

/// The subtitle lists of the program.
inline QSubtitleListManager *registry()
{
    return QSubtitleListManager::getSubtitleListManagerObject(nullptr);
}
