#include "EditedTimeline.h"
#include "QAuxiliaryLineDelegate.h"
#include "QMediaBlockChunk.h"
#include "QTLMenuManager.h"
#include "QTLMenuManagerDelegate.h"
#include "QTLPlayControl.h"
#include "QTimeSignView.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXMenu.h"
#include "RealInput.h"
#include "RegisterTest.h"

#include <QTest>

namespace {

constexpr qint64 kSecond = EditedTimeline::kSecond;

/// The entries of a menu; those that are disabled in parentheses.
QStringList entries(const QMenu &menu)
{
    QStringList texts;
    for (const QAction *action : menu.actions()) {
        const QString text = action->isSeparator() ? QStringLiteral("-") : action->text();
        texts << (action->isEnabled() ? text : QStringLiteral("(%1)").arg(text));
    }
    return texts;
}

}  // namespace

/// The context menus of the timeline and the markers on its ruler.
class TimelineMenuTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();

    void menuFitsPlace_data();
    void menuFitsPlace();
    void entriesActOnPlace();
    void tracksChangeLevel_data();
    void tracksChangeLevel();
    void applicationReplacesMenu();

    void markersAreUndone();
    void markerIsDragged();
    void markerIsHandedOver();
    void markersAtOneTime_data();
    void markersAtOneTime();

private:
    QTLMenuManager *menus() const { return m_line->timeline.menuManager(); }
    QPoint at(double seconds, int row) const { return m_line->at(seconds, row); }
    QMenu *open(const QPoint &place) const;
    bool choose(const QPoint &place, const QString &entry) const;
    QStringList names() const;

    std::unique_ptr<EditedTimeline> m_line;
};

void TimelineMenuTest::init()
{
    m_line = std::make_unique<EditedTimeline>();
    for (int row = 2; row <= 5; ++row)
        m_line->addTrack();
    for (int row = 1; row <= 5; ++row)
        m_line->track(row)->setTrackName("T" + std::to_string(row));
    m_line->addLine(1, 10, 20, "a");
    m_line->addLine(1, 40, 20, "b");
    QVERIFY(m_line->show(1300, 460));
    m_line->timeline.setTimelineFixedMode(100 * kSecond);
    m_line->stack.clear();
}

void TimelineMenuTest::cleanup()
{
    RealInput::release();
    m_line.reset();
}

/// Null when nothing opens.
QMenu *TimelineMenuTest::open(const QPoint &place) const
{
    m_line->timeline.showCustomContextMenu(place);
    return qobject_cast<QMenu *>(QApplication::activePopupWidget());
}

bool TimelineMenuTest::choose(const QPoint &place, const QString &entry) const
{
    QMenu *menu = open(place);
    if (!menu)
        return false;
    menu->close();
    QList<QAction *> actions = menu->actions();
    for (const QMenu *sub : menu->findChildren<QMenu *>())
        actions += sub->actions();
    for (QAction *action : qAsConst(actions)) {
        if (action->text() == entry && action->isEnabled()) {
            action->trigger();
            return true;
        }
    }
    return false;
}

/// Of the tracks from the top row down.
QStringList TimelineMenuTest::names() const
{
    QStringList names;
    for (int row = 1; row < m_line->timeline.trackItemCount(); ++row)
        names << QString::fromStdString(m_line->timeline.trackItemChunkAt(row)->getTrackName());
    return names;
}

void TimelineMenuTest::menuFitsPlace_data()
{
    QTest::addColumn<int>("row");
    QTest::addColumn<int>("seconds");
    QTest::addColumn<QStringList>("selected");
    QTest::addColumn<QStringList>("expected");

    QTest::newRow("line, nothing selected") << 1 << 15 << QStringList() << QStringList();
    QTest::newRow("line") << 1 << 15 << QStringList{"b"}
                          << QStringList{"Cut", "Copy", "(Paste)", "-", "Delete"};
    QTest::newRow("track with lines") << 1 << 5 << QStringList()
                                      << QStringList{"(Paste)",
                                                     "-",
                                                     "Insert Track",
                                                     "Delect Track",
                                                     "Remove All Empty Tracks",
                                                     "Rename Track",
                                                     "-",
                                                     "Select All Media on Track",
                                                     "Turn Track Off",
                                                     "Unlock Track",
                                                     "-",
                                                     "(Previous Media)",
                                                     "Next Media"};
    QTest::newRow("above the tracks") << 0 << 5 << QStringList()
                                      << QStringList{"(Paste)",
                                                     "-",
                                                     "Add Track",
                                                     "Remove All Empty Tracks",
                                                     "(Rename Track)",
                                                     "-",
                                                     "(Select All Media on Track)",
                                                     "(Turn Track Off)",
                                                     "(Lock Track)",
                                                     "-",
                                                     "(Previous Media)",
                                                     "Next Media"};
}

