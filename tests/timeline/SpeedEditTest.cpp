#include "BlockTimes.h"
#include "MediaWalk.h"
#include "QTLPlayControl.h"
#include "QTLSpeedRateController.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTLTransitionEventFilter.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RegisterTest.h"
#include "Seeds.h"
#include "SpeedSection.h"
#include "TimelineAccess.h"
#include "UndoPause.h"

#include <QLoggingCategory>
#include <QScrollBar>
#include <QTest>

namespace {

constexpr auto us = EffectTimeline::us;

QString seconds(qint64 time)
{
    return QString::number(double(time) / 1e6, 'g', 12);
}

/// In seconds: the source and play duration of each section, then left trim, duration and right
/// trim, as in "8:4 0:2 | 1 5 0".
QString describe(QMediaBlockChunk *block)
{
    QStringList words;
    for (const SpeedSection &section : SpeedSection::allOf(block))
        words << seconds(section.sourceDuration) + ':' + seconds(section.playDuration);
    const VXTLMediaTimeInfo times = block->getCurrtTimeInfo();
    words << "|" << seconds(times.trimLeft) << seconds(times.duration) << seconds(times.trimRight);
    return words.join(' ');
}

}  // namespace

/// The arithmetic of speed sections, and its undo.
class SpeedEditTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup() { m_host.reset(); }

    void edits_data();
    void edits();
    void partsOfSections();
    void sourceTrimsFollow();
    void blocksOfOthersKeepTheirTrims();
    void reversedTwiceIsAsBefore_data();
    void reversedTwiceIsAsBefore();
    void appendedLengthCountsPlayTime();
    void freezesSelectedBlocks();
    void commandsFindTheirBlock();
    void commandsFollowTheirBlockToAnotherRow();
    void bridgeGoesWithTheStep();
    void nothingWithoutSpeedOrRecording();
    void sectionsCoverTheBlock();
    void walk_data();
    void walk();

private:
    QTLSpeedRateEventFilter &filter() const { return *m_host->view()->speedRateFilter(); }
    QMediaBlockChunk *addDescribed(const QString &description);
    bool run(const QString &edit, QMediaBlockChunk *block);

    std::unique_ptr<EffectTimeline> m_host;
};

void SpeedEditTest::init()
{
    QLoggingCategory::setFilterRules("default.debug=false");
    m_host = std::make_unique<EffectTimeline>();
}

/// The reverse of `describe`. The block is called "a" and starts at 1 s.
QMediaBlockChunk *SpeedEditTest::addDescribed(const QString &description)
{
    const QStringList times = description.section(" | ", 1).split(' ');
    QMediaBlockChunk *block = m_host->addBlock(MediaVideo, 1, 1, times[1].toDouble(), "a",
                                               times[0].toDouble(), times[2].toDouble());
    QList<QTLSpeedRateInfo> sections;
    qint64 source = 0;
    for (const QString &pair : description.section(" | ", 0, 0).split(' ')) {
        sections.append(
            {us(pair.section(':', 0, 0).toDouble()), us(pair.section(':', 1).toDouble())});
        source += sections.last().sourceDuration;
    }
    block->setSourceDoration(source);
    QTLSpeedRateEventFilter::initMediaMultiSpeedData(block, sections);
    return block;
}

bool SpeedEditTest::run(const QString &edit, QMediaBlockChunk *block)
{
    const QString verb = edit.section(' ', 0, 0);
    double number = edit.section(' ', 1, 1).toDouble();
    qint64 time = us(number);
    if (verb == "cut" || verb == "freeze")
        return filter().addSpeedToMedia(block, time, verb == "freeze");
    if (verb == "restore")
        return filter().deleteMediaSpeed(block, time);
    if (verb == "play")
        return filter().setMediaSpeedDuration(block, time, us(edit.section(' ', 2).toDouble()));
    // These two tell what they have made of the wish, which follows it in the edit.
    const double granted = edit.section(' ', 2).toDouble();
    if (verb == "total")
        return filter().changeMediaSpeed(block, time) && time == us(granted);
    const qint64 duration = filter().setMediaFileSpeedRate(block, number);
    return duration == block->getBlockDuration() && number == granted;
}

