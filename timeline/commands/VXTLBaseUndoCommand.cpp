#include "VXTLBaseUndoCommand.h"

namespace {

bool s_logcatEnabled = false;

}  // namespace

VXTLBaseUndoCommand::VXTLBaseUndoCommand(QUndoCommand *parent)
    : QUndoCommand(parent)
    , m_life(std::make_shared<char>())
{
}

VXTLBaseUndoCommand::~VXTLBaseUndoCommand() = default;

void VXTLBaseUndoCommand::commandsLogcatEnable(bool on)
{
    s_logcatEnabled = on;
}

bool VXTLBaseUndoCommand::isLogcatEnabled()
{
    return s_logcatEnabled;
}

bool VXTLBaseUndoCommand::canRedo()
{
    if (m_firstRedoDone)
        return true;
    m_firstRedoDone = true;
    return false;
}

void VXTLBaseUndoCommand::setFirstHaveRedo()
{
    m_firstRedoDone = true;
}

void VXTLBaseUndoCommand::setTimeMsecId(qint64 time)
{
    m_timeId = time;
}

qint64 VXTLBaseUndoCommand::getTimeMsecId() const
{
    return m_timeId;
}

void VXTLBaseUndoCommand::setMergeWithType(const QString &type)
{
    m_mergeType = type;
}

QString VXTLBaseUndoCommand::mergeWithType() const
{
    return m_mergeType;
}

std::weak_ptr<const void> VXTLBaseUndoCommand::life() const
{
    return m_life;
}