void TimelineMenuTest::menuFitsPlace()
{
    QFETCH(int, row);
    QFETCH(int, seconds);
    QFETCH(QStringList, selected);
    QFETCH(QStringList, expected);
    for (const QString &name : qAsConst(selected))
        m_line->select({m_line->line(name)});
    if (expected.contains("Unlock Track"))
        m_line->timeline.setRowTrackLocked(m_line->timeline.sourceToSortIndex(row), true);
    QMenu *menu = open(at(seconds, row));
    QCOMPARE(menu ? entries(*menu) : QStringList(), expected);
    if (menu)
        menu->close();
}

void TimelineMenuTest::entriesActOnPlace()
{
    QCOMPARE(names(), (QStringList{"T5", "T4", "T3", "T2", "T1"}));
    QVERIFY(choose(at(5, 3), "Above"));
    QCOMPARE(names(), (QStringList{"T5", "T4", "Track", "T3", "T2", "T1"}));
    m_line->stack.undo();
    QVERIFY(choose(at(5, 3), "Bottom"));
    QCOMPARE(names(), (QStringList{"T5", "T4", "T3", "Track", "T2", "T1"}));
    m_line->stack.undo();
    QVERIFY(choose(at(5, 3), "Delect Track"));
    QCOMPARE(names(), (QStringList{"T5", "T4", "T2", "T1"}));
    m_line->stack.undo();
    QVERIFY(choose(at(5, 2), "Turn Track Off"));
    QVERIFY(!m_line->track(2)->trackIsVisible());
    QVERIFY(choose(at(5, 1), "Select All Media on Track"));
    QCOMPARE(m_line->selected().size(), size_t(2));
    QVERIFY(choose(at(15, 1), "Copy"));
    QVERIFY(choose(at(40, 3), "Paste"));
    QCOMPARE(m_line->track(3)->getChildrenCount(), 2);
    QVERIFY(choose(at(5, 1), "Remove All Empty Tracks"));
    QCOMPARE(names(), (QStringList{"T3", "T1"}));
    m_line->stack.undo();
    QCOMPARE(names(), (QStringList{"T5", "T4", "T3", "T2", "T1"}));
}

void TimelineMenuTest::tracksChangeLevel_data()
{
    QTest::addColumn<bool>("reverse");
    QTest::addColumn<bool>("spare");
    QTest::addColumn<int>("level");
    QTest::addColumn<QString>("expected");

    const auto front = int(QTLMenuManager::LevelToFront);
    const auto forward = int(QTLMenuManager::LevelForward);
    const auto backward = int(QTLMenuManager::LevelBackward);
    const auto back = int(QTLMenuManager::LevelToBack);
    // Of T4; the spare track is nameless here.
    QTest::newRow("front") << true << false << front << "T4 T5 T3 T2 T1";
    QTest::newRow("front below the spare track") << true << true << front << "- T4 T5 T3 T2 T1";
    QTest::newRow("backward") << true << false << backward << "T5 T3 T4 T2 T1";
    QTest::newRow("back") << true << false << back << "T5 T3 T2 T1 T4";
    QTest::newRow("forward, upright") << false << true << forward << "T1 T2 T4 T3 T5 -";
    QTest::newRow("back above the spare track") << false << true << back << "T1 T2 T3 T5 T4 -";
}

