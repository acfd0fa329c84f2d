#include "QCombinerTrackManger.h"
#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QKeyframeChunk.h"
#include "QMediaBlockChunk.h"
#include "QMotionBlockChunk.h"
#include "QTLBasePrivateCommonApi.h"
#include "QTLCombinerController.h"
#include "QTLKeyframeController.h"
#include "QTLMediaSignController.h"
#include "QTLMotionController.h"
#include "QTLMotionManager.h"
#include "QTLSpeedRateController.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTLTransitionController.h"
#include "QTimeSignInfo.h"
#include "QTrackItemChunk.h"
#include "QTransitionBlockChunk.h"
#include "QTransitionBridgeChunk.h"
#include "RegisterTest.h"

#include <QTest>

namespace {

constexpr qint64 kSecond = 1000000;

}  // namespace

/// The records of effects that every block carries, with and without effects.
class EffectRecordTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();

    void mediaTypeDecides_data();
    void mediaTypeDecides();
    void headAndTailFollowTheBlock();
    void headAndTailAreCopied();
    void transitionsHangAtBothEnds();
    void bridgeComesApart();
    void speedSectionsHideSource();
    void motionsAreReplacedByCopies();
    void keyframesKeepTheirDistance();
    void markersAreCopied();
    void combinedBlocksFollowRatios_data();
    void combinedBlocksFollowRatios();
    void combinedTracksAreCopied();

private:
    /// Times in seconds.
    static void place(QMediaBlockChunk &block, int start, int duration, blockMediaType type)
    {
        block.setBlockStartTime(start * kSecond);
        block.setBlockDuration(duration * kSecond);
        block.setMediaType(type);
    }

    std::unique_ptr<QMediaBlockChunk> m_video;
    std::unique_ptr<QMediaBlockChunk> m_line;
};

void EffectRecordTest::init()
{
    m_video = std::make_unique<QMediaBlockChunk>();
    place(*m_video, 10, 5, MediaVideo);
    m_line = std::make_unique<QMediaBlockChunk>();
    place(*m_line, 0, 3, MediaText);
}

void EffectRecordTest::cleanup()
{
    QTLBasePrivateCommonApi::setEitdSpeedEnable(false);
    m_video.reset();
    m_line.reset();
}

void EffectRecordTest::mediaTypeDecides_data()
{
    QTest::addColumn<int>("type");
    QTest::addColumn<int>("policy");
    QTest::addColumn<bool>("supported");
    QTest::newRow("video") << int(MediaVideo) << 1 << true;
    QTest::newRow("text") << int(MediaText) << 1 << false;
    QTest::newRow("audio") << int(MediaAudio) << 1 << false;
    QTest::newRow("combined") << int(MediaCombined) << 1 << true;
    QTest::newRow("text, always") << int(MediaText) << 2 << true;
    QTest::newRow("video, never") << int(MediaVideo) << 0 << false;
    QTest::newRow("video, unknown") << int(MediaVideo) << 3 << false;
}

void EffectRecordTest::mediaTypeDecides()
{
    QFETCH(int, type);
    QFETCH(int, policy);
    QFETCH(bool, supported);
    m_line->setMediaType(blockMediaType(type));
    const auto support = TL::PolicySupport(policy);

    QTLTransitionController *transitions = m_line->getTransitionController();
    transitions->setSupportTransition(support);
    QTransitionBlockChunk transition;
    transitions->setTransition(&transition, true);
    QCOMPARE(transitions->getTransition(true) != nullptr, supported);

    QTLMotionManager manager;
    m_line->getMotionController()->setSupportMotion(support);
    std::unique_ptr<QMotionBlockChunk> motion(manager.createMotionChunk());
    manager.addMotionChunk(m_line.get(), motion.get());
    QCOMPARE(m_line->getMotionController()->count(), supported ? 1 : 0);
    m_line->getMotionController()->clear();

    m_line->getKeyframeController()->setSupportKeyframe(support);
    QCOMPARE(m_line->getKeyframeController()->isSupportKeyframe(), supported);
}

