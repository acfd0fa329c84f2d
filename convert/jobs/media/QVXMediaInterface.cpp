#include "QVXMediaInterface.h"

#include "MediaHandles.h"

#include "orv_global.h"

#include <limits>

namespace {

constexpr qint64 kNoTime = std::numeric_limits<qint64>::min();
constexpr qint64 kLatestTime = std::numeric_limits<qint64>::max();

using PacketHandle = std::unique_ptr<OrvPacket, FreedBy<OrvPacketFree>>;

/// 0 for a packet without a time.
qint64 endOf(const OrvPacket *packet)
{
    const qint64 shown = OrvPacketGetPts(packet);
    const qint64 time = shown != kNoTime ? shown : OrvPacketGetDts(packet);
    const qint64 duration = OrvPacketGetDuration(packet);
    return time == kNoTime ? 0 : std::min(time, kLatestTime - duration) + duration;
}

}  // namespace

void QVXMediaInterface::setMediaGlobalFunction(const vxMediaGlobalParam *param)
{
    static constexpr int32_t kFormats[] = {OrvPixelYuv420, OrvPixelBgra};
    OrvInitialize(1, 1);
    if (param && !param->dataFolder.isEmpty())
        OrvSetDataFolder(param->dataFolder.toUtf8().constData());
    OrvSetOutputPixelFormats(kFormats, int(std::size(kFormats)));
}

qint64 QVXMediaInterface::getMediaRealDuration(const char *path, uint key)
{
    if (!path)
        return 0;
    const auto stream = StreamHandle::adopt(createDecryptStream(QString::fromUtf8(path), key));
    const ReaderHandle reader = readerOfStream(stream.get());
    qint64 count = 0;
    qint64 end = 0;
    while (const PacketHandle packet{OrvReaderReadPacket(reader.get())}) {
        ++count;
        end = std::max(end, endOf(packet.get()));
    }
    return count == 1 ? 0 : end;
}
