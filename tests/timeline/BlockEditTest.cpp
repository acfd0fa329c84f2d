#include "EffectTimeline.h"
#include "MediaWalk.h"
#include "QMediaBlockChunk.h"
#include "QTLAudioEventFilter.h"
#include "QTLPlayControl.h"
#include "QTLSpeedRateDelegate.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"
#include "RegisterTest.h"
#include "Seeds.h"
#include "UndoPause.h"

#include <QTest>

using Edit = std::function<void(EffectTimeline &)>;
Q_DECLARE_METATYPE(Edit)

namespace {

void keepPacked(QTrackItemChunk *track)
{
    track->setIsMainTrack(true);
    track->setMainTrackAttribute(2);
}

}  // namespace

/// The common end of edits by call.
class BlockEditTest : public QObject
{
    Q_OBJECT

private slots:
    void packedTrackHasNoGap_data();
    void packedTrackHasNoGap();
    void unrecordedSpeedMovesOthers();
    void speedOfAnInsertedBlock();
    void speedsBetweenSteps_data();
    void speedsBetweenSteps();
    void undoneDropLeavesTheRightLength();
    void packedWithoutWhatIsDraggedIn_data();
    void packedWithoutWhatIsDraggedIn();
    void soundStaysWithADraggedBlock();
    void copiesFromOutsideLeaveAgain();
};

void BlockEditTest::packedTrackHasNoGap_data()
{
    QTest::addColumn<Edit>("edit");
    QTest::addColumn<QString>("after");  // where "c" starts, in seconds
    const auto row = [](const char *name, const Edit &edit, const char *after) {
        QTest::newRow(name) << edit << QString(after);
    };
    row(
        "deletion", [](EffectTimeline &host) { host.deleteSelected(); }, "4");
    row(
        "trim to the play head",
        [](EffectTimeline &host) { host.view()->trimBlockChunkToPlayhead(true); }, "7");
    row(
        "trim of the start",
        [](EffectTimeline &host) {
            QCOMPARE(host.view()->trimBkChunk(host.line("b"), host.us(6), true), host.us(4));
        },
        "6");
    row(
        "trim of the end",
        [](EffectTimeline &host) {
            QCOMPARE(host.view()->trimBkChunk(host.line("b"), host.us(6), false), host.us(6));
        },
        "6");
    row(
        "speed",
        [](EffectTimeline &host) {
            double speed = 4;
            host.view()->speedRateFilter()->setMediaFileSpeedRate(host.line("b"), speed);
        },
        "6");
    row(
        "speed by dragging",
        [](EffectTimeline &host) {
            QMediaBlockChunk *block = host.line("b");
            const auto *painter = host.view()->speedRateFilter()->speedRateDelegate();
            const QPoint edge = painter->speedSectionRect(block, host.rectOf(block), 0).topRight();
            host.press(edge);
            host.move(edge - QPoint(host.kPixelsPerSecond, 0));
            host.hover(edge);  // the release was lost
        },
        "7");
    row(
        "paste behind the end",
        [](EffectTimeline &host) {
            host.timeline.playControl()->setCurrentTime(host.us(13), false);
            host.view()->copyBlockChunk();
            host.view()->pasteBlockChunk();
        },
        "8");
    row(
        "sound of the track below",
        [](EffectTimeline &host) {
            QVERIFY(host.view()->audioFilter()->detachVideoMediaAudio(host.line("below")));
        },
        "8");
}

void BlockEditTest::packedTrackHasNoGap()
{
    QFETCH(Edit, edit);
    QFETCH(QString, after);
    EffectTimeline host;
    keepPacked(host.track(2));
    host.addBlock(MediaVideo, 1, 14, 2, "below");
    host.addBlock(MediaVideo, 2, 0, 4, "a");
    QMediaBlockChunk *block = host.addBlock(MediaVideo, 2, 4, 8, "b");
    host.addBlock(MediaVideo, 2, 8, 4, "c");
    {
        const UndoPause pause(host.undo);
        double speed = 2;
        host.view()->speedRateFilter()->setMediaFileSpeedRate(block, speed);
    }
    host.timeline.playControl()->setCurrentTime(host.us(5), false);
    host.select({block});

    QCOMPARE(host.oneStep([&] { edit(host); }), QString());
    QCOMPARE(QString::number(double(host.line("c")->getBlockStartTime()) / host.kSecond), after);
    QCOMPARE(host.noStep([&] { host.view()->allMainTrackSort(); }), QString());
}

