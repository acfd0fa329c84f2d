#pragma once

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

}  // namespace TL
