#include "BlockEffects.h"
#include "BlockTimes.h"
#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QTLHeadTailDelegate.h"
#include "QTLHeadTailEventFilter.h"
#include "QTLHeadTailManager.h"
#include "QTLPlayControl.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RealInput.h"
#include "RegisterTest.h"

#include <QDialog>
#include <QDrag>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>
#include <QTimer>

using namespace BlockEffects;

namespace {

/// As "in 1 | out* 0.5": names and seconds of head and tail, a star for a selected one.
QString endsOf(const QMediaBlockChunk *block)
{
    QStringList ends;
    for (const bool head : {true, false}) {
        const QEffectHeadTailChunk *effect = headTailOf(block, head);
        ends << (effect ? QString("%1%2 %3")
                              .arg(effect->getVariant().toString(), isSelected(*effect) ? "*" : "")
                              .arg(double(effect->getEffectDuration()) / EffectTimeline::kSecond)
                        : "-");
    }
    return ends.join(" | ");
}

}  // namespace

Q_DECLARE_METATYPE(std::function<void(EffectTimeline &, QMediaBlockChunk *)>)

/// Head and tail effects: dropped, resized, deleted, and following their block.
class HeadTailTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup() { m_host.reset(); }

    void drop_data();
    void drop();
    void dropsThatDoNothing();
    void realMouseDrops();
    void dragIsShown();
    void dragEnds_data();
    void dragEnds();
    void addingReplaces();
    void deleteTakesTheSelected();
    void realMouseResizes();
    void selectedEffectsResizeTogether();
    void resizeEnds_data();
    void resizeEnds();
    void effectsFollowTrims();
    void speedKeepsTheirLengths_data();
    void speedKeepsTheirLengths();
    void effectsLongerThanTheirBlock();
    void longEffectsStretchNoBlock_data();
    void longEffectsStretchNoBlock();

private:
    QMediaBlockChunk *a() const { return m_host->line("a"); }
    QMediaBlockChunk *b() const { return m_host->line("b"); }
    QImage picture() const { return m_host->viewport()->grab().toImage(); }

    std::unique_ptr<EffectTimeline> m_host;
    QTLHeadTailEventFilter *m_filter = nullptr;
};

void HeadTailTest::init()
{
    m_host = std::make_unique<EffectTimeline>();
    m_filter = m_host->view()->headTailFilter();
    m_host->addBlock(MediaVideo, 1, 1, 4, "a");
    m_host->addBlock(MediaVideo, 1, 6, 4, "b");
    m_host->addBlock(MediaText, 2, 1, 4, "text");
    m_host->addBlock(MediaAudio, 2, 6, 4, "sound");
    addHeadTail(*m_host, a(), true, 1, "in");
    addHeadTail(*m_host, a(), false, 0.5, "out");
    addHeadTail(*m_host, b(), true, 1.5, "rise");
    m_host->stack.clear();
}

void HeadTailTest::drop_data()
{
    QTest::addColumn<double>("time");
    QTest::addColumn<double>("duration");
    QTest::addColumn<QString>("name");
    QTest::addColumn<QString>("ends");
    QTest::newRow("new tail") << 8.01 << 1.0 << "b"
                              << "rise 1.5 | dragged* 1";
    QTest::newRow("the middle is a head") << 8.0 << 1.0 << "b"
                                          << "dragged* 1.5 | -";
    QTest::newRow("shortened to the room") << 9.99 << 9.0 << "b"
                                           << "rise 1.5 | dragged* 2.5";
    QTest::newRow("replaces a tail") << 4.0 << 2.0 << "a"
                                     << "in 1 | dragged* 0.5";
}

