#include "VXTLMediaChangeMultiSpeedCommands.h"

VXTLMediaChangeMultiSpeedCommands::VXTLMediaChangeMultiSpeedCommands(
    QVXTimeLineWgt *timeline, QMediaBlockChunk *block, const TLMediaMultiSpeed &before,
    const TLMediaMultiSpeed &after, QUndoCommand *parent)
    : VXTLMediaAddMultiSpeedCommands(timeline, block, after, parent)
{
    setBefore(before);
    if (!text().isEmpty())  // the base has found the block on a track
        setText(QObject::tr("VXTLMedia change --->MultiSpeed Commands"));
}
