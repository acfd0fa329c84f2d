#pragma once

class QBaseMediaDataController;
class QTLMediaChunk;

/// Gives `target` a clone of the media data that `source` shows; nothing when it shows none.
void cloneMediaData(QTLMediaChunk &target, const QTLMediaChunk &source);
/// The same for data by itself, which may be null.
void cloneMediaData(QTLMediaChunk &target, QBaseMediaDataController *data);