void HeadTailTest::drop()
{
    QFETCH(double, time);
    QFETCH(double, duration);
    QFETCH(QString, name);
    EffectTimeline &host = *m_host;
    host.dragged.duration = duration;
    host.select({a()});
    const QSignalSpy finished(host.view(), &QTrackView::emitFinishDrop);
    QVERIFY(host.dragEnter(m_filter, host.at(0)));
    QVERIFY(host.dragMove(host.at(4.5)));  // what shortens the preview here must not stick
    QVERIFY(host.dragMove(host.at(time)));
    QCOMPARE(host.oneStep([&] { QVERIFY(host.drop(host.at(time))); }), QString());
    QTEST(endsOf(host.line(name)), "ends");
    QVERIFY(host.selected().empty());
    QCOMPARE(finished.count(), 1);
    host.stack.undo();
    QCOMPARE(m_filter->headTailManager()->getHeadTailSelectCount(), 0);
}

void HeadTailTest::dropsThatDoNothing()
{
    EffectTimeline &host = *m_host;
    host.addBlock(MediaVideo, 3, 1, 4, "locked");
    host.timeline.setRowTrackLocked(host.timeline.sourceToSortIndex(3), true);
    m_filter->changeHeadTailDurtion(headTailOf(b(), true), host.us(4));
    host.dragged.headTailFor = blockMediaType(MediaVideo | MediaAudio);
    for (const QPoint &point :
         {host.at(5), host.at(9), host.at(2, 2), host.at(7, 2), host.at(2, 3)}) {
        host.dragEnter(m_filter, point);
        host.dragMove(host.at(2));
        QVERIFY(host.dragMove(point));
        QCOMPARE(host.noStep([&] { host.drop(point); }), QString());
    }
    QVERIFY(!host.line("text")->effectControllerIfAny());
    host.dragged.headTailFor = MediaPhoto;
    QVERIFY(!host.dragAndDrop(m_filter, host.at(2)));
    host.dragged.headTailFor = MediaText;
    QCOMPARE(host.oneStep([&] { host.dragAndDrop(m_filter, host.at(2, 2)); }), QString());
}

// From the header of the tracks, as a drag from a list on the left would come.
void HeadTailTest::realMouseDrops()
{
    EffectTimeline &host = *m_host;
    RealInput::moveTo(host.viewport(), {-40, host.at(0).y()});
    RealInput::press();
    QTRY_COMPARE(QGuiApplication::mouseButtons(), Qt::LeftButton);
    QDrag drag(&host.timeline);
    drag.setMimeData(new QMimeData);
    drag.mimeData()->setData(m_filter->dragAcceptFormat(), "dragged");
    int x = -40;
    QTimer hand;
    hand.setSingleShot(true);
    connect(&hand, &QTimer::timeout, this, [&] {
        const QEffectHeadTailChunk *preview = m_filter->dragHeadTailChunk();
        if (preview->getParentMediaChunk() == b() && !preview->getIsHeadHeadTail())
            return RealInput::release();
        x = x < 0 ? x + 25 : host.at(9).x() + !(x % 2);
        RealInput::moveTo(host.viewport(), {x, host.at(0).y()});
        hand.start();
    });
    hand.start();
    QCOMPARE(host.oneStep([&] { QCOMPARE(drag.exec(Qt::CopyAction), Qt::CopyAction); }), QString());
    QCOMPARE(endsOf(b()), QString("rise 1.5 | dragged* 1"));
    RealInput::moveTo(&host.timeline, {-20, -20});
}

void HeadTailTest::dragIsShown()
{
    EffectTimeline &host = *m_host;
    const QImage rest = picture();
    host.screenshot("ends-rest");
    const auto isChanged = [&](double time, int row) {
        const QPoint point = host.at(time, row) - QPoint(0, 15);
        return picture().pixel(point) != rest.pixel(point);
    };
    host.dragEnter(m_filter, host.at(0));
    QVERIFY(isChanged(9.6, 1) && isChanged(1.1, 1));
    QVERIFY(!isChanged(9.2, 1) && !isChanged(1.1, 2) && !isChanged(6.1, 2));
    host.dragMove(host.at(9));
    QVERIFY(isChanged(9.2, 1) && !isChanged(8.9, 1));
    host.screenshot("ends-drag");
    host.dragMove(host.at(2));
    QVERIFY(!isChanged(9.2, 1));

    host.view()->horizontalResizeSection(3000);
    host.view()->viewHScrollBar()->setValue(450);
    host.dragMove(host.at(8.1));
    host.screenshot("ends-scrolled");
    host.drop(host.at(8.1));
    QCOMPARE(endsOf(b()), QString("rise 1.5 | dragged* 1"));
}