void EffectRecordTest::headAndTailFollowTheBlock()
{
    m_line->setBlockDuration(4 * kSecond);
    QEffectController *effects = m_line->getEffectController();
    QEffectHeadTailChunk *head = effects->addHeadTailHead(kSecond / 2);
    QCOMPARE(effects->addHeadTailHead(kSecond), head);
    QEffectHeadTailChunk *tail = effects->addHeadTailLast(kSecond);
    QCOMPARE(effects->getEffectChunks()->getChildrenCount(), 2);
    QCOMPARE(head->getBlockStartTime(), 0);
    QCOMPARE(tail->getBlockStartTime(), 3 * kSecond);

    effects->syncEffectTimeToRatio();
    m_line->setBlockDuration(8 * kSecond);
    effects->syncEffectRatioToTime();
    QCOMPARE(tail->getEffectDuration(), 2 * kSecond);
    QCOMPARE(tail->getBlockStartTime(), 6 * kSecond);

    m_line->setBlockDuration(500);
    tail->setDurationRatio(0.001);
    tail->syncHeadTailRatioToTime();
    QCOMPARE(tail->getEffectDuration(), 1);
    QCOMPARE(tail->getDurationRatio(), 0.2);

    // A block of pure audio has no picture to affect.
    m_video->setMediaType(MediaAudio);
    QVERIFY(!m_video->getEffectController()->addHeadTailHead(kSecond));
    QVERIFY(m_video->getEffectController()->isEmpty());
}

void EffectRecordTest::headAndTailAreCopied()
{
    QEffectController *effects = m_line->getEffectController();
    effects->addHeadTailLast(kSecond)->setBlockName("fade");
    for (int i = 0; i < 2; ++i)
        m_video->getEffectController()->copyEffectCtrlData(*effects);
    const QEffectHeadTailChunk *copy = m_video->getEffectController()->getHeadTail(false);
    QVERIFY(copy && copy != effects->getHeadTail(false));
    QCOMPARE(copy->getBlockName(), std::string("fade"));
    QCOMPARE(copy->getParentMediaChunk(), m_video.get());
    QCOMPARE(m_video->getEffectController()->getEffectChunks()->getChildrenCount(), 1);
}

void EffectRecordTest::transitionsHangAtBothEnds()
{
    QTLTransitionController *controller = m_video->getTransitionController();
    QTransitionBlockChunk tail;
    tail.setIsHeadTransition(false);
    tail.setTransitionDuration(2 * kSecond);
    tail.setParentMediaChunk(m_video.get());
    controller->setTransition(&tail, false);
    QCOMPARE(tail.getBlockStartTime(), 3 * kSecond);

    controller->addTempTransInfo({true, 1000, 0, 0});
    QCOMPARE(controller->tempTransInfoCount(), 0);
    controller->addTempTransInfo({true, 1001, 0, 0});
    controller->addTempTransInfo({true, 2000, 0, 0});
    TLMediaTransInfo info;
    QVERIFY(!controller->getTempTransInfo(info, false));
    QVERIFY(controller->getTempTransInfo(info, true));
    QCOMPARE(info.transitionDuration, 2000);
    QCOMPARE(controller->tempTransInfoCount(), 1);
}

