#pragma once

#include "EffectTimeline.h"

#include <random>

class QEffectHeadTailChunk;
class QMotionBlockChunk;

/// Makes and describes motions, head and tail effects and combined blocks, and edits them at
/// random. Times in seconds.
namespace BlockEffects {

/// One step. Null when the block refuses.
QMotionBlockChunk *addMotion(EffectTimeline &host, QMediaBlockChunk *block, const QString &name,
                             int index = -1);
/// Their names in order, as "a b c".
QString motionsOf(const QMediaBlockChunk *block);
/// The middle of the block's motion button.
QPoint buttonOf(const EffectTimeline &host, const QMediaBlockChunk *block);

/// One step. Null when the block refuses.
QEffectHeadTailChunk *addHeadTail(EffectTimeline &host, QMediaBlockChunk *block, bool head,
                                  double duration, const QString &name);
QEffectHeadTailChunk *headTailOf(const QMediaBlockChunk *block, bool head);
/// Where the effect is resized.
QPoint gripOf(const EffectTimeline &host, const QEffectHeadTailChunk *effect);

/// Not in a bracket of its own. Inside it, each on a track: "title" from 0 to 50 %, "clip" from 20
/// to 100 % and "sound" from 60 to 90 %.
QMediaBlockChunk *addCombined(EffectTimeline &host, int row, double start, double duration,
                              const QString &name);

// One edit by mouse, drop, key or call. It is one step, or changes nothing.
void editMotions(EffectTimeline &host, std::mt19937 &random);
void editHeadTails(EffectTimeline &host, std::mt19937 &random);
/// Inserts a combined block or, while one is open, puts media into it or takes some out.
void editCombined(EffectTimeline &host, std::mt19937 &random);

}  // namespace BlockEffects