void HeadTailTest::dragEnds_data()
{
    QTest::addColumn<QString>("how");
    for (const char *how : {"leave", "decline", "delete", "reset", "close"})
        QTest::newRow(how) << how;
}

void HeadTailTest::dragEnds()
{
    QFETCH(QString, how);
    EffectTimeline &host = *m_host;
    host.select({b()});
    const QImage before = picture();
    host.dragged.duration = how == "decline" ? 0 : 1;
    const QPoint point = host.at(9);
    host.dragEnter(m_filter, point);
    QCOMPARE(host.dragMove(point), how != "decline");
    QCOMPARE(picture() == before, how == "decline");

    if (how == "close") {
        QTrackManager *tracks = host.timeline.trackManager(true);
        QMediaBlockChunk *block = b();
        m_host.reset();
        QVERIFY(!block->getEffectController()->getDragHeadTailChunk(false));
        tracks->release();
        return;
    }
    if (how == "delete") {
        host.deleteSelected();
    } else if (how == "reset") {
        host.timeline.recreateRefresh();
    } else {
        host.dragLeave();
        QCOMPARE(picture(), before);
        host.dragEnter(m_filter, point);
    }
    picture();
    QCOMPARE(host.noStep([&] { host.drop(point); }), QString());
    QVERIFY(!m_filter->headTailDelegate()->getShowAcceptDraw());
    QVERIFY(!host.view()->getIsOperating());
}

void HeadTailTest::addingReplaces()
{
    EffectTimeline &host = *m_host;
    QCOMPARE(host.oneStep([&] { addHeadTail(host, a(), true, 2, "new"); }), QString());
    QCOMPARE(endsOf(a()), QString("new 2 | out 0.5"));
    QCOMPARE(headTailOf(a(), true)->getDurationRatio(), 50.0);

    QTLHeadTailManager *manager = m_filter->headTailManager();
    QEffectHeadTailChunk loose;
    QCOMPARE(host.noStep([&] {
        QVERIFY(!manager->addHeadTail(host.line("sound"), &loose));
        QVERIFY(manager->addHeadTail(a(), headTailOf(a(), true)));
        QVERIFY(!manager->addHeadTail(b(), headTailOf(a(), true)));
        loose.setParentMediaChunk(a());
        manager->deleteHeadTail(&loose);
    }),
             QString());
}

void HeadTailTest::deleteTakesTheSelected()
{
    EffectTimeline &host = *m_host;
    QTLHeadTailManager *manager = m_filter->headTailManager();
    QSignalSpy selections(manager, &QTLHeadTailManager::emitHeadTailSelectChange);
    QCOMPARE(host.noStep([&] { host.key(Qt::Key_Delete); }), QString());
    manager->deleteSelectTransChunk();
    QCOMPARE(selections.count(), 0);

    host.click(host.at(4.8));
    host.press(host.at(7), Qt::LeftButton, Qt::ControlModifier);
    host.release(host.at(7), Qt::LeftButton, Qt::ControlModifier);
    host.screenshot("ends-selected");
    QCOMPARE(host.oneStep([&] { host.key(Qt::Key_Delete); }), QString());
    QCOMPARE(endsOf(a()) + ", " + endsOf(b()), QString("in 1 | -, - | -"));
    host.select({a()});
    host.stack.undo();
    QCOMPARE(endsOf(a()) + ", " + endsOf(b()), QString("in 1 | out* 0.5, rise* 1.5 | -"));
    QVERIFY(host.selected().empty());

    connect(manager, &QTLHeadTailManager::emitHeadTailCopyData, this,
            [](QEffectHeadTailChunk *, QVariant &data) { data = data.toString() + " copy"; });
    host.key(Qt::Key_Delete);
    host.stack.undo();
    QCOMPARE(endsOf(b()), QString("rise copy* 1.5 | -"));
}

