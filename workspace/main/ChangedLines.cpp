#include "ChangedLines.h"

#include "BlockTimes.h"
#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QVXTimeLineWgt.h"

#include <algorithm>
#include <tuple>

ChangedLines::ChangedLines(const QVXTimeLineWgt &timeline)
    : m_timeline(timeline)
{
    const QTrackManager *tracks = timeline.trackManager(false);
    QList<QMediaBlockChunk *> selected;
    tracks->getBlockChunkSelectList(selected, false);
    m_selected.insert(selected.begin(), selected.end());
    const auto note = [this](QMediaBlockChunk *block) {
        m_blocks.insert(block);
    };
    QObject::connect(tracks, &QTrackManager::emitAddedBlock, &m_receiver, note);
    QObject::connect(tracks, &QTrackManager::emitRefreshBlock, &m_receiver, note);
    QObject::connect(tracks, &QTrackManager::emitBlockOperatedChange, &m_receiver, note);
    QObject::connect(tracks, &QTrackManager::emitDeletedBlock, &m_receiver,
                     [this](QMediaBlockChunk *block, bool forGood) {
                         if (!forGood)
                             return;
                         m_deleted.push_back(describe(block));
                         m_deleted.back().block = nullptr;
                         m_blocks.erase(block);
                         m_selected.erase(block);
                     });
}

ChangedLines::Line ChangedLines::describe(QMediaBlockChunk *block) const
{
    const auto *track = static_cast<const QTrackItemChunk *>(block->getParent());
    return {block, m_timeline.indexOf(track), block->getBlockStartTime(), endOf(*block)};
}

std::optional<ChangedLines::Line> ChangedLines::nearestTo(qint64 time) const
{
    std::vector<Line> lines = m_deleted;
    for (QMediaBlockChunk *block : m_blocks)
        lines.push_back(describe(block));
    const auto order = [time](const Line &line) {
        const int kind = !line.block ? 2 : isSelected(*line.block) ? 0 : 1;
        const qint64 distance = std::max({line.start - time, time - line.end + 1, qint64(0)});
        return std::tuple(kind, distance, line.start, line.row);
    };
    const auto nearest =
        std::min_element(lines.begin(), lines.end(),
                         [&](const Line &a, const Line &b) { return order(a) < order(b); });
    return nearest == lines.end() ? std::nullopt : std::optional(*nearest);
}
