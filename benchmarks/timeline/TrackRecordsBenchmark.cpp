#include "QTrackManager.h"
#include "TreeRange.h"

#include <QCoreApplication>
#include <QElapsedTimer>

#include <algorithm>
#include <cstdio>
#include <functional>

namespace {

constexpr qint64 kStep = 3000000;
constexpr qint64 kLength = 2500000;
constexpr int kRounds = 5;

/// A timeline with one track of subtitle lines.
class Timeline
{
public:
    explicit Timeline(int lines, bool atEnd = false)
        : m_track(m_manager.creatTrackItem())
    {
        m_manager.insertTrack(m_track, 0);
        for (int i = 0; i < lines; ++i)
            m_manager.creatAddBlockChunk(m_track, kLength, atEnd ? -1 : i * kStep, MediaText, 0, 0);
    }
    QTrackManager &manager() { return m_manager; }
    QTrackItemChunk &track() { return *m_track; }

private:
    QTrackManager m_manager;
    QTrackItemChunk *m_track;
};

/// The best of some rounds, in milliseconds. `prepare` is not measured.
double measure(const std::function<std::function<void()>()> &prepare)
{
    double best = 1e9;
    for (int round = 0; round < kRounds; ++round) {
        const std::function<void()> work = prepare();
        QElapsedTimer timer;
        timer.start();
        work();
        best = std::min(best, double(timer.nsecsElapsed()) / 1e6);
    }
    return best;
}

/// What a search over all blocks finds, to compare the index with.
const QMediaBlockChunk *searchNext(const QTrackItemChunk &track, const QMediaBlockChunk *from)
{
    const QMediaBlockChunk *found = nullptr;
    for (const QMediaBlockChunk *block : blocksOf(track)) {
        if (block->getBlockStartTime() > from->getBlockStartTime() &&
            (!found || block->getBlockStartTime() < found->getBlockStartTime()))
            found = block;
    }
    return found;
}

void report(int lines)
{
    std::printf("%d lines, milliseconds\n", lines);
    const auto print = [](const char *what, double time) {
        std::printf("  %-52s%9.2f\n", what, time);
    };

    print("add them", measure([&] {
              return [=] {
                  Timeline timeline(lines);
              };
          }));
    print("add each at the end of the track", measure([&] {
              return [=] {
                  Timeline timeline(lines, true);
              };
          }));

    Timeline timeline(lines);
    QTrackItemChunk &track = timeline.track();
    volatile quintptr sum = 0;  // keeps the compiler from dropping the queries
    print("next and previous of each", measure([&] {
              return [&] {
                  for (const QMediaBlockChunk *block : blocksOf(track))
                      sum = sum + quintptr(track.getNextLocationNode(block)) +
                            quintptr(track.getPreviousLocationNode(block));
              };
          }));
    print("  the same by searching all blocks", measure([&] {
              return [&] {
                  for (const QMediaBlockChunk *block : blocksOf(track))
                      sum = sum + 2 * quintptr(searchNext(track, block));
              };
          }));
    print("move each and ask for its neighbour", measure([&] {
              return [&] {
                  for (QMediaBlockChunk *block : blocksOf(track)) {
                      block->setBlockStartTime(block->getBlockStartTime() + 1);
                      sum = sum + quintptr(track.getNextLocationNode(block));
                  }
              };
          }));
    print("select all and none", measure([&] {
              return [&] {
                  track.setCheckAllItem(true);
                  track.setCheckAllItem(false);
              };
          }));

    const auto deletion = [lines](void (QTrackManager::*remove)(), int every) {
        return measure([=] {
            auto full = std::make_shared<Timeline>(lines);
            for (int i = 0; i < lines; i += every)
                full->track().getChildren(unsigned(i))->SetCheck(2);
            return [=] {
                (full->manager().*remove)();
            };
        });
    };
    print("delete all", deletion(&QTrackManager::deleteSelectBlockChunk, 1));
    print("delete each 20th and close the gaps",
          deletion(&QTrackManager::rippleDeleteSelectBlockChunk, 20));
}

}  // namespace

int main(int argc, char **argv)
{
    const QCoreApplication application(argc, argv);
    QTreeNode::useCorrectVersion(true);
    report(1500);
    report(10000);
    return 0;
}