void HeadTailTest::realMouseResizes()
{
    EffectTimeline &host = *m_host;
    const QPoint grip = gripOf(host, headTailOf(a(), true));
    QCOMPARE(host.oneStep([&] {
        RealInput::moveTo(host.viewport(), grip);
        QTRY_COMPARE(host.viewport()->cursor().shape(), Qt::SplitHCursor);
        RealInput::press();
        for (int step = 1; step <= 10; ++step) {
            RealInput::moveTo(host.viewport(), grip + QPoint(10 * step, 0));
            QTRY_COMPARE(headTailOf(a(), true)->getEffectDuration(), host.us(1 + step / 10.0));
        }
        host.screenshot("ends-resize");
        RealInput::release();
        QTRY_VERIFY(!host.view()->getIsOperating());
    }),
             QString());
    QCOMPARE(endsOf(a()), QString("in* 2 | out 0.5"));
    RealInput::moveTo(&host.timeline, {-20, -20});
}

void HeadTailTest::selectedEffectsResizeTogether()
{
    EffectTimeline &host = *m_host;
    host.click(host.at(7));
    const auto resize = [&](int pixels) {
        const QPoint grip = gripOf(host, headTailOf(a(), false));
        host.dragMouse(grip, grip - QPoint(pixels, 0), 10, Qt::ShiftModifier);
    };
    QCOMPARE(host.oneStep([&] { resize(100); }), QString());
    QCOMPARE(host.oneStep([&] { resize(200); }), QString());
    QCOMPARE(endsOf(a()) + ", " + endsOf(b()), QString("in 1 | out* 3, rise* 4 | -"));
    host.select({a()});
    host.stack.undo();
    QCOMPARE(endsOf(a()) + ", " + endsOf(b()), QString("in 1 | out* 1.5, rise* 2.5 | -"));
    QCOMPARE(float(headTailOf(b(), true)->getDurationRatio()), 62.5f);
    QVERIFY(host.selected().empty());
}

void HeadTailTest::resizeEnds_data()
{
    QTest::addColumn<QString>("how");
    QTest::addColumn<int>("steps");
    QTest::newRow("lost release") << "hover" << 1;
    QTest::newRow("dialog") << "dialog" << 1;
    QTest::newRow("effect deleted") << "delete" << 2;
    QTest::newRow("effect replaced") << "replace" << 2;
    QTest::newRow("track deleted") << "track" << 2;
    QTest::newRow("reset") << "reset" << 0;
}

void HeadTailTest::resizeEnds()
{
    QFETCH(QString, how);
    EffectTimeline &host = *m_host;
    const QStringList before = host.state();
    const QPoint grip = gripOf(host, headTailOf(a(), true));
    host.press(grip);
    host.move(grip + QPoint(50, 0));
    QVERIFY(host.view()->getIsOperating());
    if (how == "hover") {
        host.hover(grip);
    } else if (how == "dialog") {
        QDialog dialog(&host.timeline);
        dialog.setModal(true);
        dialog.show();
    } else if (how == "delete") {
        host.key(Qt::Key_Delete);
    } else if (how == "replace") {
        addHeadTail(host, a(), true, 2, "new");
    } else if (how == "track") {
        host.timeline.removeTrackItemChunk(host.timeline.sourceToSortIndex(1));
    } else {
        host.timeline.recreateRefresh();
        host.stack.clear();
    }
    QVERIFY(!host.view()->getIsOperating());
    QCOMPARE(host.noStep([&] {
        host.move(grip + QPoint(80, 0));
        host.release(grip + QPoint(80, 0));
    }),
             QString());
    QTEST(host.stack.count(), "steps");
    if (how == "reset")
        return;
    const QStringList after = host.state();
    host.stack.setIndex(0);
    QCOMPARE(host.state(), before);
    host.stack.setIndex(host.stack.count());
    QCOMPARE(host.state(), after);
}

