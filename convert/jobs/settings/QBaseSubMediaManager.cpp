#include "QBaseSubMediaManager.h"

using namespace VX_MEDIA_COM;

QSubMediaSetting *QBaseSubMediaManager::findMedia(int index)
{
    return index >= 0 && size_t(index) < m_records.size() ? m_records[size_t(index)].get()
                                                          : nullptr;
}

void QBaseSubMediaManager::addSubMedia(QSubMediaSetting *record)
{
    if (record)
        m_records.emplace_back(record);
}
