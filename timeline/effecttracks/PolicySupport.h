#pragma once

class QMediaBlockChunk;
class QTLMediaChunk;

namespace TL {

/// Whether a block takes effects of one kind. Any other number means never.
enum PolicySupport {
    SupportNever = 0,
    SupportByMediaType = 1,
    SupportAlways = 2,
};

/// By media type only blocks with a picture take transitions, motions and key frames; those of pure
/// audio or text do not, and without a block nothing does.
bool isEffectSupported(PolicySupport policy, const QTLMediaChunk *block);

// What the block's controller answers or, without one, what a new one would. None is made, so hit
// tests and painters may ask. False for null.
bool takesTransitions(const QMediaBlockChunk *block);
bool takesMotions(const QMediaBlockChunk *block);
/// It also accepts dragged motions of this effect media type.
bool takesMotion(const QMediaBlockChunk *block, int effectType);
bool takesKeyframes(const QMediaBlockChunk *block);
bool takesHeadTail(const QMediaBlockChunk *block);
/// It also is of one of the media types that a dragged effect is for.
bool takesHeadTail(const QMediaBlockChunk *block, int mediaTypes);

}  // namespace TL