void EffectRecordTest::bridgeComesApart()
{
    QMediaBlockChunk next;
    place(next, 15, 5, MediaVideo);
    QTransitionBlockChunk left;
    left.setIsHeadTransition(false);
    left.setParentMediaChunk(m_video.get());
    QTransitionBlockChunk right;
    right.setParentMediaChunk(&next);
    QTransitionBridgeChunk bridge;

    left.setTransitionDuration(kSecond);
    left.setBridgeObject(&bridge);
    QCOMPARE(bridge.transitionMode(false), QTransitionBridgeChunk::TM_Prefix);
    QVERIFY(!QTransitionBridgeChunk::checkBridgeDisconnect(&bridge));
    right.setTransitionDuration(kSecond);
    right.setBridgeObject(&bridge);
    QCOMPARE(bridge.transitionMode(false), QTransitionBridgeChunk::TM_Overlap);
    QCOMPARE(bridge.getBlockDuration(), 2 * kSecond);
    QVERIFY(!QTransitionBridgeChunk::checkBridgeDisconnect(&bridge));

    next.setBlockStartTime(15 * kSecond + 1);
    next.SetCheck(2);
    QVERIFY(QTransitionBridgeChunk::checkBridgeDisconnect(&bridge));
    QTransitionBridgeChunk::takeBridgeDisconnect(&bridge);
    QCOMPARE(right.getFixdMediaParent(), m_video.get());
}

void EffectRecordTest::speedSectionsHideSource()
{
    // Off, no block has sections.
    QVERIFY(!m_video->getSpeedRateController());
    QTLBasePrivateCommonApi::setEitdSpeedEnable(true);

    m_video->setSourceDoration(10 * kSecond);
    m_video->setTrimLeftTimeLeng(kSecond);
    m_video->setTrimRightTimeLeng(2 * kSecond);
    QTLSpeedRateController *speed = m_video->getSpeedRateController();
    QCOMPARE(speed->getMultiSpeedRate().value(0), (QTLSpeedRateInfo{10 * kSecond, 8 * kSecond}));

    // Double speed, a still frame, normal speed: 8 seconds in all, of which 1 and 2 are hidden.
    QList<QTLSpeedRateInfo> sections{
        {4 * kSecond, 2 * kSecond}, {0, 2 * kSecond}, {4 * kSecond, 4 * kSecond}};
    QVERIFY(QTLSpeedRateEventFilter::initMediaMultiSpeedData(m_video.get(), sections));
    QCOMPARE(m_video->getTrimStartTime(), 2 * kSecond);
    QCOMPARE(m_video->getTrimRightTime(), 2 * kSecond);
    QCOMPARE(m_video->getTrimDuration(), 6 * kSecond);
    QVERIFY(speed->getSpeedIsChange());

    // Subtitle lines have no speed.
    QVERIFY(!QTLSpeedRateEventFilter::initMediaMultiSpeedData(m_line.get(), sections));
    QCOMPARE(m_line->getTrimDuration(), 3 * kSecond);
}

void EffectRecordTest::motionsAreReplacedByCopies()
{
    QTLMotionManager manager;
    QMediaBlockChunk target;
    place(target, 0, 5, MediaVideo);
    manager.addMotionChunk(&target, manager.createMotionChunk());
    for (const char *name : {"second", "first"}) {
        QMotionBlockChunk *motion = manager.createMotionChunk();
        motion->setBlockName(name);
        manager.insertMotion(m_video.get(), motion, 0);
    }
    manager.pasteBlockChunkAddMotion(&target, m_video.get());
    const QTLMotionController *motions = target.getMotionController();
    QCOMPARE(motions->count(), 2);
    QCOMPARE(motions->indexAt(0)->getBlockName(), std::string("first"));
    QCOMPARE(motions->indexAt(1)->getParentMediaChunk(), &target);

    manager.releaseMediaMotion(m_video.get());
    QCOMPARE(m_video->getMotionController()->count(), 0);
    QTLMotionManager::releaseMediaAllMotion(&target);
    QCOMPARE(motions->count(), 0);
}

