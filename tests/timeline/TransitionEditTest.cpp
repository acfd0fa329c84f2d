#include "BlockTimes.h"
#include "QTLPlayControl.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTLTransitionEventFilter.h"
#include "QTLTransitionManager.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RegisterTest.h"
#include "TransitionEdits.h"
#include "TransitionLinks.h"
#include "UndoPause.h"

#include <QTest>

namespace {

using Bridge = QTransitionBridgeChunk;
using Edit = std::function<void(EffectTimeline &)>;

}  // namespace

Q_DECLARE_METATYPE(Edit)

/// What the manager, the edits of bridges and the edits of blocks do to transitions. The blocks "a"
/// and "b" touch at 5 s and are 4 s long.
class TransitionEditTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();

    void sidesShareTheirDuration();
    void removalClearsBothEnds_data();
    void removalClearsBothEnds();
    void descriptionsNeedRoom();
    void modes_data();
    void modes();
    void refusedModeLeavesNothing();
    void durations();
    void blockEdits_data();
    void blockEdits();
    void overlappingBlocksPart_data();
    void overlappingBlocksPart();
    void unrecordedSpeedPartsBlocks();
    void pasteKeepsBridgesApart();
    void pasteLeavesNoNotes();
    void undoWithoutItsBlockListsNothing();
    void payloadIsCopiedByTheApplication();
    void blocksOutliveTheTimeline();

private:
    QMediaBlockChunk *block(const QString &name) const { return m_host->line(name); }
    void paste(const std::vector<QMediaBlockChunk *> &blocks, double time);

    std::unique_ptr<EffectTimeline> m_host;
    std::unique_ptr<TransitionEdits> m_edits;
};

void TransitionEditTest::init()
{
    m_host = std::make_unique<EffectTimeline>();
    m_edits = std::make_unique<TransitionEdits>(*m_host);
    m_host->addBlock(MediaVideo, 1, 1, 4, "a");
    m_host->addBlock(MediaVideo, 1, 5, 4, "b");
}

void TransitionEditTest::cleanup()
{
    const QString faults = m_host ? m_edits->faults() : QString();
    m_host.reset();
    QCOMPARE(faults, QString());
}

void TransitionEditTest::paste(const std::vector<QMediaBlockChunk *> &blocks, double time)
{
    m_host->select(blocks);
    m_host->view()->copyBlockChunk();
    m_host->timeline.playControl()->setCurrentTime(m_host->us(time), false);
    QCOMPARE(m_host->oneStep([&] { m_host->view()->pasteBlockChunk(); }), QString());
}

void TransitionEditTest::sidesShareTheirDuration()
{
    QTLTransitionManager &manager = m_edits->manager;
    QMediaBlockChunk *text = m_host->addBlock(MediaText, 1, 9, 2, "text");
    QVERIFY(!manager.addTransitionToMedia(text, 5000, 0, true));
    QVERIFY(!text->transitionControllerIfAny());

    QTransitionBlockChunk *tail = manager.addTransitionToMedia(block("a"), 1000000, 0, false);
    Bridge *bridge = manager.addTransitionBridge(tail);
    QCOMPARE(manager.findBridgeForId(tail->getBridgeId()), bridge);
    std::vector<QTransitionBlockChunk *> changed;
    connect(&manager, &QTLTransitionManager::emitTransDurtionChange, this,
            [&](QTransitionBlockChunk *side) { changed.push_back(side); });
    QTransitionBlockChunk *head = manager.addTransitionToMedia(block("b"), 2000000, 0, true);
    QVERIFY(manager.addTransToBridge(bridge, head));
    QCOMPARE(m_edits->layout(), "a 2|2 b");
    QCOMPARE(changed, std::vector{tail});
    QVERIFY(!manager.retrieveDeleteBridge(bridge));

    manager.changeTransDuration(head, 999);
    QCOMPARE(m_edits->layout(), "a 0.001|0.001 b");
    manager.deleteTransition(tail, true);
    QCOMPARE(m_edits->layout(), "|0.001 b");
    QCOMPARE(head->getBridgeDuration(), 0);
}

