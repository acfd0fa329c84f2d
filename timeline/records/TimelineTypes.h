#pragma once

/// What a block of the timeline shows. The numbers are flags: they are stored, and tested in sets.
enum blockMediaType : int {
    MediaVideo = 1,
    MediaAudio = 2,
    MediaText = 4,  // a subtitle line
    MediaPhoto = 8,
    MediaTemplate = 16,
    MediaHeadTail = 32,    // head or tail effect of a block
    MediaTransition = 64,  // joins two blocks
    MediaPlain = 128,      // takes no transitions or motions
    MediaCombined = 256,   // holds tracks of its own
};

/// What was done to a block, as `QTrackManager::emitBlockOperatedChange` tells it. Gestures send
/// their zone, so every other number means "moved", too.
enum BlockOperate : int {
    BlockMoved = 0,
    BlockLeftChanged = 1,   // start and left trim
    BlockRightChanged = 2,  // duration or right trim
};

namespace TL {

/// Number of an attribute bit of a block, 0 to 159. The program itself defines none.
enum BlockMediaAttribute : int {};

}  // namespace TL
