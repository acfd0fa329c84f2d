#pragma once

#include "IByteStream.h"

#include <limits>

#include <ogg/ogg.h>

/// Finds the pages with a right checksum from an offset on, and knows where each lies. The stream
/// may be used by others between the calls.
///
/// What begins like a page and is none costs a checksum of 64 KB, so a thousand of them are too
/// many: the search fails.
class OggPageScanner
{
public:
    /// Gives up after `mostSkipped` bytes that are no page.
    OggPageScanner(IByteStream &stream, int64_t offset,
                   int64_t mostSkipped = std::numeric_limits<int64_t>::max());
    ~OggPageScanner();
    OggPageScanner(const OggPageScanner &) = delete;
    OggPageScanner &operator=(const OggPageScanner &) = delete;

    /// False at the end. The bytes of the page last until the next call.
    bool next(ogg_page &page);

    int64_t pageOffset() const { return m_pageOffset; }
    bool hasSkipped() const { return m_skipped > 0; }
    /// The stream could not be read, or has too many false pages.
    bool hasFailed() const { return m_hasFailed; }

private:
    bool feed();
    bool isAtPageStart() const;
    void skip(int64_t count);

    IByteStream &m_stream;
    ogg_sync_state m_sync;
    const int64_t m_size;
    const int64_t m_mostSkipped;
    int64_t m_fedUpTo;
    int64_t m_position;  // of the first byte that libogg has not given back or passed over
    int64_t m_pageOffset = 0;
    int64_t m_skipped = 0;
    int m_falsePages = 0;
    bool m_hasFailed = false;
};
