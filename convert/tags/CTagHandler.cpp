#include "CTagHandler.h"

#include "CBufferedStream.h"
#include "StreamEditing.h"

#include <new>

int CTagHandler::Reload()
{
    m_fields.Clear();
    if (!m_stream)
        return kFailed;
    try {
        CBufferedStream buffered(m_stream);
        return readTag(buffered, m_fields) ? kDone : kFailed;
    } catch (const std::bad_alloc &) {
        return kFailed;
    }
}

int CTagHandler::Write()
{
    try {
        return m_stream ? writeTag(*m_stream, m_fields) : kFailed;
    } catch (const std::bad_alloc &) {
        return kFailed;
    }
}

void CTagHandler::Reset()
{
    m_fields.Clear();
    m_stream = nullptr;
}

CTagHandler::Result CTagHandler::replaceTag(IByteStream &stream, int64_t offset, int64_t oldLength,
                                            ByteView tag)
{
    if (oldLength == 0 && tag.empty())
        return kNothingToWrite;
    const bool isWritten = ResizeStreamRange(&stream, offset, oldLength, sizeOf(tag)) == 0 &&
                           writeAt(stream, offset, tag);
    return isWritten ? kDone : kFailed;
}
