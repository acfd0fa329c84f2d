#include "OggPageScanner.h"

#include "StreamEditing.h"

namespace {

constexpr int64_t kFeedSize = 65536;
constexpr int64_t kSmallestPage = 27;
constexpr int kMostFalsePages = 1000;

}  // namespace

OggPageScanner::OggPageScanner(IByteStream &stream, int64_t offset, int64_t mostSkipped)
    : m_stream(stream)
    , m_size(stream.GetSize())
    , m_mostSkipped(mostSkipped)
    , m_fedUpTo(offset)
    , m_position(offset)
    , m_hasFailed(m_size < 0)
{
    ogg_sync_init(&m_sync);
}

OggPageScanner::~OggPageScanner()
{
    ogg_sync_clear(&m_sync);
}

bool OggPageScanner::next(ogg_page &page)
{
    while (!m_hasFailed && m_position < m_size && m_skipped <= m_mostSkipped) {
        const bool seemsPage = isAtPageStart();
        const long length = ogg_sync_pageseek(&m_sync, &page);
        if (length > 0) {
            m_pageOffset = m_position;
            m_position += length;
            return true;
        }
        if (length == 0 && m_fedUpTo < m_size) {
            m_hasFailed = !feed();
            continue;
        }
        m_falsePages += seemsPage ? 1 : 0;
        m_hasFailed = m_falsePages > kMostFalsePages;
        if (length < 0) {
            skip(-length);
        } else {
            // What claims more bytes than the file has left may hide real pages.
            const int64_t left = m_size - m_position;
            skip(left < kSmallestPage ? left : 1);
            ogg_sync_reset(&m_sync);
            m_fedUpTo = m_position;
        }
    }
    return false;
}

bool OggPageScanner::isAtPageStart() const
{
    const ByteView bytes(reinterpret_cast<const char *>(m_sync.data) + m_sync.returned,
                         static_cast<size_t>(m_sync.fill - m_sync.returned));
    return hasPrefix(bytes, "OggS");
}

bool OggPageScanner::feed()
{
    const int64_t count = std::min(kFeedSize, m_size - m_fedUpTo);
    char *buffer = ogg_sync_buffer(&m_sync, count);
    if (!buffer || !readAt(m_stream, m_fedUpTo, buffer, count))
        return false;
    m_fedUpTo += count;
    return ogg_sync_wrote(&m_sync, count) == 0;
}

void OggPageScanner::skip(int64_t count)
{
    m_position += count;
    m_skipped += count;
}
