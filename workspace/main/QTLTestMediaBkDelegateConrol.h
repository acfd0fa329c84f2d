#pragma once

#include "QTrackBlockDelegateControl.h"

#include <QImage>

/// The colours of subtitle blocks: pale on hidden tracks, blue where selected.
class QTLTestMediaBkDelegateConrol : public QTrackBlockDelegateControl
{
public:
    QTLTestMediaBkDelegateConrol();

    QColor mediaBlockBgColor(QMediaBlockChunk *block) override;
    QColor mediaBlockTextColor(QMediaBlockChunk *block) override;
    QColor mediaBlockFrameColor(QMediaBlockChunk *block) override;
    const QImage *mediaBlockSmallIcon(QMediaBlockChunk *block) override;

private:
    QImage m_audioIcon;
};
