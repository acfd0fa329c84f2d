#pragma once

#include <QList>

#include <optional>
#include <vector>

/// Finds the stretches that hold sound in a series of frames. Times are in microseconds.
class SoundSections
{
public:
    /// Sound that is shorter than `validLength` does not count, nor does a silence that is shorter
    /// than `silenceLength`, be it at the start or the end.
    SoundSections(qint64 silenceLength, qint64 validLength);

    void addFrame(qint64 time, bool isSilent);

    /// Ends the series at this time. Start and end of each section, one after the other.
    QList<qint64> finish(qint64 end);

private:
    struct Run
    {
        qint64 start;
        qint64 end;
    };

    const qint64 m_silenceLength;
    const qint64 m_validLength;
    std::optional<qint64> m_soundSince;
    std::vector<Run> m_runs;  // long enough to count
};
