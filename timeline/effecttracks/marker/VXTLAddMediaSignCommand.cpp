#include "VXTLAddMediaSignCommand.h"

#include "QTLMediaSignEventFilter.h"
#include "QTrackView.h"

VXTLAddMediaSignCommand::VXTLAddMediaSignCommand(QVXTimeLineWgt *timeline,
                                                 const QMediaBlockChunk *block,
                                                 const QTimeSignInfo *sign, QUndoCommand *parent)
    : VXTLBaseMediaSignCommand(timeline, block, parent)
    , m_sign(sign ? sign->unselected() : QTimeSignInfo())
{
}

void VXTLAddMediaSignCommand::undo()
{
    takeAway();
}

void VXTLAddMediaSignCommand::redo()
{
    if (canRedo())
        putBack();
}

void VXTLAddMediaSignCommand::putBack() const
{
    replay([this](QTrackView &view, QMediaBlockChunk *block) {
        view.mediaSignFilter()->addMediaSign(block, m_sign);
    });
}

void VXTLAddMediaSignCommand::takeAway() const
{
    replay([this](QTrackView &view, QMediaBlockChunk *block) {
        QTLMediaSignEventFilter *markers = view.mediaSignFilter();
        markers->removeMediaSign(block, markers->findSign(block, m_sign));
    });
}