void SpeedEditTest::edits_data()
{
    QTest::addColumn<QString>("before");
    QTest::addColumn<QString>("limit");  // and its distance from the block's end
    QTest::addColumn<QString>("edit");
    QTest::addColumn<QString>("after");  // empty: refused
    const auto row = [](const char *before, const char *limit, const char *edit,
                        const char *after) {
        QTest::addRow("%s, %s: %s", before, limit, edit) << before << limit << edit << after;
    };
    const char *plain = "10:10 | 0 10 0";
    const char *fast = "8:4 | 0 4 0";
    row(plain, "", "cut 4", "4:4 6:6 | 0 10 0");
    row(fast, "", "cut 1", "2:1 6:3 | 0 4 0");
    row(plain, "", "cut 9.9995", "");
    row(plain, "", "cut 0", "");
    row(plain, "", "cut 11", "");

    row(plain, "next 2", "freeze 3", "3:3 0:2 7:7 | 0 12 0");
    row(plain, "fixed 1", "freeze 0", "0:5 10:10 | 0 15 0");
    row("2:2 1:49 | 0 51 0", "next 6", "freeze 51", "2:2 1:49 0:5 | 0 56 0");
    row(plain, "next 0", "freeze 3", "");
    row(plain, "", "freeze 0.0005", "");
    row("4:4 6:6 | 0 10 0", "", "freeze 4", "");
    row("3:3 0:2 7:7 | 0 12 0", "", "freeze 4", "");
    row("3:3 0:2 7:7 | 0 12 0", "", "cut 4", "");

    row(fast, "fixed 1", "restore 0", "8:8 | 0 8 0");
    row(fast, "next 1", "restore 0", "8:5 | 0 5 0");
    row("8:4 | 1 2 1", "next 1", "restore 1", "8:6 | 1.5 3 1.5");
    row(fast, "next 0", "restore 0", "");
    row(fast, "next -3.5", "restore 0", "");
    row("4:8 | 0 8 0", "next -6", "restore 0", "4:4 | 0 4 0");
    row(plain, "", "restore 1", "");
    row("3:3 0:2 7:7 | 0 12 0", "", "restore 3", "3:3 7:7 | 0 10 0");
    row("3:3 0:2 7:7 | 0 4 8", "", "restore 3", "3:3 7:7 | 0 3 7");
    row("3:3 0:2 7:7 | 0 3 9", "", "restore 3", "");
    row("3:3 0:2 7:7 | 3 2 7", "", "restore 3", "3:3 7:7 | 3 0.001 6.999");
    row("3:3 0:2 0.0004:0.0004 | 3 2 0.0004", "", "restore 3",
        "3:3 0.0004:0.0004 | 2.9994 0.001 0");

    row("6:6 | 0 6 0", "", "play 0 3", "6:3 | 0 3 0");
    row("10:10 | 2 6 2", "", "play 5 5", "10:5 | 1 3 1");
    row(plain, "", "play 0 0.01", "10:0.1 | 0 0.1 0");
    row(plain, "", "play 0 2000", "10:1000 | 0 1000 0");
    row(plain, "", "play 0 1052", "10:1052 | 0 1052 0");
    row("3:3 0:2 | 0 5 0", "", "play 3 0.0005", "3:3 0:0.001 | 0 3.001 0");
    row(plain, "fixed 2", "play 0 20", "10:12 | 0 12 0");
    row(plain, "next 1", "play 0 20", "10:11 | 0 11 0");
    row("1:1 9:9 | 0 10 0", "fixed -4", "play 0 2", "");
    row("1:1 9:9 | 0 10 0", "next -4", "play 0 0.5", "1:0.5 9:9 | 0 9.5 0");
    row("10:10 | 5 0.05 4.95", "", "play 5 0.1", "");
    row(plain, "", "play 0 10", "");
    row(plain, "", "play 0 0", "");

    row("2:1 0:2 8:8 | 1 10 0", "", "speed 2 2", "10:5 | 1 4 0");
    row("10:2 | 0 2 0", "next 2", "speed 2 2.5", "10:4 | 0 4 0");
    row("10:2 | 0 2 0", "next 2", "speed 1 2.5", "10:10 | 0 4 6");
    row(plain, "", "speed 20000 10000", "10:0.001 | 0 0.001 0");
    row(plain, "", "speed 0", "");
    row(plain, "", "speed -1", "");
    row(plain, "", "speed 1e-20", "");
    row("10:10 | 2 4 4", "", "total 5 5", "10:5 | 1 2 2");
    row("10:10 | 2 4 4", "next 4", "total 40 20", "10:20 | 4 8 8");
    row(plain, "", "total 10", "");
}

