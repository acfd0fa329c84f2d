#include "PreviewWindow.h"
#include "QBaseVideoWindow.h"
#include "QPlayAreaWgt.h"
#include "QTLPlayControl.h"
#include "QTimeTickView.h"
#include "QTimelinePrivate.h"
#include "QTrackManager.h"
#include "QVXBaseButton.h"
#include "QVXBaseSlider.h"
#include "QVXSDComboBox.h"
#include "QVXVideoShowWidget.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "TestMedia.h"
#include "TwoMonitors.h"

#include <QApplication>
#include <QDialog>
#include <QDir>
#include <QElapsedTimer>
#include <QLabel>
#include <QScreen>
#include <QScrollBar>
#include <QSignalSpy>
#include <QWheelEvent>

#include <functional>

#include <fcntl.h>
#include <unistd.h>

class PlayerWidgetTest;
Q_DECLARE_METATYPE(std::function<void(PlayerWidgetTest *)>)

namespace {

constexpr qint64 kSecond = 1000000;

QString timeText(qint64 time)
{
    return QTime(0, 0).addMSecs(int(time / 1000)).toString("HH:mm:ss.zzz");
}

}  // namespace

/// The player widget with its control bar above a timeline.
class PlayerWidgetTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void everythingShowsOneTime_data();
    void everythingShowsOneTime();
    void everythingMovesTogether();
    void speedIsThatOfTheList_data();
    void speedIsThatOfTheList();
    void playsAgainFromTheStart();
    void leavesTimelineToTheWheel();
    void staysWhereReadingFails();
    void showsAnotherVideo();
    void dragBeyondTheEndSeeksOnce();
    void playsOneSection();
    void fullScreenAndBack();
    void fullScreenOfItsMonitor_data();
    void fullScreenOfItsMonitor();
    void dialogsOpenOverAnAreaOfItsOwn();
    void picturesKeepTheirShape_data();
    void picturesKeepTheirShape();
    void savesSnapshots();

private:
    qint64 playHead() const { return m_window->timeline->playControl()->playTime(); }
    void movePlayHead(qint64 time);
    void verifyAgreement();

    TestMedia m_media;
    std::unique_ptr<PreviewWindow> m_window;
};

void PlayerWidgetTest::init()
{
    m_window = std::make_unique<PreviewWindow>();
    m_window->show();
    QVERIFY(QTest::qWaitForWindowExposed(m_window.get()));
    QVERIFY(m_window->open(PreviewWindow::countedVideo(m_media, 8)));
    QTRY_COMPARE(m_window->shownNumber(), 0);
}

/// As the user does it.
void PlayerWidgetTest::movePlayHead(qint64 time)
{
    m_window->timeline->playControl()->setCurrentTime(time, true);
    emit m_window->timeline->playControl()->emitPlayTimeEdit(time);
}

/// Of a picture that stands: the play head tells what all others must show.
void PlayerWidgetTest::verifyAgreement()
{
    const qint64 duration = m_window->player->playDuration();
    QVERIFY(qAbs(m_window->slider->value() * double(duration) / 100 - double(playHead())) < 2);
    QCOMPARE(m_window->time->text(), timeText(playHead()) + " / " + timeText(duration));
    QTRY_COMPARE(m_window->shownNumber(), int(playHead() * 25 / kSecond));
}

