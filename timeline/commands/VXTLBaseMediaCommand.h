#pragma once

#include "VXTLBaseUndoCommand.h"

#include <QPointer>

class QMediaBlockChunk;
class QTrackItemChunk;
class QVXTimeLineWgt;

/// Base of the commands for the effects on a block, which they find again by its start.
class VXTLBaseMediaCommand : public VXTLBaseUndoCommand
{
public:
    explicit VXTLBaseMediaCommand(QVXTimeLineWgt *timeline, QUndoCommand *parent = nullptr);
    ~VXTLBaseMediaCommand() override;

    QVXTimeLineWgt *timeline() const;
    /// The first block that starts at `time`, but rather the one with `identity`.
    static QMediaBlockChunk *findMedia(const QTrackItemChunk *track, qint64 time,
                                       quint64 identity = 0);

private:
    QPointer<QVXTimeLineWgt> m_timeline;
};