void TimelineMenuTest::tracksChangeLevel()
{
    QFETCH(bool, reverse);
    QFETCH(bool, spare);
    QFETCH(int, level);
    QFETCH(QString, expected);
    QTrackItemChunk *track = m_line->track(4);
    m_line->timeline.setReverse(reverse);
    m_line->timeline.setEmptyTrackHide(!spare);
    const auto levels = [this] {
        QStringList names;
        for (int row = 0; row < m_line->timeline.trackItemCount(); ++row) {
            const QTrackItemChunk *track = m_line->timeline.trackItemChunkAt(row);
            if (!track->getIsReverseTrack())
                names << (track->getIsEmptyTrack() ? QStringLiteral("-")
                                                   : QString::fromStdString(track->getTrackName()));
        }
        return names.join(' ');
    };
    const QString before = levels();
    menus()->changeTrackLevels(track, QTLMenuManager::TrackLevelsOperate(level));
    QCOMPARE(levels(), expected);
    // There is no further way to go.
    if (level == QTLMenuManager::LevelToFront || level == QTLMenuManager::LevelToBack) {
        const int steps = m_line->stack.count();
        menus()->changeTrackLevels(track, level == QTLMenuManager::LevelToFront
                                              ? QTLMenuManager::LevelForward
                                              : QTLMenuManager::LevelBackward);
        QCOMPARE(m_line->stack.count(), steps);
    }
    m_line->stack.undo();
    QCOMPARE(levels(), before);
}

void TimelineMenuTest::applicationReplacesMenu()
{
    class Hook : public QTLMenuManagerDelegate
    {
    public:
        QMenu *showMenu(const QPoint &, QTrackItemChunk *track, QMediaBlockChunk *block,
                        void *) override
        {
            asked << QString::fromStdString(track->getTrackName()) +
                         (block ? QString::fromStdString(block->GetTitle()) : QString());
            return &menu;
        }
        QMenu menu;
        QStringList asked;
    } hook;
    menus()->setMenuDelegate(&hook);
    QCOMPARE(hook.tlMenuManager(), menus());
    hook.menu.addAction("Remove it", menus(), &QTLMenuManager::actDelectThisTrack);
    const QWidget *viewport = m_line->timeline.trackViewView()->viewport();
    RealInput::moveTo(viewport, at(5, 2));
    RealInput::press(3);
    RealInput::release(3);
    QTRY_VERIFY(hook.menu.isVisible());
    RealInput::click(&hook.menu, QPoint(10, 10));
    QTRY_COMPARE(names(), (QStringList{"T5", "T4", "T3", "T1"}));
    QCOMPARE(hook.asked, QStringList{"T2"});
    m_line->timeline.showCustomHeaderMenu(QPoint(5, at(5, 2).y()));
    QVERIFY(!QApplication::activePopupWidget());
}

void TimelineMenuTest::markersAreUndone()
{
    QTimeSignView *signs = m_line->timeline.timeSignView();
    const auto state = [signs] {
        QStringList texts;
        for (int i = 0; i < signs->count(); ++i)
            texts << QString("%1 %2").arg(signs->at(i)->time / kSecond).arg(signs->at(i)->title);
        texts.sort();
        return texts.join(", ");
    };
    QVERIFY(!signs->addSign(-1));
    QTimeSignInfo info;
    info.time = 5 * kSecond;
    info.title = "first";
    signs->addSign(info);
    signs->addSign(20 * kSecond);
    info.title = "renamed";
    signs->changeSingInfo(signs->at(0), info);
    signs->removeSign(20 * kSecond);
    signs->addSign(30 * kSecond);
    menus()->actClearAllSign();

    const QStringList expected = {
        "", "5 first", "20 , 5 first", "20 , 5 renamed", "5 renamed", "30 , 5 renamed", ""};
    QCOMPARE(m_line->stack.count(), expected.size() - 1);
    for (int round = 0; round < 2; ++round) {
        for (int step = expected.size() - 1; step >= 0; --step) {
            m_line->stack.setIndex(step);
            QCOMPARE(state(), expected.at(step));
        }
        for (int step = 0; step < expected.size(); ++step) {
            m_line->stack.setIndex(step);
            QCOMPARE(state(), expected.at(step));
        }
    }
}

void TimelineMenuTest::markerIsHandedOver()
{
    QTimeSignView *signs = m_line->timeline.timeSignView();
    QTimeSignInfo *sign = signs->addSign({"taken", 5 * kSecond, ""});
    const QTimeSignInfo *other = signs->addSign(5 * kSecond);
    const int steps = m_line->stack.count();
    QVERIFY(signs->deleteSign(sign));
    const std::unique_ptr<QTimeSignInfo> taken(sign);
    QVERIFY(!signs->deleteSign(sign));
    QCOMPARE(taken->title, QString("taken"));
    QCOMPARE(signs->count(), 1);
    QCOMPARE(signs->at(0), other);
    QCOMPARE(m_line->stack.count(), steps);
}

