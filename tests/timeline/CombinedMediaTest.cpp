#include "BlockEffects.h"
#include "QCombinerTrackManger.h"
#include "QMediaBlockChunk.h"
#include "QTLMotionManager.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RegisterTest.h"

#include <QTest>

using namespace BlockEffects;

/// Combined blocks on the timeline, and the tracks inside one.
class CombinedMediaTest : public QObject
{
    Q_OBJECT

private slots:
    void trimsLoseNothingInside();
    void addedMediaKeepsItsMotions();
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

static const RegisterTest<CombinedMediaTest> s_registered("asan");

#include "CombinedMediaTest.moc"
