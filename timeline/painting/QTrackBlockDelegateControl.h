#pragma once

#include <QColor>

class QImage;
class QMediaBlockChunk;
class QTrackBlockDelegate;

/// Lets the application choose colours and small icon of each block. By itself it gives what the
/// block painter's palette says.
class QTrackBlockDelegateControl
{
public:
    virtual ~QTrackBlockDelegateControl();

    virtual QColor mediaBlockBgColor(QMediaBlockChunk *block);
    virtual QColor mediaBlockTextColor(QMediaBlockChunk *block);
    virtual QColor mediaBlockFrameColor(QMediaBlockChunk *block);
    /// Double density, owned by the application; null for none. Its place is that of the thumbnail.
    virtual const QImage *mediaBlockSmallIcon(QMediaBlockChunk *block);

    /// The painter does this when it gets the hook.
    void setTrackBlockDelegate(QTrackBlockDelegate *painter) { m_painter = painter; }

private:
    QTrackBlockDelegate *m_painter = nullptr;
};
