#include "EffectTimeline.h"
#include "QAuxiliaryLineDelegate.h"
#include "QBlockTipsWgt.h"
#include "QMediaBlockChunk.h"
#include "QTLMediaSignDelegate.h"
#include "QTLMediaSignEventFilter.h"
#include "QTLPlayControl.h"
#include "QTimeSignView.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RealInput.h"
#include "RegisterTest.h"

#include <QApplication>
#include <QMenu>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

namespace {

constexpr auto us = &EffectTimeline::us;
const QColor kTagBlue(0, 127, 227);

QTimeSignInfo marker(double seconds, const QString &title = {}, const QString &note = {})
{
    return {title, us(seconds), note};
}

}  // namespace

/// The markers on blocks. Block "a" lies from 2 to 8 s and begins at 1 s of its media, where its
/// marker is at 3 s: at 4 s of the timeline.
class BlockMarkerTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();

    void editsAreUndone();
    void refusalsLeaveNoStep();
    void equalTimesAreToldApart();
    void playHeadIsMarked();
    void onlyVisibleTagsAreHit();
    void dragSnaps_data();
    void dragSnaps();
    void dragIsInterrupted_data();
    void dragIsInterrupted();
    void menuPressIsForgotten();
    void realMouseDragsAndEdits();
    void realMenuDeletesAndClears();
    void tagsAreDrawn();

private:
    QTLMediaSignEventFilter *filter() const { return m_host->view()->mediaSignFilter(); }
    QMediaBlockChunk *a() const { return m_host->line("a"); }
    qint64 playTime() const { return m_host->timeline.playControl()->playTime(); }
    /// On the tag of a marker at that time of the timeline.
    QPoint tag(double seconds) const { return {m_host->at(seconds).x(), m_top + 5}; }
    void chooseInMenu(const QPoint &place, const QString &entry);

    std::unique_ptr<EffectTimeline> m_host;
    int m_top = 0;
};

void BlockMarkerTest::init()
{
    m_host = std::make_unique<EffectTimeline>();
    m_top = m_host->rectOf(m_host->addBlock(MediaVideo, 1, 2, 6, "a", 1, 1)).top();
    m_host->addBlock(MediaText, 2, 5, 9, "b");
    filter()->addMediaSign(a(), marker(3, "Scene", "The door opens"));
    m_host->stack.clear();
}

void BlockMarkerTest::cleanup()
{
    m_host.reset();
}

void BlockMarkerTest::editsAreUndone()
{
    EffectTimeline &host = *m_host;
    const std::function<void()> edits[] = {
        [&] { filter()->addMediaSign(a(), us(5)); },
        [&] { filter()->addMediaSign(host.line("b"), marker(1, "title", "note")); },
        [&] { filter()->changeMediaSignInfo(a(), filter()->at(a(), 0), marker(2, "new", "too")); },
        [&] { QVERIFY(filter()->removeMediaSign(a(), us(2))); },
        [&] { filter()->clear(); },
    };
    for (const auto &edit : edits)
        QCOMPARE(host.oneStep(edit), QString());
    QVERIFY(!filter()->at(a(), 0) && !filter()->at(host.line("b"), 0));

    // The block is found although it has moved without a record.
    a()->setBlockStartTime(us(3));
    host.stack.undo();
    QCOMPARE(filter()->indexOf(a(), us(5)), 0);
}

void BlockMarkerTest::refusalsLeaveNoStep()
{
    QTimeSignInfo *sign = filter()->at(a(), 0);
    QMediaBlockChunk *other = m_host->line("b");
    const auto refused = [&] {
        QVERIFY(!filter()->addMediaSign(a(), qint64(-1)));
        QVERIFY(!filter()->addMediaSign(nullptr, us(1)));
        QVERIFY(!filter()->removeMediaSign(a(), us(4)));
        QVERIFY(!filter()->removeMediaSign(other, sign));
        filter()->changeMediaSignInfo(other, sign, marker(4));
        filter()->changeMediaSignInfo(a(), sign, marker(-1));
        filter()->changeMediaSignInfo(a(), sign, marker(3, "Scene", "The door opens"));
    };
    QCOMPARE(m_host->noStep(refused), QString());
    QVERIFY(!other->signControllerIfAny());
    QCOMPARE(filter()->convertMediaTime(nullptr, 0), -1);
}

