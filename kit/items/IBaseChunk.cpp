#include "IBaseChunk.h"

#include "QChunkControl.h"

namespace {

constexpr char kCheckKey[] = "Item_check_key";
constexpr char kDateKey[] = "CHUNK_DATE_KEY";
constexpr int kColumnBits = 32;

}  // namespace

IBaseChunk::IBaseChunk(bool withMutex)
{
    if (withMutex)
        m_mutex = std::make_unique<std::mutex>();
    IBaseChunk::SetCheck(0);
}

IBaseChunk::~IBaseChunk() = default;

void IBaseChunk::SetCheck(int state)
{
    setIntValue(kCheckKey, state);
}

void IBaseChunk::valueStored(const std::string &key)
{
    if (key == kCheckKey)
        m_checkState = getIntValue(key);
}

void IBaseChunk::setDate(std::string date)
{
    setStringValue(kDateKey, date);
}

std::string IBaseChunk::getDate() const
{
    return getStringValue(kDateKey);
}

void IBaseChunk::Reset()
{
    m_id = 0;
    m_owner = nullptr;
    m_title.clear();
}

void IBaseChunk::Lock()
{
    if (m_mutex)
        m_mutex->lock();
}

void IBaseChunk::UnLock()
{
    if (m_mutex)
        m_mutex->unlock();
}

void IBaseChunk::setColumnEnable(int column, bool enable)
{
    if (column < 0 || column >= kColumnBits)
        return;
    const quint32 bit = 1u << column;
    m_columnEnable = enable ? m_columnEnable | bit : m_columnEnable & ~bit;
}

bool IBaseChunk::getColumnEnable(int column) const
{
    return column < 0 || column >= kColumnBits || (m_columnEnable >> column & 1u) != 0;
}

QChunkControl *IBaseChunk::getChunkControl()
{
    if (!m_chunkControl)
        m_chunkControl = std::make_unique<QChunkControl>();
    return m_chunkControl.get();
}
