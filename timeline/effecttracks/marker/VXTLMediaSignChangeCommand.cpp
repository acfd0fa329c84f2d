#include "VXTLMediaSignChangeCommand.h"

#include "QTLMediaSignEventFilter.h"
#include "QTrackView.h"

VXTLMediaSignChangeCommand::VXTLMediaSignChangeCommand(QVXTimeLineWgt *timeline,
                                                       const QMediaBlockChunk *block,
                                                       const QTimeSignInfo &oldInfo,
                                                       const QTimeSignInfo &newInfo,
                                                       QUndoCommand *parent)
    : VXTLBaseMediaSignCommand(timeline, block, parent)
    , m_old(oldInfo.unselected())
    , m_new(newInfo.unselected())
{
}

void VXTLMediaSignChangeCommand::undo()
{
    change(m_new, m_old);
}

void VXTLMediaSignChangeCommand::redo()
{
    if (canRedo())
        change(m_old, m_new);
}

void VXTLMediaSignChangeCommand::change(const QTimeSignInfo &from, const QTimeSignInfo &to) const
{
    replay([&](QTrackView &view, QMediaBlockChunk *block) {
        QTLMediaSignEventFilter *markers = view.mediaSignFilter();
        markers->changeMediaSignInfo(block, markers->findSign(block, from), to);
    });
}