void SpeedEditTest::edits()
{
    QFETCH(QString, before);
    QFETCH(QString, limit);
    QFETCH(QString, edit);
    QFETCH(QString, after);
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *block = addDescribed(before);
    const double limitTime = double(endOf(*block)) / 1e6 + limit.section(' ', 1).toDouble();
    if (limit.startsWith("next"))
        host.addBlock(MediaVideo, 1, limitTime, 1, "next");
    else if (limit.startsWith("fixed"))
        host.timeline.setFixedTimeLeght(us(limitTime));
    int announced = 0;
    connect(host.tracks, &QTrackManager::emitSpeedMultiChange, &host.timeline,
            [&] { ++announced; });

    bool done = false;
    const auto doEdit = [&] {
        done = run(edit, block);
    };
    QCOMPARE(after.isEmpty() ? host.noStep(doEdit) : host.oneStep(doEdit), QString());
    QCOMPARE(done, !after.isEmpty());
    QCOMPARE(describe(block), done ? after : before);
    QCOMPARE(announced, done ? 5 : 0);  // the edit, and twice undo and redo
    if (done && limit.isEmpty()) {
        QCOMPARE(host.tracks->getPlayDuration(), endOf(*block));
        QVERIFY(host.view()->horizontalSection() >= host.view()->clacMaxBlackWidth());
    }
}

void SpeedEditTest::partsOfSections()
{
    QMediaBlockChunk *block = addDescribed("1:1 12:6 1:1 | 2 3 3");
    qint64 left = 0;
    qint64 visible = 0;
    qint64 right = 0;
    QVERIFY(filter().getMediaSectionTrimInfo(block, us(1), left, visible, right));
    QCOMPARE((QList{left, visible, right}), (QList{us(1), us(3), us(2)}));
    for (const double time : {-1.0, 0.5, 7.0, 8.0})
        QVERIFY(!filter().getMediaSectionTrimInfo(block, us(time), left, visible, right));
    using Filter = QTLSpeedRateEventFilter;
    QCOMPARE(filter().getMediaValidDuration(block, us(1), us(6), Filter::SectionHiddenLeft), us(1));
    QCOMPARE(filter().getMediaValidDuration(block, us(1), us(6), Filter::SectionHiddenRight),
             us(2));
    QCOMPARE(filter().getMediaValidDuration(block, 0, us(2), Filter::SectionHiddenLeft), 0);
    QVERIFY(filter().getTimeIsCanSpeedEnable(block, us(4)));
    QVERIFY(!filter().getTimeIsCanSpeedEnable(block, us(4) + 1));
}

