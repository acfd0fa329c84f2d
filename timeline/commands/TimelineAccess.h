#pragma once

#include <QtGlobal>

class QMediaBlockChunk;
class QTLTransitionEventFilter;
class QTrackItemChunk;
class QTreeNode;
class QVXTimeLineWgt;
struct VXTLMediaChunkInfo;

/// What the commands of tracks and blocks do alike. They find tracks by their source row, as others
/// delete and make them again. All answers are null or -1 without a timeline or such a track.
namespace TimelineAccess {

int rowOf(const QVXTimeLineWgt *timeline, const QTreeNode *track);
/// The row of the track that `block` lies on.
int rowOfBlock(const QVXTimeLineWgt *timeline, const QMediaBlockChunk *block);
QTrackItemChunk *trackAt(const QVXTimeLineWgt *timeline, int row);
/// The block of which `QBaseUndoCommands::mediaInfo` took `info`, whatever its times are now: it is
/// looked for on the noted row, then on the others. When it is gone, the one that starts at the
/// noted time on that row.
QMediaBlockChunk *blockOf(const QVXTimeLineWgt *timeline, const VXTLMediaChunkInfo &info);
/// The same, but another one only stands in if it also has this duration.
QMediaBlockChunk *blockOf(const QVXTimeLineWgt *timeline, const VXTLMediaChunkInfo &info,
                          qint64 duration);

QTLTransitionEventFilter &transitionFilter(const QVXTimeLineWgt &timeline);
/// Deselects all blocks and transitions.
void deselectAll(const QVXTimeLineWgt &timeline);

}  // namespace TimelineAccess
