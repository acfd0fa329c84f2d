#pragma once

class QTLMediaChunk;

/// Gives `target` a clone of the media data that `source` shows; nothing when it shows none.
void cloneMediaData(QTLMediaChunk &target, const QTLMediaChunk &source);
