#include "BlockEffects.h"
#include "BlockTimes.h"
#include "QCombinerTrackManger.h"
#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QTLCombinerController.h"
#include "QTLHeadTailEventFilter.h"
#include "QTLMotionManager.h"
#include "QTLPlayControl.h"
#include "QTLSpeedRateController.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RegisterTest.h"
#include "TreeRange.h"

#include <QTest>

using namespace BlockEffects;
Q_DECLARE_METATYPE(QTLSpeedRateInfo)

/// Combined blocks on the timeline, and the tracks inside one.
class CombinedMediaTest : public QObject
{
    Q_OBJECT

private slots:
    void trimsLoseNothingInside();
    void mediaInsideKeepTheirSpeeds_data();
    void mediaInsideKeepTheirSpeeds();
    void addedMediaKeepsItsMotions();
    void addedMediaTakesTheWholeLength();
    void fixedLengthCutsWhatIsInside();
};

void CombinedMediaTest::trimsLoseNothingInside()
{
    EffectTimeline host;
    QCombinerTrackManger inside;
    inside.setCombinerMediaChunk(addCombined(host, 1, 1, 8, "combined"));
    inside.addMediaChunk(MediaText, 0, 90, 42, 0);  // moves to 58 %, which no double is exactly
    host.addBlock(MediaVideo, 2, 2, 4, "video");
    addMotion(host, host.line("combined"), "A");
    addHeadTail(host, host.line("video"), true, 1, "in");
    host.screenshot("combined-closed");
    const QPoint edge = host.at(9) - QPoint(1, 0);
    // So short that the blocks inside cannot keep their shares.
    QCOMPARE(host.oneStep([&] { host.dragMouse(edge, host.at(0)); }), QString());
    QCOMPARE(host.line("combined")->getBlockDuration(), qint64(1000));
    host.stack.undo();
    QCOMPARE(host.oneStep([&] { host.split(3); }), QString());
}

void CombinedMediaTest::mediaInsideKeepTheirSpeeds_data()
{
    constexpr auto us = EffectTimeline::us;
    QTest::addColumn<QList<QTLSpeedRateInfo>>("sections");  // of 10 s, which play for 8
    QTest::newRow("one") << QList<QTLSpeedRateInfo>{{us(10), us(8)}};
    QTest::newRow("several") << QList<QTLSpeedRateInfo>{{us(4), us(1)}, {0, us(1)}, {us(6), us(6)}};
}

void CombinedMediaTest::mediaInsideKeepTheirSpeeds()
{
    QFETCH(QList<QTLSpeedRateInfo>, sections);
    EffectTimeline host;
    QMediaBlockChunk *combined = host.addBlock(MediaCombined, 1, 1, 4, "combined");
    QCombinerTrackManger inside;
    inside.setCombinerMediaChunk(combined);
    QMediaBlockChunk *video = inside.addMediaChunk(MediaVideo, host.us(10), 0, 100, 0);
    video->setTimes({0, host.us(4), 0, host.us(4), 0});
    QTLSpeedRateEventFilter::initMediaMultiSpeedData(video, sections);
    const qint64 shown = video->getTrimDuration();

    QCOMPARE(host.oneStep([&] { host.dragMouse(host.at(3), host.at(6)); }), QString());
    QVERIFY(video->getSpeedRateController()->getMultiSpeedRate() == sections);
    QCOMPARE(video->getTrimDuration(), shown);
    // Behind its end, which its speed decides, a length is appended.
    const QPoint end = host.at(8) - QPoint(1, 0);
    QCOMPARE(host.oneStep([&] { host.dragMouse(end, end + QPoint(500, 0)); }), QString());
    QCOMPARE(video->getCurrtTimeInfo(), (VXTLMediaTimeInfo{0, host.us(9), 0, 0, host.us(1)}));
    QVERIFY(video->getSpeedRateController()->getMultiSpeedRate() == sections);
}