void SpeedEditTest::sourceTrimsFollow()
{
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *block = addDescribed("10:5 | 0 5 0");
    const auto sourceTrims = [block] {
        return QList{block->getTrimStartTime(), block->getTrimDuration(),
                     block->getTrimRightTime()};
    };
    host.view()->trimBkChunk(block, us(2), true);
    QCOMPARE(describe(block), "10:5 | 1 4 0");
    QCOMPARE(sourceTrims(), (QList{us(2), us(8), us(0)}));
    QVERIFY(filter().initMediaSpeedData(block, us(20)));
    QCOMPARE(sourceTrims(), (QList{us(0.5), us(2), us(0)}));

    // Only a block that shows no source at all counts as showing a little.
    block->setTimes({0, 1000, 0, us(20) - 1000, 0});
    host.tracks->blockMoveOperated(block, BlockRightChanged);
    QCOMPARE(block->getTrimDuration(), 500);

    QMediaBlockChunk unknown;
    unknown.setMediaType(MediaVideo);
    unknown.setBlockDuration(us(1));
    QTest::ignoreMessage(QtWarningMsg,
                         "QTLSpeedRateEventFilter::initMediaSpeedData file Duration is 0!");
    filter().mediaOperatedTrimChange(&unknown, BlockLeftChanged);
    QVERIFY(!unknown.getSpeedRateController()->isInitSpeedRate());
}

// An application makes blocks of its own and puts them on a track.
void SpeedEditTest::blocksOfOthersKeepTheirTrims()
{
    EffectTimeline &host = *m_host;
    for (const char *edit : {"speed 2 2", "total 5 5"}) {
        QMediaBlockChunk *block = host.timeline.creatMediaBlock(us(4), MediaVideo);
        block->setSourceDoration(us(10));
        host.timeline.initMediaChunkTrimInfo(block, us(2), us(4));
        // A copy knows no more than its original.
        QMediaBlockChunk *copy = host.timeline.copyCreateBlockChunk(block);
        copy->setBlockStartTime(us(10));
        for (QMediaBlockChunk *each : {block, copy}) {
            host.timeline.addBlockChunkRefresh(host.track(1), each, true);
            QCOMPARE(host.oneStep([&] { run(edit, each); }), QString());
            QCOMPARE(describe(each), "10:5 | 1 2 2");
        }
        host.select(host.blocks());
        host.deleteSelected();
    }
    // Without a known source there is no speed to compute.
    QMediaBlockChunk *unknown = host.timeline.creatMediaBlock(us(4), MediaVideo);
    host.timeline.addBlockChunkRefresh(host.track(1), unknown, true);
    QCOMPARE(host.noStep([&] { QVERIFY(!run("speed 2 2", unknown)); }), QString());
}

void SpeedEditTest::reversedTwiceIsAsBefore_data()
{
    QTest::addColumn<QString>("before");
    QTest::addColumn<double>("appended");
    QTest::addColumn<QString>("reversed");
    QTest::newRow("trimmed") << "4:2 6:6 | 2 5 1" << 0.0 << "6:6 4:2 | 1 5 2";
    QTest::newRow("trimmed and appended") << "9:9 | 2 10 0" << 3.0 << "9:9 | 0 10 2";
    QTest::newRow("more trimmed than appended") << "6:3 8:8 | 5 7 0" << 1.0 << "8:8 6:3 | 0 7 5";
}

void SpeedEditTest::reversedTwiceIsAsBefore()
{
    QFETCH(QString, before);
    QFETCH(double, appended);
    QTrackView *view = m_host->view();
    view->setRightAppendEnable(true);
    QMediaBlockChunk *block = addDescribed(before);
    block->setBlockRightAppendLeng(us(appended));
    const VXTLMediaTimeInfo times = block->getCurrtTimeInfo();
    const auto sourceTrims = [block] {
        return QList{block->getTrimStartTime(), block->getTrimDuration(),
                     block->getTrimRightTime()};
    };
    const QList<qint64> source = sourceTrims();

    view->setMediaReverse(block, true);
    QTEST(describe(block), "reversed");
    QCOMPARE(sourceTrims(), (QList{source[2], source[1], source[0]}));
    // Shorter and as long as before: nothing hidden comes to light.
    view->trimBkChunk(block, endOf(*block) - us(0.5), false);
    view->trimBkChunk(block, endOf(*block) + us(0.5), false);
    QTEST(describe(block), "reversed");
    view->setMediaReverse(block, false);
    QCOMPARE(describe(block), before);
    QCOMPARE(block->getCurrtTimeInfo(), times);
    QCOMPARE(sourceTrims(), source);
}