void PlayerWidgetTest::everythingShowsOneTime_data()
{
    QTest::addColumn<std::function<void(PlayerWidgetTest *)>>("go");
    using Test = PlayerWidgetTest;
    const auto row = [](const char *name, std::function<void(Test *)> go) {
        QTest::newRow(name) << go;
    };
    row("opened", [](Test *) {});
    row("slider clicked", [](Test *test) {
        QWidget *slider = test->m_window->slider;
        QTest::mouseClick(slider, Qt::LeftButton, {}, QPoint(slider->width() / 3, 10));
        QVERIFY(test->playHead() > 2 * kSecond && test->playHead() < 3 * kSecond);
    });
    row("slider dragged", [](Test *test) {
        QWidget *slider = test->m_window->slider;
        // Qt's own moves hold no button.
        RealInput::moveTo(slider, QPoint(20, 10));
        RealInput::press();
        for (int x = 20; x < slider->width() / 2; x += 30)
            RealInput::moveTo(slider, QPoint(x, 10));
        RealInput::moveTo(slider, QPoint(slider->width() / 2, 10));
        RealInput::release();
        QTRY_VERIFY(test->playHead() > 3 * kSecond && test->playHead() < 5 * kSecond);
        QTRY_COMPARE(QApplication::mouseButtons(), Qt::NoButton);
    });
    row("play head moved", [](Test *test) { test->movePlayHead(3456789); });
    row("play head dragged", [](Test *test) {
        QWidget *ruler = test->m_window->timeline->playControl();
        QTest::mousePress(ruler, Qt::LeftButton, {}, QPoint(100, 5));
        for (int x = 100; x <= 400; x += 5)
            QTest::mouseMove(ruler, QPoint(x, 5));
        QTest::mouseRelease(ruler, Qt::LeftButton, {}, QPoint(400, 5));
        QVERIFY(test->playHead() > 2 * kSecond);
    });
    row("went to a line", [](Test *test) {
        test->m_window->manager.setCurrtTLControlTime(5123000);
        test->m_window->manager.setCurrtPlayTime(5123000);
    });
    row("a picture on", [](Test *test) {
        test->movePlayHead(2 * kSecond);
        QTRY_COMPARE(test->m_window->shownNumber(), 50);  // a step does not wait long for it
        test->m_window->player->frameStepUp();
        QCOMPARE(test->playHead(), 2040000);
    });
    row("played and paused", [](Test *test) {
        QTest::mouseClick(test->m_window->control->findChild<QVXBaseButton *>(), Qt::LeftButton);
        QVERIFY(test->m_window->player->isPlaying());
        QTRY_VERIFY(test->playHead() > kSecond);
        QTest::qSleep(150);  // the player goes on while the user interface is busy
        emit test->m_window->timeline->trackManager(false)->emitTrackOpeateChange();
        QVERIFY(!test->m_window->player->isPlaying());
    });
    row("timeline became longer", [](Test *test) {
        test->movePlayHead(kSecond);
        test->m_window->timeline->setTimelineFixedMode(20 * kSecond);
    });
}

void PlayerWidgetTest::everythingShowsOneTime()
{
    QFETCH(std::function<void(PlayerWidgetTest *)>, go);
    go(this);
    verifyAgreement();
}

void PlayerWidgetTest::everythingMovesTogether()
{
    const qint64 duration = m_window->player->playDuration();
    // On a busy machine the film may end before all was seen. Then it plays again.
    const auto runs = [this, duration] {
        if (playHead() == duration && !m_window->player->isPlaying())
            m_window->player->OnPlay();
        return playHead() < duration;
    };
    m_window->player->OnPlay();
    for (int i = 0; i < 20; ++i) {
        const qint64 before = playHead();
        QTRY_VERIFY(runs() && qAbs(playHead() - before) > kSecond / 10);
        const double part = double(playHead()) / double(duration);
        QVERIFY(qAbs(m_window->slider->value() - 100 * part) < 1e-6);
        QVERIFY(m_window->time->text().startsWith(timeText(playHead())));
        // A busy machine draws late, but catches up.
        const auto late = [this] {
            return qAbs(m_window->shownNumber() * kSecond / 25 - playHead());
        };
        QTRY_VERIFY_WITH_TIMEOUT(runs() && late() < 300000, 60000);
    }
}

void PlayerWidgetTest::speedIsThatOfTheList_data()
{
    QTest::addColumn<QString>("entry");
    QTest::addColumn<double>("speed");
    QTest::newRow("half") << "0.5x" << 0.5;
    QTest::newRow("written with a blank") << "1.5x " << 1.5;
    QTest::newRow("double") << "2x" << 2.0;
}

void PlayerWidgetTest::speedIsThatOfTheList()
{
    QFETCH(QString, entry);
    QFETCH(double, speed);
    m_window->control->findChild<QVXSDComboBox *>()->setCurrentText(entry);
    // The bar still shows this speed, so the next player has it, too.
    m_window->manager.refreshPlayObject(true);
    // The sound device sets the pace. On a busy machine it falls behind, but not each time. The
    // speeds of the list are further apart than this.
    const double tolerance = 0.2;
    double measured = 0;
    for (int attempt = 0; attempt < 10 && qAbs(measured / speed - 1) >= tolerance; ++attempt) {
        m_window->player->seekPlayerTime(0);
        m_window->player->OnPlay();
        QTRY_VERIFY(m_window->player->getPlayerCurrentTime() > 200000);
        QElapsedTimer clock;
        clock.start();
        const qint64 begin = m_window->player->getPlayerCurrentTime();
        QTest::qWait(1000);
        const auto played = double(m_window->player->getPlayerCurrentTime() - begin);
        measured = played / (double(clock.nsecsElapsed()) / 1000);
        m_window->player->OnPause();
    }
    QVERIFY2(qAbs(measured / speed - 1) < tolerance, qPrintable(QString::number(measured)));
}