void TransitionEditTest::removalClearsBothEnds_data()
{
    QTest::addColumn<Edit>("remove");
    QTest::addColumn<bool>("sidesStay");
    const auto row = [](const char *name, bool sidesStay, auto remove) {
        QTest::newRow(name) << Edit([remove](EffectTimeline &host) {
            const TransitionEdits edits(host);
            remove(edits.manager, edits.bridges().front());
        }) << sidesStay;
    };
    using Manager = QTLTransitionManager;
    row("bridge", false, [](Manager &m, Bridge *b) { m.deleteTransBridge(b, false); });
    row("block", false,
        [](Manager &m, Bridge *b) { m.releaseMediaBridge(blockOf(sideOf(b, true))); });
    row("side by side", false, [](Manager &m, Bridge *b) {
        m.removeTransChunk(sideOf(b, true), true);
        m.removeTranstion(blockOf(sideOf(b, false)), false, true);
    });
    row("all", false, [](Manager &m, Bridge *) { m.releaseAllTransition(); });
    row("only the bridge", true, [](Manager &m, Bridge *b) { m.deleteBridge(b); });
    row("only the bridges", true, [](Manager &m, Bridge *) { m.releaseBridge(); });
}

void TransitionEditTest::removalClearsBothEnds()
{
    QFETCH(Edit, remove);
    QFETCH(bool, sidesStay);
    m_edits->add(block("a"), false, 1, true)->SetCheck(kCheckSelected);
    for (QMediaBlockChunk *each : m_host->blocks())
        each->getTransitionController()->setSupportTransition(TL::SupportNever);
    int announced = 0;
    connect(&m_edits->manager, &QTLTransitionManager::emitDeleteBridge, this,
            [&](Bridge *bridge) { announced += firstSideOf(bridge) ? 1 : 100; });

    remove(*m_host);
    QCOMPARE(announced, 1);
    QCOMPARE(m_edits->layout(), "");
    QCOMPARE(m_edits->manager.getTransChunkSelectCount(), 0);
    for (const auto *side : {transitionOf(block("a"), false), transitionOf(block("b"), true)}) {
        QCOMPARE(side != nullptr, sidesStay);
        QVERIFY(!bridgeOf(side));
    }
    // One that has lost its bridge goes with its block, the other with the timeline.
    m_host->select({block("a")});
    m_host->deleteSelected();
    m_host.reset();
}

void TransitionEditTest::descriptionsNeedRoom()
{
    TransitionEdits &edits = *m_edits;
    QCOMPARE(m_host->oneStep([&] { edits.add(block("b"), false, 3.5, false); }), QString());
    QCOMPARE(m_host->oneStep([&] { edits.add(block("a"), false, 2, true); }), QString());
    QCOMPARE(edits.layout(), "a 0.5|0.5 b, b 3.5|");
    QCOMPARE(m_host->oneStep([&] { edits.add(block("b"), true, 9, false); }), QString());
    QCOMPARE(m_host->oneStep([&] { edits.add(block("a"), true, 9, false); }), QString());
    QCOMPARE(edits.layout(), "|4 a, |0.5 b, b 3.5|");
    QCOMPARE(m_host->noStep([&] {
        QVERIFY(!edits.add(block("a"), false, 1, false));  // no room
        QVERIFY(!edits.add(block("b"), true, 1, true));    // none at the neighbour
        QVERIFY(!edits.add(block("a"), true, 1, true));    // no neighbour
        QVERIFY(!edits.add(block("b"), true, 0, false));
    }),
             QString());
}

void TransitionEditTest::modes_data()
{
    QTest::addColumn<QList<double>>("sides");  // head and tail of "a" and of "b"; below 0: shared
    QTest::addColumn<bool>("ofTail");          // the bridge of "a", not that of "b"
    QTest::addColumn<int>("mode");
    QTest::addColumn<QString>("layout");
    const auto row = [](const char *name, const QList<double> &sides, bool ofTail, int mode,
                        const QString &layout) {
        QTest::newRow(name) << sides << ofTail << mode << layout;
    };
    row("both to left", {0, -1, 0, 0}, true, Bridge::TM_Prefix, "a 2|");
    row("both to right", {0, -1, 0, 0}, true, Bridge::TM_Postfix, "|2 b");
    row("left to both", {0, 1, 0, 0}, true, Bridge::TM_Overlap, "a 0.5|0.5 b");
    row("right to both", {0, 0, 3, 0}, false, Bridge::TM_Overlap, "a 1.5|1.5 b");
    row("left to right", {0, 1, 0, 0}, true, Bridge::TM_Postfix, "|1 b");
    row("little room", {2.5, -1, 0, 0}, true, Bridge::TM_Prefix, "|2.5 a, a 1.5|");
    row("little room for both", {0, 3, 0, 3}, true, Bridge::TM_Overlap, "a 1|1 b, b 3|");
    row("takes another's only side", {0, 1, 2, 0}, false, Bridge::TM_Prefix, "a 2|");
    row("both, over another", {0, 1, 2, 0}, true, Bridge::TM_Overlap, "a 0.5|0.5 b");
}

