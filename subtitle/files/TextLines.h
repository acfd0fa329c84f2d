#pragma once

#include <QStringView>

#include <functional>

/// Hands out the lines of a text one after the other, without copying them, and asks now and then
/// whether the reader is to stop. The text outlives it.
class TextLines
{
public:
    TextLines(QStringView text, const std::function<bool()> &stopped)
        : m_at(text.begin())
        , m_end(text.end())
        , m_stopped(stopped)
    {
    }

    /// False after the last line and when stopped.
    bool next(QStringView &line)
    {
        if (m_at == m_end || m_isStopped)
            return false;
        if (++m_count % 1000 == 0 && m_stopped && m_stopped()) {
            m_isStopped = true;
            return false;
        }
        const auto rest = QStringView(m_at, m_end);
        const auto length = rest.indexOf(QLatin1Char('\n'));
        line = length < 0 ? rest : rest.left(length);
        m_at = length < 0 ? m_end : m_at + length + 1;
        return true;
    }

    bool isStopped() const { return m_isStopped; }

private:
    const QChar *m_at;
    const QChar *m_end;
    const std::function<bool()> &m_stopped;
    int m_count = 0;
    bool m_isStopped = false;
};
