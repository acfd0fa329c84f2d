#pragma once

#include "IByteStream.h"

/// A file. `SetSize` reserves the space on the disk, or leaves the old size; when it succeeds the
/// position is at the new end.
class CFileStream final : public IByteStream
{
public:
    enum Mode : int32_t { kReadOnly = 0, kReadWrite = 1, kCreate = 2 };

    /// `error` is 0 when the file is open, else -1.
    CFileStream(const wchar_t *path, int32_t mode, int32_t &error);
    ~CFileStream() override;
    CFileStream(const CFileStream &) = delete;
    CFileStream &operator=(const CFileStream &) = delete;

    int32_t Read(void *buffer, int32_t count) override;
    int32_t Write(const void *buffer, int32_t count) override;
    int64_t GetSize() override;
    int64_t SetSize(int64_t size) override;
    int64_t Tell() override;
    int64_t Seek(int64_t position) override;

private:
    void readAheadBackwards(int32_t count);

    int m_descriptor = -1;
    int64_t m_position = 0;  // kept here, so that moving a block takes two system calls, not four
    int64_t m_lastReadAt = -1;
    int64_t m_announcedFrom = 0;  // the system has been asked to fetch the bytes from here on
};
