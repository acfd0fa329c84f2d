#pragma once

#include "QBaseMediaSettings.h"
#include "QMediaBlockChunk.h"

/// What the play manager keeps for a subtitle block; null until it has seen the block.
inline QBaseMediaSettings *mediaSettings(const QMediaBlockChunk *block)
{
    return block ? static_cast<QBaseMediaSettings *>(block->getMediaSettingData()) : nullptr;
}

/// The subtitle line as the block shows it, or null. Whoever changes it calls `refreshBlockData`.
inline QBaseSubtitleInfo *subtitleLine(const QMediaBlockChunk *block)
{
    QBaseMediaSettings *settings = mediaSettings(block);
    return settings ? settings->baseSubtitleInfo(false) : nullptr;
}