void TransitionEditTest::modes()
{
    QFETCH(QList<double>, sides);
    QFETCH(bool, ofTail);
    QFETCH(int, mode);
    for (int i = 0; i < sides.size(); ++i)
        m_edits->add(block(i < 2 ? "a" : "b"), i % 2 == 0, qAbs(sides[i]), sides[i] < 0,
                     QString::number(i));
    Bridge *bridge = bridgeOf(transitionOf(block(ofTail ? "a" : "b"), !ofTail));
    std::vector<Bridge *> announced;
    connect(&m_edits->filter, &QTLTransitionEventFilter::emitBrigdeModeChanged, this,
            [&](Bridge *changed) { announced.push_back(changed); });
    QVERIFY(m_edits->filter.changeBrigdeModeEnable(bridge));
    QCOMPARE(m_host->oneStep([&] {
        QVERIFY(m_edits->filter.changeBrigdeMode(bridge, Bridge::TransitionMode(mode)));
    }),
             QString());
    QTEST(m_edits->layout(), "layout");
    QCOMPARE(announced, std::vector{bridge});
}

void TransitionEditTest::refusedModeLeavesNothing()
{
    QTLTransitionEventFilter &filter = m_edits->filter;
    Bridge *atFreeEnd = m_edits->add(block("b"), false, 3.999, false);
    Bridge *withoutRoom = m_edits->add(block("a"), false, 1, false);
    m_edits->add(block("a"), true, 1, false);
    m_host->stack.undo();  // an empty step would cost this one
    int announced = 0;
    connect(&filter, &QTLTransitionEventFilter::emitBrigdeModeChanged, this, [&] { ++announced; });
    QVERIFY(!filter.changeBrigdeModeEnable(atFreeEnd));
    for (Bridge *bridge : {atFreeEnd, withoutRoom}) {
        for (const auto mode :
             {Bridge::TM_None, Bridge::TM_Overlap, Bridge::TM_Prefix, Bridge::TM_Postfix})
            QCOMPARE(m_host->noStep([&] { QVERIFY(!filter.changeBrigdeMode(bridge, mode)); }),
                     QString());
    }
    QCOMPARE(announced, 0);
}

void TransitionEditTest::durations()
{
    const auto change = [this](size_t index, qint64 total) {
        return m_edits->filter.changeBridgeDuration(m_edits->bridges()[index], total);
    };
    m_edits->add(block("a"), false, 1, true);
    m_edits->add(block("b"), false, 2, false);
    QCOMPARE(m_host->oneStep([&] { QCOMPARE(change(0, 3000000), 3000000); }), QString());
    QCOMPARE(m_edits->layout(), "a 1.5|1.5 b, b 2|");
    QCOMPARE(m_host->oneStep([&] { QCOMPARE(change(0, 7000000), 4000000); }), QString());
    QCOMPARE(m_host->noStep([&] { QCOMPARE(change(0, 7000000), 4000000); }), QString());
    QCOMPARE(m_host->oneStep([&] { QCOMPARE(change(1, 1), 1000); }), QString());
    transitionOf(block("b"), true)->setMaximumDuration(2500000);
    QCOMPARE(m_host->oneStep([&] { change(0, 7000000); }), QString());
    QCOMPARE(m_edits->layout(), "a 2.5|2.5 b, b 0.001|");
}

