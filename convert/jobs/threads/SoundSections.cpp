#include "SoundSections.h"

SoundSections::SoundSections(qint64 silenceLength, qint64 validLength)
    : m_silenceLength(silenceLength)
    , m_validLength(validLength)
{
}

void SoundSections::addFrame(qint64 time, bool isSilent)
{
    if (!isSilent && !m_soundSince) {
        m_soundSince = time;
    } else if (isSilent && m_soundSince) {
        if (time - *m_soundSince >= m_validLength)
            m_runs.push_back({*m_soundSince, time});
        m_soundSince.reset();
    }
}

QList<qint64> SoundSections::finish(qint64 end)
{
    addFrame(end, true);
    if (m_runs.empty())
        return {};
    if (m_runs.front().start < m_silenceLength)
        m_runs.front().start = 0;
    if (end - m_runs.back().end < m_silenceLength)
        m_runs.back().end = end;

    QList<qint64> sections;
    const auto add = [&sections](const Run &section) {
        if (section.start < section.end)
            sections << section.start << section.end;
    };
    Run current = {m_runs.front().start, m_runs.front().start};
    for (const Run &run : m_runs) {
        if (run.start - current.end >= m_silenceLength) {
            add(current);
            current.start = run.start;
        }
        current.end = run.end;
    }
    add(current);
    return sections;
}