/// Earlier steps must still find the blocks that move up.
void BlockEditTest::unrecordedSpeedMovesOthers()
{
    EffectTimeline host;
    keepPacked(host.track(1));
    QMediaBlockChunk *block = host.addBlock(MediaVideo, 1, 0, 8, "a");
    QMediaBlockChunk *next = host.addBlock(MediaVideo, 1, 8, 4, "b");
    const VXTLMediaTimeInfo before = next->getCurrtTimeInfo();
    host.view()->trimBkChunk(next, host.us(10), false);

    unsigned int speed = 2000;
    QVERIFY(host.view()->changeBkChunkSpeed(block, speed));
    QCOMPARE(next->getBlockStartTime(), host.us(4));
    host.stack.setIndex(0);
    QCOMPARE(next->getCurrtTimeInfo(), before);
}

/// The speed is no step of its own, but the insertion is undone and redone with it.
void BlockEditTest::speedOfAnInsertedBlock()
{
    EffectTimeline host;
    QMediaBlockChunk *block = host.timeline.creatMediaBlock(host.us(4), MediaVideo);
    block->setSourceDoration(host.us(4));
    QVERIFY(host.timeline.addBlockChunkToPlayTime(block, false, 1));
    const QStringList inserted = host.state();
    unsigned int speed = 2000;
    QVERIFY(host.view()->changeBkChunkSpeed(block, speed));
    const QStringList faster = host.state();
    QVERIFY(faster != inserted);
    for (int round = 0; round < 2; ++round) {
        host.stack.undo();
        QVERIFY(host.blocks().empty());
        host.stack.redo();
        QCOMPARE(host.state(), faster);
    }
}

void BlockEditTest::speedsBetweenSteps_data()
{
    addSeeds(20);
}

/// Many blocks are inserted, and now and then one gets a new speed.
void BlockEditTest::speedsBetweenSteps()
{
    QFETCH(unsigned int, seed);
    std::mt19937 random(seed);
    EffectTimeline host;
    if (seed % 3 == 0)
        keepPacked(host.track(1));
    for (int i = 0; i < 40; ++i) {
        MediaWalk::insertAtSpeed(host, random);
        auto speed = unsigned(300 + MediaWalk::below(random, 3000));
        host.view()->changeBkChunkSpeed(MediaWalk::anyBlock(host, random), speed);
    }
    const QStringList edited = host.state();
    for (int round = 0; round < 2; ++round) {
        host.stack.setIndex(0);
        QVERIFY(host.blocks().empty());
        host.stack.setIndex(host.stack.count());
        QCOMPARE(host.state().join('\n'), edited.join('\n'));
    }
}

/// Also when nothing waits for the end of the undo. For a moment the dropped block is the last one
/// of its track again, although another ends later.
void BlockEditTest::undoneDropLeavesTheRightLength()
{
    EffectTimeline host;
    keepPacked(host.track(1));
    host.addBlock(MediaVideo, 1, 0, 4, "a");
    host.addBlock(MediaVideo, 1, 4, 4, "b");
    host.addBlock(MediaVideo, 2, 0, 7, "other track");
    QVERIFY(host.dropVideo(host.at(5), true));
    QCOMPARE(host.tracks->getPlayDuration(), host.us(9));
    host.stack.undo();
    QCOMPARE(host.tracks->getPlayDuration(), host.us(8));
    host.stack.redo();
    QCOMPARE(host.tracks->getPlayDuration(), host.us(9));
}

