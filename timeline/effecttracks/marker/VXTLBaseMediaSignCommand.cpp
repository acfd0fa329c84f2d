#include "VXTLBaseMediaSignCommand.h"

#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"
#include "UndoPause.h"

VXTLBaseMediaSignCommand::VXTLBaseMediaSignCommand(QVXTimeLineWgt *timeline,
                                                   const QMediaBlockChunk *block,
                                                   QUndoCommand *parent)
    : VXTLBaseMediaCommand(timeline, parent)
    , m_block(QBaseUndoCommands::mediaInfo(timeline, block))
{
}

void VXTLBaseMediaSignCommand::replay(
    const std::function<void(QTrackView &, QMediaBlockChunk *)> &edit) const
{
    QMediaBlockChunk *block = TimelineAccess::blockOf(timeline(), m_block);
    if (!block)
        return;
    const UndoPause pause(timeline()->undoManager());
    edit(*timeline()->trackViewView(), block);
}
