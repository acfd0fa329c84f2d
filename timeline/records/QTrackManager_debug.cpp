#include "QTrackManager.h"

#include "TreeRange.h"

#include <QDebug>

namespace {

QString nameOfFirstBlock(const QTrackItemChunk &track)
{
    const auto *block = static_cast<const QMediaBlockChunk *>(track.getChildren(0));
    return block ? QString::fromStdString(block->getBlockName()) : QString();
}

}  // namespace

bool sortBkChunkUpper(const IBaseChunk *a, const IBaseChunk *b)
{
    return static_cast<const QMediaBlockChunk *>(a)->getBlockStartTime() <
           static_cast<const QMediaBlockChunk *>(b)->getBlockStartTime();
}

void outputDebugTrackMediaName(const QTrackItemChunk *track)
{
    qDebug() << "TrackMediaName" << nameOfFirstBlock(*track);
}

void outputDebugId(const std::vector<IBaseChunk *> &tracks)
{
    qDebug() << "----------outputDebugId--------------";
    for (const IBaseChunk *record : tracks) {
        const auto *track = static_cast<const QTrackItemChunk *>(record);
        qDebug() << static_cast<const void *>(track) << track->GetID() << nameOfFirstBlock(*track);
    }
}
