#include "VXTLKeyframeTimeChangeCommand.h"

#include "QTLKeyframeEventFilter.h"
#include "QTrackView.h"

VXTLKeyframeTimeChangeCommand::VXTLKeyframeTimeChangeCommand(QVXTimeLineWgt *timeline,
                                                             const QMediaBlockChunk *block,
                                                             qint64 from, qint64 to,
                                                             QUndoCommand *parent)
    : VXTLBaseMediaSignCommand(timeline, block, parent)
    , m_from(from)
    , m_to(to)
{
}

void VXTLKeyframeTimeChangeCommand::undo()
{
    move(m_to, m_from);
}

void VXTLKeyframeTimeChangeCommand::redo()
{
    if (canRedo())
        move(m_from, m_to);
}

void VXTLKeyframeTimeChangeCommand::move(qint64 from, qint64 to) const
{
    replay([=](QTrackView &view, QMediaBlockChunk *block) {
        view.keyframeFilter()->changeKeyframeTime(block, from, to);
    });
}