void CombinedMediaTest::addedMediaKeepsItsMotions()
{
    EffectTimeline host;
    QMediaBlockChunk *combined = addCombined(host, 1, 1, 8, "combined");
    addMotion(host, combined, "outer");
    QVERIFY(host.timeline.setCombinedMediaEdit(combined));
    host.stack.clear();
    QCOMPARE(host.rectOf(host.line("sound")).height(), host.rectOf(host.line("title")).height());
    for (const char *name : {"A", "B", "C"})
        QCOMPARE(host.oneStep([&] { addMotion(host, host.line("clip"), name); }), QString());
    QCOMPARE(host.oneStep([&] { addHeadTail(host, host.line("clip"), false, 1, "out"); }),
             QString());

    QMediaBlockChunk *added = host.timeline.copyCreateBlockChunk(host.line("clip"));
    added->setBlockName("added");
    added->setBlockStartTime(0);
    host.view()->motionManager()->copySelectBlockChunkMotion(added, host.line("clip"));
    QCOMPARE(host.oneStep([&] { host.timeline.addMediaToCombined(added); }), QString());
    QCOMPARE(motionsOf(host.line("added")), QString("A B C"));
    host.screenshot("combined-open");

    const int tracks = host.tracks->getTrackCount();
    host.select({host.line("clip")});
    QCOMPARE(host.oneStep([&] { host.deleteSelected(); }), QString());
    QCOMPARE(host.tracks->getTrackCount(), tracks - 1);
}

void CombinedMediaTest::addedMediaTakesTheWholeLength()
{
    EffectTimeline host;
    QMediaBlockChunk *combined = host.addBlock(MediaCombined, 1, 1, 9, "combined");
    QCombinerTrackManger inside;
    inside.setCombinerMediaChunk(combined);
    const QMediaBlockChunk *unknown = inside.addMediaChunk(MediaVideo, 0, 0, 50, 0);
    QCOMPARE(unknown->getCurrtTimeInfo(), (VXTLMediaTimeInfo{0, host.us(4.5), 0, 0, 0}));
    QVERIFY(host.timeline.setCombinedMediaEdit(combined));

    for (const bool ratios : {false, true}) {
        host.view()->setRightAppendEnable(ratios);
        QMediaBlockChunk *video = host.timeline.creatMediaBlock(host.us(1), MediaVideo);
        video->setSourceDoration(host.us(1));
        QEffectHeadTailChunk *head = video->getEffectController()->addHeadTailHead(host.us(0.25));
        video->setDurationRatio(ratios ? 50 : 100);
        const double length = ratios ? 4.5 : 9;
        QVERIFY(host.timeline.addMediaToCombined(video));
        QCOMPARE(video->getCurrtTimeInfo(),
                 (VXTLMediaTimeInfo{0, host.us(length), 0, 0, host.us(length - 1)}));
        QCOMPARE(host.tracks->getPlayDuration(), host.us(length));
        // From now on the head follows the length of its block.
        host.view()->headTailFilter()->setMediaOperateChangeRatio(true);
        host.view()->trimBkChunk(video, host.us(length / 2), false);
        QCOMPARE(head->getEffectDuration(), host.us(0.125));
        host.view()->headTailFilter()->setMediaOperateChangeRatio(false);
    }
}

void CombinedMediaTest::fixedLengthCutsWhatIsInside()
{
    EffectTimeline host;
    QMediaBlockChunk *combined = addCombined(host, 1, 0, 4, "combined");
    host.select({combined});
    host.view()->copyBlockChunk();
    host.timeline.setFixedTimeLeght(host.us(10));
    host.timeline.playControl()->setCurrentTime(host.us(8), false);
    QCOMPARE(host.oneStep([&] { host.view()->pasteBlockChunk(); }), QString());
    QMediaBlockChunk *cut = host.selected().front();
    QCOMPARE(cut->getBlockDuration(), host.us(2));
    for (const QTrackItemChunk *track :
         tracksOf(*cut->getCombinerController()->trackItemChunks())) {
        for (const QMediaBlockChunk *inner : blocksOf(*track))
            QVERIFY(endOf(*inner) <= host.us(2));
    }
}

static const RegisterTest<CombinedMediaTest> s_registered("asan");

#include "CombinedMediaTest.moc"
