#pragma once

#include "QBaseMediaSettings.h"
#include "QMediaBlockChunk.h"

/// The subtitle line that a block shows, or null. After a change of it the timeline must be told
/// (`refreshBlockData`).
inline QBaseSubtitleInfo *subtitleLine(const QMediaBlockChunk *block)
{
    auto *settings =
        block ? static_cast<QBaseMediaSettings *>(block->getMediaSettingData()) : nullptr;
    return settings ? settings->baseSubtitleInfo(false) : nullptr;
}

/// The timeline shows a text on one line.
inline void showBlockText(QMediaBlockChunk *block, QString text)
{
    block->setBlockName(text.replace(QLatin1Char('\n'), QLatin1Char(' ')).toStdString());
}
