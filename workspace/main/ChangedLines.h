#pragma once

#include <QObject>

#include <optional>
#include <unordered_set>
#include <vector>

class QMediaBlockChunk;
class QVXTimeLineWgt;

/// Notes which lines on a timeline are added, changed or deleted during its lifetime.
class ChangedLines
{
public:
    struct Line
    {
        QMediaBlockChunk *block;  // null: deleted
        int row;                  // sorted
        qint64 start;             // microseconds
        qint64 end;
    };

    explicit ChangedLines(const QVXTimeLineWgt &timeline);

    /// The one to be shown to a user who looks at `time`: the nearest. One that is selected comes
    /// before the others, and a deleted one last.
    std::optional<Line> nearestTo(qint64 time) const;

    /// The line is still there, and was added or changed.
    bool contains(QMediaBlockChunk *block) const { return m_blocks.count(block) > 0; }
    /// The line was there from the beginning, and selected.
    bool wasSelected(QMediaBlockChunk *block) const { return m_selected.count(block) > 0; }

private:
    Q_DISABLE_COPY(ChangedLines)

    Line describe(QMediaBlockChunk *block) const;

    const QVXTimeLineWgt &m_timeline;
    QObject m_receiver;
    std::unordered_set<QMediaBlockChunk *> m_blocks;    // those that are still there
    std::unordered_set<QMediaBlockChunk *> m_selected;  // at first, likewise
    std::vector<Line> m_deleted;
};
