#include "TimelineBatch.h"

#include "QTrackManager.h"

TimelineBatch::TimelineBatch(QTrackManager *manager)
    : m_manager(manager)
{
    if (m_manager)
        m_manager->beginBatch();
}

TimelineBatch::~TimelineBatch()
{
    if (m_manager)
        m_manager->endBatch();
}
