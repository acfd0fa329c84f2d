#pragma once

#include "orv_types.h"

#include <QString>

class QImage;

struct vxMediaGlobalParam
{
    QString dataFolder;
};

/// Single services of the media library. Any thread. Every failure gives null or 0; images are the
/// caller's to delete, streams the caller's to release.
///
/// An enciphered file begins with a header of 24 bytes that holds its key: it is hidden from a
/// casual look, and from nothing more.
class QVXMediaInterface
{
public:
    /// Null is allowed.
    static void setMediaGlobalFunction(const vxMediaGlobalParam *param);

    /// Creates or empties the file; what is written to the stream is enciphered. Key 0 makes one up
    /// for the header, and without a header leaves the file plain.
    static OrvStream *createCryptStream(QString path, uint key, bool header);

    /// The content of a file; `key` counts only for one without a header. The stream of such a file
    /// stands behind the bytes that were looked at: seek before reading it yourself.
    static OrvStream *createDecryptStream(QString path, uint key);

    /// `getStreamImage` of a plain or enciphered file.
    static QImage *getMediaImage(const char *path, bool fullSize, int width, int height,
                                 double position, uint key);

    /// The picture at `position` (0 to 1) of an `OrvStream`. Unless `fullSize`, it is fitted into
    /// the size, and a cover comes in its place, at its own size when it need not be turned.
    static QImage *getStreamImage(void *stream, bool fullSize, int width, int height,
                                  double position);

    /// What an `OrvPlayer` shows, without its overlays.
    static QImage *getVideoImage(void *player, int width, int height);

    /// Where the last packet ends, in microseconds; 0 for a still picture. Reads the whole file.
    static qint64 getMediaRealDuration(const char *path, uint key);
};