void TransitionEditTest::blockEdits_data()
{
    QTest::addColumn<Edit>("edit");
    QTest::addColumn<QString>("layout");
    const auto row = [](const char *name, const Edit &edit, const QString &layout) {
        QTest::newRow(name) << edit << layout;
    };
    const auto drag = [](double from, double to, int toRow = 1) {
        return [=](EffectTimeline &host) {
            const QPoint aboveBand(0, -30);
            host.dragMouse(host.at(from) + aboveBand, host.at(to, toRow) + aboveBand);
        };
    };
    const auto split = [](const char *name, double time) {
        return [=](EffectTimeline &host) {
            host.select({host.line(name)});
            host.timeline.playControl()->setCurrentTime(host.us(time), false);
            host.view()->cutApartSelectChunk();
        };
    };
    const QString apart = "|1 a, b 1|";
    row("left moves away", drag(3, 2.5), apart);
    row("right moves away", drag(7, 8), apart);
    row("left changes its row", drag(3, 3, 2), apart);
    row("right changes its row", drag(7, 7, 3), apart);
    row("left is trimmed by mouse", drag(4.99, 4), apart);
    row("right is trimmed by mouse", drag(5, 6), apart);
    row("the far end is trimmed", drag(8.99, 8), "|1 a, a 0.5|0.5 b, b 1|");
    row(
        "left is trimmed",
        [](EffectTimeline &host) { host.view()->trimBkChunk(host.line("a"), host.us(4), false); },
        apart);
    row(
        "right is trimmed",
        [](EffectTimeline &host) { host.view()->trimBkChunk(host.line("b"), host.us(6), true); },
        apart);
    row(
        "left is sped up",
        [](EffectTimeline &host) {
            host.view()->speedRateFilter()->setMediaSpeedDuration(host.line("a"), host.us(1),
                                                                  host.us(2));
        },
        apart);
    row(
        "left gets a speed of its own",
        [](EffectTimeline &host) {
            double speed = 2;
            host.view()->speedRateFilter()->setMediaFileSpeedRate(host.line("a"), speed);
        },
        apart);
    row(
        "both move",
        [=](EffectTimeline &host) {
            host.select(host.blocks());
            drag(3, 4, 2)(host);
        },
        "|1 a, a 0.5|0.5 b, b 1|");
    row(
        "a copy is dragged",
        [=](EffectTimeline &host) {
            host.view()->setBlockOperateMode(QTrackView::OperateCopies);
            drag(7, 8)(host);
        },
        apart);
    row(
        "right is deleted",
        [](EffectTimeline &host) {
            host.select({host.line("b")});
            host.deleteSelected();
        },
        "|1 a");
    row(
        "the track is deleted",
        [](EffectTimeline &host) {
            host.timeline.removeTrackItemChunk(host.timeline.sourceToSortIndex(1));
        },
        "");
    row("split between the transitions", split("a", 3), "|1 a, a 0.5|0.5 b, b 1|");
    row("split in a shared head", split("b", 5.25), "|1 a, a 0.25|0.25 b, b 1|");
    row("split in a shared tail", split("a", 4.75), "|1 a, a 0.25|0.25 b, b 1|");
    row("split in a single tail", split("b", 8.5), "|1 a, a 0.5|0.5 b, b 0.5|");

    const auto dropOnJoin = [](bool asFile, QTrackView::BlockOperateMode mode) {
        return [=](EffectTimeline &host) {
            host.view()->setBlockOperateMode(mode);
            host.track(1)->setIsMainTrack(true);
            host.track(1)->setMainTrackAttribute(2);  // kept packed
            host.dropVideo(host.at(5), asFile);
        };
    };
    row("a file is dropped between", dropOnJoin(true, QTrackView::OperateBlocks), apart);
    row("a block is dropped between", dropOnJoin(false, QTrackView::OperateBlocks), apart);
    row("a copy is dropped between", dropOnJoin(false, QTrackView::OperateCopies), apart);

    // What the blocks have stays theirs.
    const auto withoutPolicy = [](const Edit &edit) {
        return [=](EffectTimeline &host) {
            for (const QMediaBlockChunk *block : host.blocks())
                block->transitionControllerIfAny()->setSupportTransition(TL::SupportNever);
            edit(host);
        };
    };
    row("left takes none any more and is split", withoutPolicy(split("a", 3)),
        "|1 a, a 0.5|0.5 b, b 1|");
    row("left takes none any more and is deleted", withoutPolicy([](EffectTimeline &host) {
            host.select({host.line("a")});
            host.deleteSelected();
        }),
        "b 1|");
}

void TransitionEditTest::blockEdits()
{
    QFETCH(Edit, edit);
    m_edits->add(block("a"), true, 1, false, "in");
    m_edits->add(block("a"), false, 0.5, true, "between");
    m_edits->add(block("b"), false, 1, false, "out");
    QCOMPARE(m_host->oneStep([&] { edit(*m_host); }), QString());
    QTEST(m_edits->layout(), "layout");
}

void TransitionEditTest::overlappingBlocksPart_data()
{
    QTest::addColumn<Edit>("edit");
    QTest::newRow("a gap is closed") << Edit([](EffectTimeline &host) {
        host.select({host.line("over a")});
        host.rippleDeleteSelected();
    });
    QTest::newRow("a block gets shorter") << Edit([](EffectTimeline &host) {
        host.view()->changeBkChunkDuration(host.line("over a"), host.us(0.5));
    });
    QTest::newRow("the track is packed") << Edit([](EffectTimeline &host) {
        host.track(1)->setIsMainTrack(true);
        host.track(1)->setMainTrackAttribute(2);
        host.click(host.at(12));
    });
}

