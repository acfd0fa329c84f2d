#include "VXTLMediaAddMultiSpeedCommands.h"

#include "QTLSpeedRateEventFilter.h"

VXTLMediaAddMultiSpeedCommands::VXTLMediaAddMultiSpeedCommands(QVXTimeLineWgt *timeline,
                                                               QMediaBlockChunk *block,
                                                               const TLMediaMultiSpeed &after,
                                                               QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_block(timeline, block)
    , m_after(after)
{
    if (!m_block.isValid())
        return;
    m_before = TLMediaMultiSpeed::of(*block);
    setText(QObject::tr("VXTLMedia AddMultiSpeed Commands"));
}

void VXTLMediaAddMultiSpeedCommands::undo()
{
    m_block.change(m_after.timeInfo, true, [this](auto &filter, QMediaBlockChunk *block) {
        filter.refreshMediaMultiSpeedInfo(block, &m_before);
    });
}

void VXTLMediaAddMultiSpeedCommands::redo()
{
    const auto apply = [this](auto &filter, QMediaBlockChunk *block) {
        filter.refreshMediaMultiSpeedInfo(block, &m_after);
    };
    if (canRedo() && !m_block.change(m_before.timeInfo, false, apply))
        qDebug("------VXTLMediaAddMultiSpeedCommands::redo--no----");
}
