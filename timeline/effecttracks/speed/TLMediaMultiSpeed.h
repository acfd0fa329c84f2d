#pragma once

#include "QTLSpeedRateInfo.h"
#include "VXTLMediaTimeInfo.h"

#include <QList>

class QMediaBlockChunk;

/// A block's times and all its speed sections, for undo.
struct TLMediaMultiSpeed
{
    /// As they are now.
    static TLMediaMultiSpeed of(QMediaBlockChunk &block);

    /// Of all sections together.
    qint64 playLength() const;

    QList<QTLSpeedRateInfo> sections;
    VXTLMediaTimeInfo timeInfo;
};
