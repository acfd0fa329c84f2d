#include "VXTLBaseMediaCommand.h"

#include "QTrackItemChunk.h"
#include "QVXTimeLineWgt.h"

VXTLBaseMediaCommand::VXTLBaseMediaCommand(QVXTimeLineWgt *timeline, QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_timeline(timeline)
{
}

VXTLBaseMediaCommand::~VXTLBaseMediaCommand() = default;

QVXTimeLineWgt *VXTLBaseMediaCommand::timeline() const
{
    return m_timeline;
}

QMediaBlockChunk *VXTLBaseMediaCommand::findMedia(const QTrackItemChunk *track, qint64 time,
                                                  quint64 identity)
{
    return track ? track->timeIndex().findBlockAt(time, identity) : nullptr;
}