void HeadTailTest::effectsFollowTrims()
{
    EffectTimeline &host = *m_host;
    QCOMPARE(host.oneStep([&] { host.dragMouse(host.at(1), host.at(3)); }), QString());
    QCOMPARE(endsOf(a()), QString("in 1 | out 0.5"));
    QCOMPARE(headTailOf(a(), true)->getDurationRatio(), 50.0);

    m_filter->setMediaOperateChangeRatio(true);
    m_filter->setMediaOperateHide(true);
    const QPoint inTail = host.at(4.9) - QPoint(0, 15);
    const QColor shown = host.colorAt(inTail);
    QCOMPARE(host.oneStep([&] {
        host.press(host.at(3));
        host.move(host.at(4));
        QVERIFY(host.colorAt(inTail) != shown);
        host.release(host.at(4));
    }),
             QString());
    QCOMPARE(endsOf(a()), QString("in 0.5 | out 0.25"));
    QCOMPARE(host.colorAt(inTail), shown);
}

void HeadTailTest::speedKeepsTheirLengths_data()
{
    using Filter = QTLSpeedRateEventFilter;
    QTest::addColumn<std::function<void(EffectTimeline &, QMediaBlockChunk *)>>("edit");
    const auto row = [](const char *name,
                        const std::function<void(Filter &, QMediaBlockChunk *)> &edit) {
        QTest::newRow(name) << std::function<void(EffectTimeline &, QMediaBlockChunk *)>(
            [edit](EffectTimeline &host, QMediaBlockChunk *block) {
                edit(*host.view()->speedRateFilter(), block);
            });
    };
    row("of the media", [](Filter &filter, QMediaBlockChunk *block) {
        double speed = 2;
        filter.setMediaFileSpeedRate(block, speed);
    });
    row("by play time", [](Filter &filter, QMediaBlockChunk *block) {
        qint64 playTime = EffectTimeline::us(2);
        filter.changeMediaSpeed(block, playTime);
    });
    row("of a section", [](Filter &filter, QMediaBlockChunk *block) {
        filter.setMediaSpeedDuration(block, 0, EffectTimeline::us(2));
    });
    row("freeze frame", [](Filter &filter, QMediaBlockChunk *block) {
        filter.addSpeedToMedia(block, EffectTimeline::us(2), true);
    });
}

/// What follows the length of its block starts from there at the next trim.
void HeadTailTest::speedKeepsTheirLengths()
{
    using Edit = std::function<void(EffectTimeline &, QMediaBlockChunk *)>;
    QFETCH(Edit, edit);
    EffectTimeline &host = *m_host;
    m_filter->setMediaOperateChangeRatio(true);
    const auto halve = [&host] {
        const QMediaBlockChunk *block = host.line("a");
        host.view()->trimBkChunk(host.line("a"),
                                 block->getBlockStartTime() + block->getBlockDuration() / 2, false);
    };
    QCOMPARE(host.oneStep([&] { edit(host, a()); }), QString());
    QCOMPARE(endsOf(a()), QString("in 1 | out 0.5"));
    halve();
    QCOMPARE(endsOf(a()), QString("in 0.5 | out 0.25"));
    host.stack.setIndex(0);
    halve();
    QCOMPARE(endsOf(a()), QString("in 0.5 | out 0.25"));
}

