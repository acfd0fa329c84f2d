#include "VXTLMediaSpeedCommands.h"

#include "QMediaBlockChunk.h"
#include "QTLSpeedRateController.h"
#include "QTLSpeedRateEventFilter.h"

VXTLMediaSpeedCommands::VXTLMediaSpeedCommands(QVXTimeLineWgt *timeline, QMediaBlockChunk *block,
                                               const TLMediaTimeSpeed &after, QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_block(timeline, block)
    , m_after(after)
{
    if (!m_block.isValid())
        return;
    QTLSpeedRateController *speed = block->getSpeedRateController();
    m_before = {speed ? speed->getSpeedRateTime() : 0, block->getCurrtTimeInfo()};
    setText(QObject::tr("media speed change"));
}

void VXTLMediaSpeedCommands::undo()
{
    if (!change(false))
        qDebug("------VXTLMediaSpeedCommands::undo--no----");
}

void VXTLMediaSpeedCommands::redo()
{
    if (canRedo() && !change(true))
        qDebug("------VXTLMediaSpeedCommands::redo--no----");
}

bool VXTLMediaSpeedCommands::change(bool forward) const
{
    return m_block.change((forward ? m_before : m_after).timeInfo, !forward,
                          [&](auto &filter, QMediaBlockChunk *block) {
                              filter.refreshMediaSpeedTimeInfo(block,
                                                               forward ? &m_after : &m_before);
                          });
}
