#pragma once

#include "SharedHandle.h"

#include "orv_convert.h"
#include "orv_media.h"
#include "orv_player.h"
#include "orv_stream.h"

#include <QString>

#include <memory>

using StreamHandle = SharedHandle<OrvStream, OrvStreamRetain, OrvStreamRelease>;
using TrackHandle = SharedHandle<OrvTrack, OrvTrackRetain, OrvTrackRelease>;
/// A copy is a further view on the same player.
using PlayerHandle = SharedHandle<OrvPlayer, OrvPlayerCreateView, OrvPlayerDestroy>;

template <auto Free>
struct FreedBy
{
    template <class T>
    void operator()(T *object) const
    {
        Free(object);
    }
};

using ParamsHandle = std::unique_ptr<OrvConvParams, FreedBy<OrvConvDestroyParams>>;
using ReaderHandle = std::unique_ptr<OrvReader, FreedBy<OrvReaderDestroy>>;

/// What the library's create calls take as their reserved argument.
constexpr int kOrvReserved = -1;

/// Null when the file cannot be read.
inline StreamHandle streamOfFile(const QString &path)
{
    return StreamHandle::adopt(OrvStreamOpenFile(path.toUtf8().constData(), 0));
}

/// Null when the stream holds no medium.
inline ReaderHandle readerOfStream(OrvStream *stream)
{
    ReaderHandle reader(OrvReaderCreate(kOrvReserved));
    if (!OrvReaderOpenStream(reader.get(), stream))
        reader.reset();
    return reader;
}
