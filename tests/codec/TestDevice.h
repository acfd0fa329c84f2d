#pragma once

#include <QVector>

#include <atomic>
#include <mutex>

/// The sound device of this program's players, in place of the system's: it takes their sound at
/// the pace of a real one, keeps it, and behaves as badly as some do. Any thread.
class TestDevice
{
public:
    static TestDevice &instance();

    /// From now on the program plays on the system's devices; each class has its own process.
    static void useTheSystems();

    std::atomic<bool> present{true};  // when it is opened next
    std::atomic<bool> answers{true};  // when it is opened; false: never
    std::atomic<bool> asks{true};     // for sound; false: it hangs
    std::atomic<bool> pulledOut{false};
    std::atomic<int> held{0};  // frames handed over but not heard yet
    std::atomic<int> openings{0};

    /// All samples since the last `clear`.
    QVector<float> played() const;
    void clear();

    /// The sample that is heard now; 0 before the first.
    float heard() const;

    void take(const QVector<float> &samples);

private:
    mutable std::mutex m_mutex;
    QVector<float> m_played;
};