// A block over "a" moves only "b".
void TransitionEditTest::overlappingBlocksPart()
{
    QFETCH(Edit, edit);
    m_edits->add(block("a"), false, 0.5, true);
    m_host->addBlock(MediaVideo, 1, 2, 1, "over a");
    QCOMPARE(m_host->oneStep([&] { edit(*m_host); }), QString());
    QCOMPARE(m_edits->layout(), QString());
}

void TransitionEditTest::unrecordedSpeedPartsBlocks()
{
    m_edits->add(block("a"), false, 0.5, true);
    m_edits->add(block("b"), false, 1, false);
    m_host->stack.undo();
    unsigned int speed = 2000;
    QVERIFY(m_host->view()->changeBkChunkSpeed(block("a"), speed));
    QCOMPARE(m_edits->layout(), QString());
    m_host->click(m_host->at(12));
    QVERIFY(m_host->stack.canRedo());
}

void TransitionEditTest::pasteKeepsBridgesApart()
{
    // The block in the middle is copied first, and begins a bridge at each end.
    m_host->addBlock(MediaVideo, 1, 0, 1, "first");
    m_edits->add(block("a"), true, 0.25, true, "one");
    m_edits->add(block("a"), false, 1, true, "two");
    m_edits->add(block("b"), false, 2, false, "three");
    m_host->select(m_host->blocks());
    for (const auto &[name, head] : {std::pair("a", true), {"a", false}})
        m_edits->manager.copySelectBlockChunkTrans(transitionOf(block(name), head));
    const auto *copy = m_edits->manager.copySelectBlockChunkTrans(transitionOf(block("b"), true));
    QCOMPARE(durationOf(partnerOf(copy)), 1000000);
    QCOMPARE(durationOf(sideOf(m_edits->manager.findCopyBridgeForId(qint64(block("a"))), true)),
             250000);

    const QString original = m_edits->layout();
    paste(m_host->blocks(), 10);
    QCOMPARE(m_edits->layout(), original + ", " + original);
    QStringList names;
    for (const Bridge *bridge : m_edits->bridges())
        names << bridge->getVariant().toString();
    QCOMPARE(names.join(' '), "one two three one two three");

    paste({block("b")}, 20);  // a shared bridge needs both of its blocks
    QCOMPARE(m_edits->layout(), original + ", " + original + ", b 2|");
}

void TransitionEditTest::pasteLeavesNoNotes()
{
    m_edits->add(block("a"), false, 1, true);
    m_host->timeline.setFixedTimeLeght(m_host->us(14));  // "b" does not fit
    paste(m_host->blocks(), 10);
    QCOMPARE(m_host->blocks().size(), 3u);
    m_host->stack.undo();
    m_host->view()->pasteBlockChunk();
    QCOMPARE(m_edits->layout(), "a 1|1 b");
    QCOMPARE(m_edits->faults(), QString());
}

void TransitionEditTest::undoWithoutItsBlockListsNothing()
{
    m_edits->filter.changeBrigdeMode(m_edits->add(block("a"), false, 1, false), Bridge::TM_Postfix);
    {
        const UndoPause pause(m_host->undo);
        m_host->select(m_host->blocks());
        m_host->deleteSelected();
    }
    for (const int place : {1, 0, 1, 2}) {
        m_host->stack.setIndex(place);
        QCOMPARE(m_edits->layout(), "");
    }
}

void TransitionEditTest::payloadIsCopiedByTheApplication()
{
    connect(&m_edits->manager, &QTLTransitionManager::emitTransitionBridgeCopyData, this,
            [](Bridge *, QVariant &payload) { payload = payload.toString() + " copied"; });
    m_edits->add(block("b"), false, 1, false, "data")->SetCheck(kCheckSelected);
    m_host->key(Qt::Key_Delete);
    QCOMPARE(m_edits->layout(), "");
    m_host->stack.undo();
    QCOMPARE(m_edits->manager.getTransitionSelected()->getVariant().toString(), "data copied");
}

void TransitionEditTest::blocksOutliveTheTimeline()
{
    m_edits->add(block("a"), false, 1, true);
    m_host->dragEnter(&m_edits->filter, m_host->at(2));
    m_host->dragMove(m_host->at(2));
    const QTLTransitionController *own = block("a")->transitionControllerIfAny();
    QVERIFY(own->getDragTransition(true));
    QTrackManager *tracks = m_host->timeline.trackManager(true);
    m_host.reset();
    const bool linked = own->getTransition(false) || own->getDragTransition(true);
    tracks->release();
    QVERIFY(!linked);
}

static const RegisterTest<TransitionEditTest> s_registered("asan");

#include "TransitionEditTest.moc"