void SpeedEditTest::appendedLengthCountsPlayTime()
{
    QTrackView *view = m_host->view();
    view->setRightAppendEnable(true);
    QMediaBlockChunk *block = addDescribed("10:5 | 0 5 0");
    view->trimBkChunk(block, us(8), false);
    QCOMPARE(describe(block), "10:5 | 0 7 0");
    QCOMPARE(block->getBlockRightAppendLeng(), us(2));
    // At another speed the block ends with its media again.
    QCOMPARE(m_host->oneStep([&] { run("speed 1 1", block); }), QString());
    QCOMPARE(describe(block), "10:10 | 0 10 0");
    QCOMPARE(block->getBlockRightAppendLeng(), 0);
    m_host->stack.undo();
    view->trimBkChunk(block, us(5), false);
    QCOMPARE(describe(block), "10:5 | 0 4 1");
    QCOMPARE(block->getBlockRightAppendLeng(), 0);
}

void SpeedEditTest::freezesSelectedBlocks()
{
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *first = host.addBlock(MediaVideo, 1, 2, 4, "first", 1);
    QMediaBlockChunk *second = host.addBlock(MediaVideo, 1, 2, 3, "second");
    QMediaBlockChunk *audio = host.addBlock(MediaAudio, 2, 0, 3, "audio");
    QMediaBlockChunk *text = host.addBlock(MediaText, 3, 0, 4, "text");
    host.timeline.playControl()->setCurrentTime(us(3), false);
    host.select({text});
    QCOMPARE(host.noStep([&] { filter().addSpeedInfoSelected(); }), QString());
    QVERIFY(!text->speedRateControllerIfAny());

    host.select(host.blocks());
    QCOMPARE(host.oneStep([&] { filter().addSpeedInfoSelected(); }), QString());
    QCOMPARE(host.stack.undoText(), "add Speed Info Selected");
    QCOMPARE(describe(first), "2:2 0:5 3:3 | 1 9 0");
    QCOMPARE(describe(second), "3:3 | 0 3 0");
    QCOMPARE(describe(audio), "3:3 0:5 | 0 8 0");

    host.select({});
    int announced = 0;
    const auto counting =
        connect(host.tracks, &QTrackManager::emitBlockSelectChange, this, [&] { ++announced; });
    host.stack.undo();
    disconnect(counting);
    QCOMPARE(host.selected(), (std::vector{first, audio}));
    QVERIFY(announced > 0);
}

void SpeedEditTest::commandsFindTheirBlock()
{
    EffectTimeline &host = *m_host;
    host.addBlock(MediaVideo, 1, 1, 4, "twin");
    QMediaBlockChunk *block = host.addBlock(MediaVideo, 1, 1, 4, "a");
    QCOMPARE(host.oneStep([&] { filter().addSpeedToMedia(block, us(1), false); }), QString());

    QVERIFY(filter().setMediaSpeedDuration(block, 0, us(2)));
    block->setBlockStartTime(us(7));
    host.stack.undo();
    QLoggingCategory::setFilterRules({});
    QTest::ignoreMessage(QtDebugMsg, "------VXTLMediaAddMultiSpeedCommands::redo--no----");
    host.stack.redo();
    QCOMPARE(block->getBlockStartTime(), us(7));
    QCOMPARE(describe(block), "1:2 3:3 | 0 5 0");
    QCOMPARE(describe(host.line("twin")), "4:4 | 0 4 0");
}

