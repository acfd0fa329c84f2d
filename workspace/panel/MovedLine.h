#pragma once

#include "VXTLMediaTimeInfo.h"

class QMediaBlockChunk;

/// The times of a line that goes as a whole to where it begins (`isStart`) or ends at `time`, in
/// microseconds. It stays on its track, and that time holds if it is free there: other lines and
/// the fixed length of the timeline, 0 for none, then cut the far end.
VXTLMediaTimeInfo movedLine(const QMediaBlockChunk &line, qint64 time, bool isStart,
                            qint64 fixedLength);
