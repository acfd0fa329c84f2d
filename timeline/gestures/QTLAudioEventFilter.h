#pragma once

#include "QTLBaseTrackViewEventFilter.h"

/// Edits volume and fades of blocks with sound. While the program does not draw the sound of
/// blocks, it passes every event on and corrects no fades.
class QTLAudioEventFilter : public QTLBaseTrackViewEventFilter
{
    Q_OBJECT

public:
    explicit QTLAudioEventFilter(QWidget *trackView);

    void reRefreshAudioData(QMediaBlockChunk *block);
    /// Keeps the fades within the length of a block that was trimmed. With `fadeOutWins` it is the
    /// fade-in that gives way.
    void correctMediaFadeTime(QMediaBlockChunk *block, bool fadeOutWins);
    void correctSelectMediaFade(bool fadeOutWins);
};
