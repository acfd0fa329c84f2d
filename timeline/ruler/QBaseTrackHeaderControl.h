#pragma once

#include <QColor>
#include <QImage>

class QTrackItemChunk;

/// Lets the application choose image and background of a track in the track header. Made with one
/// reference, which belongs to its maker; the last `release` deletes it.
class QBaseTrackHeaderControl
{
public:
    /// Double density; a null image for none.
    virtual QImage trackImage(QTrackItemChunk *track);
    /// False when the header's own colour stays.
    virtual bool trackBgColor(QTrackItemChunk *track, QColor &color);

    void addRef() { ++m_references; }
    /// Returns how many references remain.
    int release();

protected:
    virtual ~QBaseTrackHeaderControl();

private:
    int m_references = 1;
};