void BlockMarkerTest::equalTimesAreToldApart()
{
    const auto second = [&] {
        return filter()->at(a(), 1);
    };
    const std::function<void()> edits[] = {
        [&] { filter()->addMediaSign(a(), marker(3, "second")); },
        [&] { filter()->changeMediaSignInfo(a(), second(), marker(3, "renamed")); },
        [&] { filter()->removeMediaSign(a(), second()); },
    };
    for (const auto &edit : edits)
        QCOMPARE(m_host->oneStep(edit), QString());
    QCOMPARE(filter()->at(a(), 0)->title, QString("Scene"));
}

void BlockMarkerTest::playHeadIsMarked()
{
    EffectTimeline &host = *m_host;
    QTimeSignInfo *sign = nullptr;
    host.timeline.playControl()->setCurrentTime(us(6));
    QCOMPARE(filter()->addMediaSignOnPlayTime(&sign), -1);
    host.select(host.blocks());
    QCOMPARE(filter()->addMediaSignOnPlayTime(&sign), -1);
    QVERIFY(!sign);

    host.select({a()});
    QCOMPARE(filter()->addMediaSignOnPlayTime(&sign), 1);
    QCOMPARE(sign->time, us(5));
    QTimeSignInfo *again = nullptr;
    QCOMPARE(filter()->addMediaSignOnPlayTime(&again), 0);
    QCOMPARE(again, sign);

    // "a" is marked there already, and its end is no longer inside it.
    host.select(host.blocks());
    for (const int seconds : {6, 8}) {
        host.timeline.playControl()->setCurrentTime(us(seconds));
        QCOMPARE(host.oneStep([&] { filter()->addSignForPlayTime(); }), QString());
        QVERIFY(filter()->indexOf(host.line("b"), us(seconds - 5)) >= 0);
    }
}

void BlockMarkerTest::onlyVisibleTagsAreHit()
{
    const auto isHit = [&](int x, int belowTop) {
        QMediaBlockChunk *block = nullptr;
        return filter()->fineOpearteSign({x, m_top + belowTop}, &block) && block == a();
    };
    QVERIFY(isHit(394, 1) && isHit(405, 14));
    QVERIFY(!isHit(393, 5) && !isHit(406, 5) && !isHit(400, 0) && !isHit(400, 15));
    filter()->addMediaSign(a(), us(1));
    QVERIFY(isHit(200, 5) && !isHit(199, 5));
    m_host->timeline.setRowTrackLocked(m_host->timeline.sourceToSortIndex(1), true);
    QVERIFY(!isHit(400, 5));
}

void BlockMarkerTest::dragSnaps_data()
{
    QTest::addColumn<double>("mouse");
    QTest::addColumn<bool>("magnet");
    QTest::addColumn<bool>("ctrl");
    QTest::addColumn<double>("lands");
    QTest::newRow("3 px before an edge") << 4.97 << true << false << 5.0;
    QTest::newRow("4 px behind it") << 5.04 << true << false << 5.0;
    QTest::newRow("5 px") << 4.95 << true << false << 4.95;
    QTest::newRow("with Ctrl") << 4.97 << true << true << 4.97;
    QTest::newRow("without magnet") << 4.97 << false << false << 4.97;
    QTest::newRow("play head") << 3.02 << true << false << 3.0;
    QTest::newRow("marker of the ruler") << 3.52 << true << false << 3.5;
    QTest::newRow("marker of another block") << 6.02 << true << false << 6.0;
    QTest::newRow("not its own block's") << 7.02 << true << false << 7.02;
    QTest::newRow("past the end") << 11.0 << true << false << 8.0;
    QTest::newRow("past the start") << 0.5 << true << false << 2.0;
}

void BlockMarkerTest::dragSnaps()
{
    QFETCH(double, mouse);
    QFETCH(bool, magnet);
    QFETCH(bool, ctrl);
    QFETCH(double, lands);
    EffectTimeline &host = *m_host;
    host.view()->setBlockMagnetEable(magnet);
    host.timeline.playControl()->setCurrentTime(us(3));
    host.timeline.timeSignView()->addSign(us(3.5));
    filter()->addMediaSign(host.line("b"), us(1));
    filter()->addMediaSign(a(), us(6));

    const auto drag = [&] {
        host.dragMouse(tag(4), tag(mouse), 20, ctrl ? Qt::ControlModifier : Qt::NoModifier);
    };
    QCOMPARE(host.oneStep(drag), QString());
    QCOMPARE(*filter()->at(a(), 0), marker(lands - 1, "Scene", "The door opens"));
    QCOMPARE(playTime(), us(lands));
}

