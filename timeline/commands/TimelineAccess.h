#pragma once

#include <QtGlobal>

class QMediaBlockChunk;
class QTrackItemChunk;
class QTreeNode;
class QVXTimeLineWgt;

/// What the commands of tracks and blocks do alike. They find tracks by their source row, as others
/// delete and make them again. All answers are null or -1 without a timeline or such a track.
namespace TimelineAccess {

int rowOf(const QVXTimeLineWgt *timeline, const QTreeNode *track);
/// The row of the track that `block` lies on.
int rowOfBlock(const QVXTimeLineWgt *timeline, const QMediaBlockChunk *block);
QTrackItemChunk *trackAt(const QVXTimeLineWgt *timeline, int row);

/// Deselects all blocks and transitions.
void deselectAll(const QVXTimeLineWgt &timeline);

}  // namespace TimelineAccess