void SpeedEditTest::commandsFollowTheirBlockToAnotherRow()
{
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *block = host.addBlock(MediaVideo, 1, 1, 4, "a");
    QMediaBlockChunk *neighbour = host.addBlock(MediaVideo, 2, 1, 2, "b");
    QVERIFY(filter().setMediaSpeedDuration(block, 0, us(2)));
    {
        const UndoPause pause(host.undo);
        host.timeline.trackMoveTo(host.timeline.sourceToSortIndex(1),
                                  host.timeline.sourceToSortIndex(2));
    }
    QCOMPARE(TimelineAccess::rowOfBlock(&host.timeline, block), 2);

    host.stack.undo();
    QCOMPARE(describe(block), "4:4 | 0 4 0");
    QCOMPARE(describe(neighbour), "2:2 | 0 2 0");
    host.stack.redo();
    QCOMPARE(describe(block), "4:2 | 0 2 0");
}

void SpeedEditTest::bridgeGoesWithTheStep()
{
    EffectTimeline &host = *m_host;
    host.addBlock(MediaVideo, 1, 0, 4, "a");
    host.addBlock(MediaVideo, 1, 4, 4, "b");
    QVERIFY(host.dragAndDrop(host.view()->transitionFilter(), host.at(3.9)));
    for (const char *edit : {"play 0 2", "speed 2 2", "total 2 2"}) {
        QVERIFY(host.state().last().contains("to \"b\""));
        QCOMPARE(host.oneStep([&] { run(edit, host.line("a")); }), QString());
        QVERIFY(!host.state().last().startsWith("bridge"));
        host.stack.undo();
    }
}

void SpeedEditTest::nothingWithoutSpeedOrRecording()
{
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *text = host.addBlock(MediaText, 2, 0, 4, "text");
    QMediaBlockChunk *video = host.addBlock(MediaVideo, 1, 0, 4, "video");
    const UndoPause pause(host.undo);
    for (const char *edit : {"cut 1", "freeze 2", "play 0 3", "restore 0", "speed 2 2"}) {
        QVERIFY(!run(edit, text));
        QVERIFY(run(edit, video));
    }
    QVERIFY(!text->speedRateControllerIfAny());
    QCOMPARE(host.stack.count(), 0);
}

void SpeedEditTest::sectionsCoverTheBlock()
{
    EffectTimeline &host = *m_host;
    std::mt19937 random(1);
    for (int round = 0; round < 30; ++round) {
        QMediaBlockChunk *block = host.addBlock(MediaVideo, 1, 0, 3, "a", round % 3, round % 2);
        host.addBlock(MediaText, 1, 2 + round % 7, 1, "next");
        const qint64 source = block->getSourceDuration();
        for (int edits = 1; edits <= 30; ++edits) {
            MediaWalk::editSpeed(host, random);
            qint64 sources = 0;
            qint64 plays = 0;
            for (const SpeedSection &section : SpeedSection::allOf(block)) {
                QVERIFY2(section.playDuration > 0, qPrintable(describe(block)));
                sources += section.sourceDuration;
                plays += section.playDuration;
            }
            const VXTLMediaTimeInfo times = block->getCurrtTimeInfo();
            QCOMPARE(sources, source);
            QVERIFY2(times.duration >= 1000, qPrintable(describe(block)));
            QVERIFY2(times.trimRight >= 0, qPrintable(describe(block)));
            QCOMPARE(times.trimLeft + times.duration + times.trimRight, plays);
        }
        host.select(host.blocks());
        host.deleteSelected();
    }
}

void SpeedEditTest::walk_data()
{
    addSeeds(8);
}

void SpeedEditTest::walk()
{
    QFETCH(unsigned int, seed);
    QCOMPARE(MediaWalk::run(*m_host, seed, MediaWalk::editSpeed), QString());
}

static const RegisterTest<SpeedEditTest> s_registered("asan");

#include "SpeedEditTest.moc"