void BlockMarkerTest::dragIsInterrupted_data()
{
    QTest::addColumn<QString>("by");
    QTest::addColumn<int>("steps");
    QTest::newRow("lost release") << "hover" << 1;
    QTest::newRow("dialog") << "dialog" << 1;
    QTest::newRow("marker deleted") << "marker" << 2;
    QTest::newRow("marker changed") << "change" << 2;
    QTest::newRow("all markers deleted") << "clear" << 2;
    QTest::newRow("Delete key") << "key" << 2;
    QTest::newRow("track deleted") << "track" << 2;
    QTest::newRow("another block goes unannounced") << "other" << 0;
    QTest::newRow("reset") << "reset" << 0;
}

void BlockMarkerTest::dragIsInterrupted()
{
    QFETCH(QString, by);
    QFETCH(int, steps);
    EffectTimeline &host = *m_host;
    host.select({a()});
    const QStringList before = host.state();
    host.press(tag(4));
    host.move(tag(5));
    QVERIFY(host.view()->getIsOperating());
    QTimeSignInfo *sign = filter()->at(a(), 0);
    QEvent blocked(QEvent::WindowBlocked);
    const QMap<QString, std::function<void()>> interruptions{
        {"hover",
         [&] {
             host.hover(tag(5));
         }},
        {"dialog",
         [&] {
             QCoreApplication::sendEvent(host.view(), &blocked);
         }},
        {"marker",
         [&] {
             filter()->removeMediaSign(a(), sign);
         }},
        {"change",
         [&] {
             filter()->changeMediaSignInfo(a(), sign, marker(2));
         }},
        {"clear",
         [&] {
             filter()->clear();
         }},
        {"key",
         [&] {
             host.key(Qt::Key_Delete);
         }},
        {"track",
         [&] {
             host.timeline.removeTrackItemChunk(host.timeline.sourceToSortIndex(1));
         }},
        {"other",
         [&] {
             emit host.tracks->emitDeletedBlock(host.line("b"), true);
         }},
        {"reset",
         [&] {
             host.timeline.recreateRefresh();
         }},
    };
    interruptions[by]();
    QVERIFY(!host.view()->getIsOperating());
    QVERIFY(!host.view()->blockResizeTipsWgt()->isVisible());
    QCOMPARE(host.timeline.auxiliaryLineDelegate()->getDrawLineWidth(), 2);

    const auto goOn = [&] {
        host.move(tag(6));
        host.screenshot("interrupted");
        host.release(tag(6));
    };
    QCOMPARE(host.noStep(goOn), QString());
    QCOMPARE(playTime(), 0);
    QCOMPARE(host.stack.count(), steps);
    if (by == "reset")
        return;
    host.stack.setIndex(0);
    QCOMPARE(host.state(), before);
    QVERIFY(!filter()->at(a(), 0)->selected);
}

// The menu may or may not take the release, so the press is kept without a gesture.
void BlockMarkerTest::menuPressIsForgotten()
{
    EffectTimeline &host = *m_host;
    const std::function<void()> meanwhile[] = {
        [&] { filter()->removeMediaSign(a(), us(3)); },
        [&] { filter()->clear(); },
        [&] {
            host.select({a()});
            host.deleteSelected();
        },
        [] {},
    };
    for (const auto &edit : meanwhile) {
        QCOMPARE(playTime(), 0);
        host.stack.setIndex(0);
        host.press(tag(4), Qt::RightButton);
        QVERIFY(QApplication::activePopupWidget());
        QApplication::activePopupWidget()->close();
        QVERIFY(!host.view()->getIsOperating());
        edit();
        host.release({-50, 0}, Qt::RightButton);
    }
    QCOMPARE(playTime(), us(4));
}

