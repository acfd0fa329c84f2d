#pragma once

#include <random>

class EffectTimeline;

/// Random edits for `MediaWalk::run`, by call, mouse, key and drop. Each is one step or changes
/// nothing.
namespace MarkerEdits {

void editMarkers(EffectTimeline &host, std::mt19937 &random);
void editKeyframes(EffectTimeline &host, std::mt19937 &random);

}  // namespace MarkerEdits
