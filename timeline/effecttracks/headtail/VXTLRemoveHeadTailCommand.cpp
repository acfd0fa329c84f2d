#include "VXTLRemoveHeadTailCommand.h"

#include <QObject>

VXTLRemoveHeadTailCommand::VXTLRemoveHeadTailCommand(QVXTimeLineWgt *timeline,
                                                     QEffectHeadTailChunk *effect,
                                                     QUndoCommand *parent)
    : VXTLAddHeadTailCommand(timeline, effect, parent)
{
    setText(QObject::tr("remove HeadTail"));
}