void PlayerWidgetTest::playsAgainFromTheStart()
{
    movePlayHead(7500000);
    m_window->player->OnPlay();
    QTRY_VERIFY(!m_window->player->isPlaying());
    QCOMPARE(m_window->slider->value(), 0.0);
    QVERIFY(m_window->time->text().startsWith(timeText(0)));
    QTRY_COMPARE(m_window->shownNumber(), 0);
    QCOMPARE(playHead(), 8 * kSecond);  // stays with the last lines

    m_window->player->OnPlay();
    QTRY_VERIFY(playHead() < 2 * kSecond);
    QVERIFY(m_window->player->isPlaying());
}

void PlayerWidgetTest::leavesTimelineToTheWheel()
{
    QVXTimeLineWgt *timeline = m_window->timeline;
    timeline->timeTickView()->setScaleRatio(8);
    const QScrollBar *bar = timeline->horizontalScrollBar();
    movePlayHead(4 * kSecond);
    QVERIFY(bar->value() > 0);
    m_window->player->OnPlay();
    QTRY_VERIFY(playHead() > 4 * kSecond);
    QWheelEvent turn({}, timeline->mapToGlobal({}), {}, {0, 20 * 120}, Qt::NoButton, {},
                     Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(timeline, &turn);
    const qint64 left = playHead();
    QTRY_VERIFY(playHead() > left || !m_window->player->isPlaying());  // at its end
    QCOMPARE(bar->value(), 0);
    m_window->player->OnPause();
    QCOMPARE(bar->value(), 0);

    const auto playHeadX = [&] {
        return timeline->TimelineInfo()->timeConvertVisiblePos(playHead()) - bar->value();
    };
    for (const auto show : {&QTLPlayWidget::frameStepDown, &QTLPlayWidget::OnPlay}) {
        QCoreApplication::sendEvent(timeline, &turn);
        QCOMPARE(bar->value(), 0);
        (m_window->player->*show)();
        QTRY_VERIFY(playHeadX() >= 0 && playHeadX() <= bar->pageStep());
    }
}

/// From there the user can go on when the disk or the network is back.
void PlayerWidgetTest::staysWhereReadingFails()
{
    const QString film = PreviewWindow::countedVideo(m_media, 8);
    const int unreadable = open("/proc/self/mem", O_RDONLY | O_CLOEXEC);
    for (const QString &file : QDir("/proc/self/fd").entryList(QDir::Files | QDir::System)) {
        if (QFile::symLinkTarget("/proc/self/fd/" + file) == film)
            QVERIFY(dup2(unreadable, file.toInt()) >= 0);
    }
    close(unreadable);
    m_window->player->OnPlay();
    QTRY_VERIFY(!m_window->player->isPlaying());
    QVERIFY2(playHead() > 0 && playHead() < 7 * kSecond, QByteArray::number(playHead()));
    QCOMPARE(m_window->time->text(), timeText(playHead()) + " / " + timeText(8 * kSecond));
}

void PlayerWidgetTest::showsAnotherVideo()
{
    movePlayHead(6 * kSecond);
    verifyAgreement();
    QVERIFY(m_window->open(PreviewWindow::countedVideo(m_media, 3)));
    QCOMPARE(m_window->player->playDuration(), 3 * kSecond);
    QCOMPARE(playHead(), 0);
    verifyAgreement();

    QVERIFY(!m_window->open(m_media.write("no-video.mp4", "nothing")));
    const QBaseVideoWindow *black = m_window->player->VideoPreviewWgt();
    QVERIFY(!black->rect().intersects(black->getVideoViewRect()));
    m_window->player->OnPlay();
    QVERIFY(!m_window->player->isPlaying());
}

void PlayerWidgetTest::dragBeyondTheEndSeeksOnce()
{
    movePlayHead(9 * kSecond);
    QCOMPARE(m_window->player->getPlayerCurrentTime(), 8 * kSecond);
    m_window->player->seekPlayerTime(kSecond);
    movePlayHead(10 * kSecond);
    QCOMPARE(m_window->player->getPlayerCurrentTime(), kSecond);

    // After the player went elsewhere, the same drag counts again.
    m_window->player->progressValueChange(0.5);
    movePlayHead(9 * kSecond);
    QCOMPARE(m_window->player->getPlayerCurrentTime(), 8 * kSecond);
}

void PlayerWidgetTest::playsOneSection()
{
    QMediaPlayControlWgt control;
    QBasePlayWidget section;
    section.setPlayControlWgt(&control);
    section.setPlaySection(5 * kSecond, kSecond);
    section.setPlayObject(m_window->manager.playObject(), 500000);
    const auto *time = control.findChild<QLabel *>();
    QCOMPARE(time->text(), "00:00:00.500 / 00:00:01.000");
    QTRY_COMPARE(m_window->shownNumber(), 5 * 25 + 12);

    section.OnPlay();
    QTRY_VERIFY(!section.isPlaying());
    QCOMPARE(time->text(), "00:00:01.000 / 00:00:01.000");
    section.OnStop();
    QTRY_COMPARE(m_window->shownNumber(), 5 * 25);
}

void PlayerWidgetTest::fullScreenAndBack()
{
    const QRect place = m_window->area->geometry();
    movePlayHead(4 * kSecond);
    verifyAgreement();
    for (int round = 0; round < 2; ++round) {
        m_window->toggleFullScreen();
        QTRY_COMPARE(m_window->area->size(), m_window->screen()->size());
        QCOMPARE(m_window->area->pos(), QPoint(0, 0));
        QTRY_COMPARE(m_window->shownNumber(), 100);
        QCOMPARE(m_window->control->geometry().bottom(), m_window->area->rect().bottom());

        m_window->toggleFullScreen();
        QVERIFY(!m_window->area->isWindow());
        QTRY_COMPARE(m_window->area->geometry(), place);
        QTRY_COMPARE(m_window->shownNumber(), 100);
    }
}

void PlayerWidgetTest::fullScreenOfItsMonitor_data()
{
    QTest::addColumn<QRect>("monitor");
    QTest::newRow("left") << TwoMonitors::kLeft;
    QTest::newRow("right") << TwoMonitors::kRight;
}

void PlayerWidgetTest::fullScreenOfItsMonitor()
{
    QFETCH(QRect, monitor);
    const TwoMonitors monitors;
    const QPoint place = monitor.topLeft() + QPoint(100, 100);
    m_window->move(place);
    QTRY_COMPARE(m_window->pos(), place);
    m_window->toggleFullScreen();
    QTRY_COMPARE(m_window->area->geometry(), monitor);
    m_window->toggleFullScreen();
    QTRY_COMPARE(m_window->area->mapToGlobal({}), m_window->mapToGlobal({}));
    QCOMPARE(m_window->pos(), place);
}

/// One that has never lain in a window.
void PlayerWidgetTest::dialogsOpenOverAnAreaOfItsOwn()
{
    QPlayAreaWgt area;
    area.show();
    m_window->activateWindow();
    QTRY_COMPARE(QApplication::activeWindow(), m_window.get());
    QDialog dialog(m_window.get());
    dialog.setModal(true);
    dialog.show();
    QTRY_COMPARE(QApplication::activeWindow(), &dialog);
}

void PlayerWidgetTest::picturesKeepTheirShape_data()
{
    QTest::addColumn<QSize>("video");
    QTest::addColumn<QRect>("place");
    QTest::newRow("wide") << QSize(1920, 1080) << QRect(0, 75, 800, 450);
    QTest::newRow("high") << QSize(1080, 1920) << QRect(231, 0, 337, 600);
    QTest::newRow("same shape") << QSize(400, 300) << QRect(0, 0, 800, 600);
    QTest::newRow("smallest") << QSize(1, 1) << QRect(100, 0, 600, 600);
}

void PlayerWidgetTest::picturesKeepTheirShape()
{
    QFETCH(QSize, video);
    QFETCH(QRect, place);
    QBaseVideoWindow window;
    window.resize(800, 600);
    window.setVideoSize(video.width(), video.height());
    QCOMPARE(window.getVideoViewRect(), place);
    window.setVideoSize(0, 100);
    QCOMPARE(window.getVideoViewRect(), place);
}

void PlayerWidgetTest::savesSnapshots()
{
    const QString wide = m_media.make("wide.mp4", "-f lavfi -i testsrc=s=720x576:r=25:d=1 -vf "
                                                  "setsar=64/45 -pix_fmt yuv420p");
    QVERIFY(m_window->open(wide));
    QTRY_VERIFY(m_window->player->isHaveVideoAudio(true));
    QSignalSpy saved(m_window->player, &QBasePlayWidget::emitScreenShotsPath);
    m_window->player->OnSnapshot();
    QCOMPARE(saved.count(), 0);  // no folder is set

    m_window->player->setScreenShotsInfo(m_media.path("a\\b/"), "x", "JPG");
    // The player gives up after half a second, which a busy machine may need.
    QVERIFY(QTest::qWaitFor(
        [&] {
            m_window->player->OnSnapshot();
            return !saved.isEmpty();
        },
        30000));
    QCOMPARE(saved.count(), 1);
    const QString file = saved[0][0].toString();
    QVERIFY2(file.startsWith(m_media.path("a/b/x_")) && file.endsWith(".jpg"), qPrintable(file));
    QCOMPARE(QImage(file).size(), QSize(1024, 576));
    QVERIFY(!m_window->player->screenShots(file));  // taken
}

static const RegisterTest<PlayerWidgetTest> s_registered("slow");

#include "PlayerWidgetTest.moc"