// Both parts of a split keep the effects, however short they are.
void HeadTailTest::effectsLongerThanTheirBlock()
{
    EffectTimeline &host = *m_host;
    const QPoint beside = host.at(4) - QPoint(0, 15);
    const QColor plain = host.colorAt(beside);
    host.select({a()});
    QCOMPARE(host.oneStep([&] { host.split(4.2); }), QString());
    QMediaBlockChunk *right = host.selected().front();
    QCOMPARE(endsOf(right), QString("in 1 | out 0.5"));
    host.screenshot("ends-split");
    QVERIFY(host.colorAt(beside) != plain);
    QCOMPARE(host.colorAt(host.at(5.1)), host.colorAt(host.at(5.5)));

    // No room is left for the tail.
    m_filter->changeHeadTailCheck(headTailOf(right, false), kCheckSelected);
    const QPoint grip = gripOf(host, headTailOf(b(), true));
    host.dragMouse(grip, grip + QPoint(10, 0), 1, Qt::ShiftModifier);
    QCOMPARE(headTailOf(right, false)->getEffectDuration(), qint64(1));
}

void HeadTailTest::longEffectsStretchNoBlock_data()
{
    using Edit = std::function<void(EffectTimeline &, QMediaBlockChunk *)>;
    QTest::addColumn<Edit>("shorten");
    const auto speedUp = [](EffectTimeline &host, QMediaBlockChunk *block) {
        double speed = 8;
        host.view()->speedRateFilter()->setMediaFileSpeedRate(block, speed);
    };
    const auto shortenTotal = [](EffectTimeline &host, QMediaBlockChunk *block) {
        qint64 total = host.us(0.5);
        host.view()->speedRateFilter()->changeMediaSpeed(block, total);
    };
    const auto setSpeed = [](EffectTimeline &host, QMediaBlockChunk *block) {
        unsigned int speed = 8000;
        host.view()->changeBkChunkSpeed(block, speed);
    };
    const auto trimToPlayHead = [](EffectTimeline &host, QMediaBlockChunk *) {
        host.timeline.playControl()->setCurrentTime(host.us(4.5), false);
        host.view()->trimBlockChunkToPlayhead(true);
        host.view()->trimBlockChunkToPlayhead(false);
    };
    QTest::newRow("start") << Edit([](EffectTimeline &host, QMediaBlockChunk *block) {
        host.view()->trimBkChunk(block, host.us(4.5), true);
    });
    QTest::newRow("end") << Edit([](EffectTimeline &host, QMediaBlockChunk *block) {
        host.view()->trimBkChunk(block, host.us(4.5), false);
    });
    QTest::newRow("end by mouse") << Edit([](EffectTimeline &host, QMediaBlockChunk *) {
        host.press(host.at(4.99));
        host.move(host.at(4.8));
        host.move(host.at(4.99));
        host.release(host.at(4.99));
    });
    QTest::newRow("play head") << Edit(trimToPlayHead);
    QTest::newRow("duration") << Edit([](EffectTimeline &host, QMediaBlockChunk *block) {
        host.view()->changeBkChunkDuration(block, host.us(0.5));
    });
    QTest::newRow("speed") << Edit(speedUp);
    QTest::newRow("speed by duration") << Edit(shortenTotal);
    QTest::newRow("speed of the block") << Edit(setSpeed);
}

// Their 1.5 s would take the right part of 0.8 s past its media, or over the left part.
void HeadTailTest::longEffectsStretchNoBlock()
{
    QFETCH(std::function<void(EffectTimeline &, QMediaBlockChunk *)>, shorten);
    EffectTimeline &host = *m_host;
    host.select({a()});
    host.split(4.2);
    QMediaBlockChunk *right = host.selected().front();
    const QStringList before = host.state();
    shorten(host, right);
    QCOMPARE(host.state(), before);
    // Nor does a minimum that a higher speed has undercut.
    right->getEffectController()->releaseDatas();
    right->setMinimumDuration(host.us(2));
    const QStringList plain = host.state();
    shorten(host, right);
    QCOMPARE(host.state(), plain);
}

static const RegisterTest<HeadTailTest> s_registered("asan");

#include "HeadTailTest.moc"