void EffectRecordTest::keyframesKeepTheirDistance()
{
    QTLKeyframeController *keyframes = m_video->getKeyframeController();
    m_video->setTrimLeftTimeLeng(2 * kSecond);
    for (const int time : {4, 3}) {
        auto *keyframe = new QKeyframeChunk;
        keyframe->setKeyframeTime(time * kSecond);
        keyframes->addKeyframe(keyframe);
    }
    qint64 from = 0;
    qint64 to = 0;
    QVERIFY(keyframes->getKeyFrameSection(keyframes->indexAt(0), from, to));
    QCOMPARE(from, 11 * kSecond + 1000);
    QCOMPARE(to, 15 * kSecond);
    QVERIFY(keyframes->getKeyFrameSection(keyframes->indexAt(1), from, to));
    QCOMPARE(from, 10 * kSecond);
    QCOMPARE(to, 12 * kSecond - 1000);

    m_line->getKeyframeController()->copyKeyframeData(keyframes);
    QCOMPARE(m_line->getKeyframeController()->count(), 0);
    keyframes->setSupportKeyframe(TL::SupportAlways);
    m_line->getKeyframeController()->copyKeyframeData(keyframes);
    QCOMPARE(m_line->getKeyframeController()->count(), 2);
}

void EffectRecordTest::markersAreCopied()
{
    QTimeSignInfo marker;
    marker.title = "here";
    marker.time = kSecond;
    marker.selected = true;  // held by the mouse
    m_video->getSignController()->signList()->push_back(new QTimeSignInfo(marker));
    m_line->copyBlockData(*m_video);
    QCOMPARE(m_line->getSignController()->signList()->size(), size_t(1));
    const QTimeSignInfo &copy = *m_line->getSignController()->signList()->front();
    QVERIFY(copy == marker && !copy.selected);
}

void EffectRecordTest::combinedBlocksFollowRatios_data()
{
    QTest::addColumn<double>("startRatio");
    QTest::addColumn<double>("durationRatio");
    QTest::addColumn<qint64>("start");
    QTest::addColumn<qint64>("duration");
    QTest::newRow("inside") << 20.0 << 30.0 << 2 * kSecond << 3 * kSecond;
    QTest::newRow("beyond the end") << 90.0 << 30.0 << 7 * kSecond << 3 * kSecond;
    QTest::newRow("too short") << 0.0 << 0.001 << qint64(0) << qint64(1000);
}

void EffectRecordTest::combinedBlocksFollowRatios()
{
    QFETCH(double, startRatio);
    QFETCH(double, durationRatio);
    place(*m_video, 0, 10, MediaCombined);
    QCombinerTrackManger manager;
    manager.setCombinerMediaChunk(m_video.get());
    const QMediaBlockChunk *child =
        manager.addMediaChunk(MediaText, 0, startRatio, durationRatio, 0);
    QTEST(child->getBlockStartTime(), "start");
    QTEST(child->getBlockDuration(), "duration");
    QCOMPARE(child->getSourceDuration(), child->getBlockDuration());

    // A combined block without length has no ratios to follow.
    m_video->setBlockDuration(0);
    manager.syncRatioToTime();
    QTEST(child->getBlockDuration(), "duration");
}

void EffectRecordTest::combinedTracksAreCopied()
{
    place(*m_video, 0, 10, MediaCombined);
    QCombinerTrackManger manager;
    manager.setCombinerMediaChunk(m_video.get());
    manager.addMediaChunk(MediaText, 0, 0, 50, 0)->setBlockName("inside");
    manager.addMediaChunk(MediaVideo, 4 * kSecond, 0, 60, 0);

    QMediaBlockChunk copy;
    copy.copyBlockData(*m_video);
    const QTrackItemChunk *root = copy.getCombinerController()->trackItemChunks();
    QCOMPARE(root->getChildrenCount(), 2);
    auto *text = static_cast<QMediaBlockChunk *>(root->getChildren(0)->getChildren(0));
    QCOMPARE(text->getBlockName(), std::string("inside"));
    QCOMPARE(text->getCombinerParent(), &copy);
    auto *video = static_cast<QMediaBlockChunk *>(root->getChildren(1)->getChildren(0));
    QCOMPARE(video->getBlockRightAppendLeng(), 2 * kSecond);
}

static const RegisterTest<EffectRecordTest> s_registered("asan");

#include "EffectRecordTest.moc"