void BlockMarkerTest::realMouseDragsAndEdits()
{
    EffectTimeline &host = *m_host;
    host.view()->setBlockMagnetEable(true);
    host.view()->viewHScrollBar()->setValue(100);
    QCOMPARE(tag(4).x(), 300);
    const QWidget *tip = host.view()->blockResizeTipsWgt();
    const auto drag = [&] {
        RealInput::moveTo(host.viewport(), tag(4));
        RealInput::press();
        QTRY_VERIFY(tip->isVisible());
        RealInput::moveTo(host.viewport(), tag(4.97));
        QTRY_COMPARE(filter()->at(a(), 0)->time, us(4));
        QTRY_COMPARE(host.colorAt(host.at(5, 3)), QColor(Qt::yellow));
        QCOMPARE(host.viewport()->mapFromGlobal(tip->mapToGlobal(QPoint())).x(), tag(5).x());
        QVERIFY(host.tipSays("Scene\n00:00:04.000\nThe door opens"));
        host.screenshot("marker-dragged");
        RealInput::release();
        QTRY_COMPARE(playTime(), us(5));
    };
    QCOMPARE(host.oneStep(drag), QString());
    QVERIFY(!tip->isVisible());

    int edits = 0;
    connect(filter(), &QTLMediaSignEventFilter::emitEditSign, this,
            [&](QMediaBlockChunk *block, QTimeSignInfo *sign) {
                edits += block == a() && sign == filter()->at(a(), 0);
            });
    RealInput::doubleClick(host.viewport(), tag(5));
    QTRY_COMPARE(edits, 1);
    QVERIFY(host.selected().empty());
    QCOMPARE(host.stack.count(), 1);
}

void BlockMarkerTest::chooseInMenu(const QPoint &place, const QString &entry)
{
    RealInput::moveTo(m_host->viewport(), place);
    RealInput::press(3);
    QTRY_VERIFY(QApplication::activePopupWidget());
    RealInput::release(3);
    auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
    QVERIFY(menu && QTest::qWaitForWindowExposed(menu));
    for (QAction *action : menu->actions()) {
        if (action->text() == entry)
            RealInput::click(menu, menu->actionGeometry(action).center());
    }
    QTRY_VERIFY(!QApplication::activePopupWidget());
}

void BlockMarkerTest::realMenuDeletesAndClears()
{
    EffectTimeline &host = *m_host;
    filter()->addMediaSign(a(), us(5));
    filter()->addMediaSign(host.line("b"), us(1));
    QCOMPARE(host.oneStep([&] { chooseInMenu(tag(4), "Delete"); }), QString());
    QCOMPARE(filter()->indexOf(a(), us(3)), -1);
    QCOMPARE(host.oneStep([&] { chooseInMenu(tag(6), "Delete All Markers"); }), QString());
    QVERIFY(!filter()->at(a(), 0) && !filter()->at(host.line("b"), 0));
}

void BlockMarkerTest::tagsAreDrawn()
{
    EffectTimeline &host = *m_host;
    filter()->addMediaSign(a(), us(1.03));
    filter()->addMediaSign(a(), us(0.5));
    filter()->addMediaSign(host.line("b"), us(2));
    host.screenshot("markers");
    QCOMPARE(host.colorAt(tag(4)), kTagBlue);
    QVERIFY(host.colorAt(tag(1.5)) != kTagBlue);

    // Cells whose halves differ show which part of which one is drawn.
    const QColor halves[] = {Qt::red, Qt::green, Qt::cyan, Qt::magenta};
    QImage strip(96, 28, QImage::Format_RGB32);
    for (int i = 0; i < 96 * 28; ++i)
        strip.setPixelColor(i % 96, i / 96, halves[i % 96 / 12 % 4]);
    const QTemporaryDir folder;
    QVERIFY(strip.save(folder.filePath("strip.png")));
    filter()->signDeleagte()->setSignBtnImage(folder.filePath("strip.png"));
    filter()->signDeleagte()->setSignBtnImage(folder.filePath("missing.png"));
    QVERIFY(host.colorAt(tag(1.99)) != halves[0]);
    QCOMPARE(host.colorAt(tag(2.02)), halves[0]);
    QCOMPARE(host.colorAt(tag(2.03)), halves[1]);
    host.press(tag(4));
    QCOMPARE(host.colorAt(tag(3.94)), halves[2]);
    QCOMPARE(host.colorAt(tag(4.05)), halves[3]);
}

static const RegisterTest<BlockMarkerTest> s_registered("asan");

#include "BlockMarkerTest.moc"
