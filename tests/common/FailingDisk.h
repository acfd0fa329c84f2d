#pragma once

#include <QString>

#include <atomic>
#include <climits>

/// While it lives, a file cannot be read: so many times, and only in this part of its bytes. One at
/// a time.
class FailingDisk
{
public:
    explicit FailingDisk(const QString &file, int failures = INT_MAX, double from = 0,
                         double to = 1);
    ~FailingDisk();
    FailingDisk(const FailingDisk &) = delete;
    FailingDisk &operator=(const FailingDisk &) = delete;

    /// Someone has tried as often as that.
    bool isOver() const { return s_left <= 0; }

    // For the function that takes the place of the system's.
    static bool fails(int file);

private:
    static std::atomic<int> s_left;  // failures
    static std::atomic<quint64> s_file;
    static std::atomic<qint64> s_from;
    static std::atomic<qint64> s_to;
};