void BlockEditTest::packedWithoutWhatIsDraggedIn_data()
{
    QTest::addColumn<Edit>("edit");
    QTest::addColumn<int>("mode");
    QTest::addColumn<QString>("end");
    const std::vector<std::pair<const char *, Edit>> edits{
        {"trim",
         [](EffectTimeline &host) {
             host.view()->trimBkChunk(host.line("a"), host.us(2), false);
         }},
        {"duration",
         [](EffectTimeline &host) {
             host.view()->changeBkChunkDuration(host.line("a"), host.us(3));
         }},
        {"speed",
         [](EffectTimeline &host) {
             double speed = 2;
             host.view()->speedRateFilter()->setMediaFileSpeedRate(host.line("a"), speed);
         }},
        {"sound",
         [](EffectTimeline &host) {
             QVERIFY(host.view()->audioFilter()->detachVideoMediaAudio(host.line("a")));
         }},
    };
    for (const auto &[name, edit] : edits) {
        for (const int mode : {QTrackView::OperateBlocks, QTrackView::OperateCopies}) {
            for (const char *end : {"left", "dropped"})
                QTest::addRow("%s, %s, %d", name, end, mode) << edit << mode << end;
        }
    }
}

/// An edit by call while a block from outside hangs over a packed track.
void BlockEditTest::packedWithoutWhatIsDraggedIn()
{
    QFETCH(Edit, edit);
    QFETCH(int, mode);
    QFETCH(QString, end);
    EffectTimeline host;
    keepPacked(host.track(1));
    for (const char *name : {"a", "b", "c"})
        host.addBlock(MediaVideo, 1, 4 * (*name - 'a'), 4, name);
    host.view()->setBlockOperateMode(QTrackView::BlockOperateMode(mode));
    const auto editUnderDrag = [&] {
        QVERIFY(host.dragEnter(host.view()->dragAcceptFormat(), host.at(6)));
        QVERIFY(host.dragMove(host.at(5)));
        edit(host);
    };
    const auto isPacked = [&] {
        return host.noStep([&] { host.view()->allMainTrackSort(); });
    };
    if (end == "left") {
        QCOMPARE(host.oneStep([&] {
            editUnderDrag();
            host.dragLeave();
        }),
                 QString());
        QCOMPARE(isPacked(), QString());
        return;
    }
    const QStringList before = host.state();
    editUnderDrag();
    host.drop(host.at(5));
    QCOMPARE(isPacked(), QString());
    const QStringList after = host.state();
    for (int round = 0; round < 2; ++round) {
        host.stack.setIndex(0);
        QCOMPARE(host.state(), before);
        host.stack.setIndex(host.stack.count());
        QCOMPARE(host.state(), after);
    }
}

/// A track for the sound would end the drag, and with it the block.
void BlockEditTest::soundStaysWithADraggedBlock()
{
    EffectTimeline host;
    for (int row = 1; row <= 3; ++row)
        host.addBlock(MediaVideo, row, 0, 8, "in the way");
    const auto detach = [&host] {
        host.dragEnter(host.view()->dragAcceptFormat(), host.at(2));
        QMediaBlockChunk *block = host.line("dragged");
        block->setAudioBgEnable(true);
        QVERIFY(!host.view()->audioFilter()->detachVideoMediaAudio(block));
        QCOMPARE(host.line("dragged"), block);
        host.dragLeave();
    };
    for (const auto mode : {QTrackView::OperateBlocks, QTrackView::OperateCopies}) {
        host.view()->setBlockOperateMode(mode);
        QCOMPARE(host.noStep(detach), QString());
    }
}

void BlockEditTest::copiesFromOutsideLeaveAgain()
{
    EffectTimeline host;
    keepPacked(host.track(1));
    QMediaBlockChunk *block = host.addBlock(MediaVideo, 1, 0, 4, "a");
    host.addBlock(MediaVideo, 1, 4, 4, "b");
    host.view()->setBlockOperateMode(QTrackView::OperateCopies);
    QVERIFY(host.dragEnter(host.view()->dragAcceptFormat(), host.at(5)));
    QCOMPARE(host.view()->trimBkChunk(block, host.us(2), false), host.us(2));
    host.dragLeave();
    // What follows is no part of that step.
    QVERIFY(!host.undo->currtCommand());
}

static const RegisterTest<BlockEditTest> s_registered("asan");

#include "BlockEditTest.moc"
