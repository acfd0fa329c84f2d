#pragma once

#include <cstdint>
#include <string>

/// A file that is written under a temporary name in its folder and gets its own name when it is
/// complete. Until then an older file of that name stays as it is; without a commit nothing is
/// left.
class PendingFile
{
public:
    PendingFile() = default;
    ~PendingFile();
    PendingFile(const PendingFile &) = delete;
    PendingFile &operator=(const PendingFile &) = delete;

    /// False when something else than a regular file has the name, or it may not be written. A
    /// symbolic link stays one: the file that it names is replaced.
    [[nodiscard]] bool open(const std::string &path);

    [[nodiscard]] bool writeAt(int64_t offset, const uint8_t *bytes, int64_t length);
    [[nodiscard]] bool commit();

private:
    bool createTemporary();

    int m_folder = -1;  // kept open, since the path may be relative to a folder that changes
    int m_file = -1;
    std::string m_name;
    std::string m_temporaryName;  // empty: there is nothing to remove
};