void TimelineMenuTest::markersAtOneTime_data()
{
    QTest::addColumn<bool>("deletedWhileHeld");
    QTest::newRow("dragged onto another") << false;
    QTest::newRow("and deleted before the release") << true;
}

void TimelineMenuTest::markersAtOneTime()
{
    QFETCH(bool, deletedWhileHeld);
    QTimeSignView *signs = m_line->timeline.timeSignView();
    const auto state = [signs] {
        QStringList texts;
        for (int i = 0; i < signs->count(); ++i)
            texts << QString("%1 %2").arg(signs->at(i)->title).arg(signs->at(i)->time);
        texts.sort();
        return texts;
    };
    const auto send = [&](QEvent::Type type, int seconds, int offsetPx) {
        const int x = m_line->timeline.TimelineInfo()->timeConvertVisiblePos(seconds * kSecond);
        QMouseEvent event(type, QPoint(x + offsetPx, 8), Qt::LeftButton, Qt::LeftButton, {});
        QCoreApplication::sendEvent(signs, &event);
    };
    signs->addSign({"stays", 70 * kSecond, "note"});
    QTimeSignInfo *dragged = signs->addSign({"dragged", 80 * kSecond, ""});
    const QStringList before = state();
    send(QEvent::MouseButtonPress, 80, 0);
    send(QEvent::MouseMove, 70, 2);
    QCOMPARE(dragged->time, 70 * kSecond);
    if (deletedWhileHeld)
        signs->removeSign(dragged);
    send(QEvent::MouseButtonRelease, 70, 2);
    const QStringList after = state();
    m_line->stack.setIndex(2);
    QCOMPARE(state(), before);
    m_line->stack.setIndex(m_line->stack.count());
    QCOMPARE(state(), after);
}

void TimelineMenuTest::markerIsDragged()
{
    QTimeSignView *signs = m_line->timeline.timeSignView();
    const QTimelinePrivate *scale = m_line->timeline.TimelineInfo();
    const auto x = [scale](int seconds) {
        return scale->timeConvertVisiblePos(seconds * kSecond);
    };
    signs->addSign(70 * kSecond);
    QTimeSignInfo *sign = signs->addSign(80 * kSecond);
    const int steps = m_line->stack.count();
    const int lineWidth = m_line->timeline.auxiliaryLineDelegate()->getDrawLineWidth();

    RealInput::moveTo(signs, QPoint(x(80) + 2, 8));
    RealInput::press();
    RealInput::moveTo(signs, QPoint(x(65), 8));
    QTRY_VERIFY(sign->time < 66 * kSecond);
    // Three pixels before the end of a line.
    RealInput::moveTo(signs, QPoint(x(60) + 5, 8));
    QTRY_COMPARE(sign->time, 60 * kSecond);
    RealInput::release();
    QTRY_COMPARE(m_line->timeline.playControl()->playTime(), 60 * kSecond);
    QCOMPARE(m_line->stack.count(), steps + 1);
    QCOMPARE(m_line->timeline.auxiliaryLineDelegate()->getDrawLineWidth(), lineWidth);
    m_line->stack.undo();
    QCOMPARE(signs->indexOf(80 * kSecond), 1);

    // A click only goes there; beside the markers it is one on the ruler.
    RealInput::click(signs, QPoint(x(70), 8));
    QTRY_COMPARE(m_line->timeline.playControl()->playTime(), 70 * kSecond);
    RealInput::click(signs, QPoint(x(50), 8));
    QTRY_COMPARE(scale->timeConvertVisiblePos(m_line->timeline.playControl()->playTime()), x(50));
    QCOMPARE(m_line->stack.index(), steps);

    RealInput::moveTo(signs, QPoint(x(80), 8));
    RealInput::press(3);
    RealInput::release(3);
    QTRY_VERIFY(signs->mainMenu()->isVisible());
    signs->mainMenu()->actions().at(2)->trigger();
    signs->mainMenu()->close();
    QCOMPARE(signs->count(), 1);
    QCOMPARE(signs->at(0)->time, 70 * kSecond);

    // The menu took the release of the button.
    RealInput::click(signs, QPoint(x(70), 8));
    QTRY_COMPARE(m_line->timeline.playControl()->playTime(), 70 * kSecond);
    QCOMPARE(m_line->timeline.auxiliaryLineDelegate()->getDrawLineWidth(), lineWidth);
}

static const RegisterTest<TimelineMenuTest> s_registered("asan");

#include "TimelineMenuTest.moc"
