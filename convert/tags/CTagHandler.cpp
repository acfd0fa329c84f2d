#include "CTagHandler.h"

#include "CBufferedStream.h"
#include "StreamEditing.h"

#include <new>

namespace {

/// Reads another stream, and stands in for it where a writer is tried.
class TrialStream final : public IByteStream
{
public:
    explicit TrialStream(IByteStream *stream)
        : m_stream(stream)
    {
    }

    int32_t Read(void *buffer, int32_t count) override { return m_stream->Read(buffer, count); }
    int32_t Write(const void *, int32_t) override { return refuseChange(); }
    int64_t GetSize() override { return m_stream->GetSize(); }
    int64_t SetSize(int64_t) override { return refuseChange(); }
    int64_t Tell() override { return m_stream->Tell(); }
    int64_t Seek(int64_t position) override { return m_stream->Seek(position); }

    /// Somebody has tried to change it.
    bool wasToChange() const { return m_wasToChange; }

private:
    int refuseChange()
    {
        m_wasToChange = true;
        return -1;
    }

    IByteStream *m_stream;
    bool m_wasToChange = false;
};

}  // namespace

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

bool CTagHandler::canWrite()
{
    if (!m_stream)
        return false;
    try {
        // A writer makes all its checks before the first change.
        TrialStream trial(m_stream);
        return writeTag(trial, m_fields) != kFailed || trial.wasToChange();
    } catch (const std::bad_alloc &) {
        return false;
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
