#include "PreviewWindow.h"
#include "QTLPlayControl.h"
#include "QVXVideoShowWidget.h"
#include "RegisterTest.h"
#include "orv_media.h"
#include "orv_player.h"

#include <QTest>

#include <atomic>

/// A plain picture of the project's size and length in place of a video.
class PlainMediaTest : public QObject
{
    Q_OBJECT

private slots:
    void showsTheBackground_data();
    void showsTheBackground();
    void picturesBeginWithTheirFrame();
};

namespace {

constexpr qint64 kSecond = 1000000;

}  // namespace

void PlainMediaTest::showsTheBackground_data()
{
    QTest::addColumn<int>("format");
    QTest::addColumn<QSize>("size");
    QTest::newRow("planar") << 0 << QSize(1280, 720);
    QTest::newRow("planar, low") << 0 << QSize(720, 576);
    QTest::newRow("packed, odd") << 30 << QSize(1279, 719);
}

void PlainMediaTest::showsTheBackground()
{
    QFETCH(int, format);
    QFETCH(QSize, size);
    const QColor colour(200, 40, 90);
    PreviewWindow window;
    window.show();
    QMediaFormatInfo info;
    info.bgColor = colour;
    info.videoFormat = format;
    info.width = size.width();
    info.height = size.height();
    window.manager.setMediaFormatInfo(info);
    window.timeline->setTimelineFixedMode(2 * kSecond);
    window.manager.setPlayType(QTLPlayManager::PlayTracks, true);

    const auto isColoured = [&](QPoint place) {
        const QColor shown = window.picture().pixelColor(place);
        return qAbs(shown.red() - colour.red()) < 4 && qAbs(shown.green() - colour.green()) < 4 &&
               qAbs(shown.blue() - colour.blue()) < 4;
    };
    QTRY_VERIFY(window.view->width() > 100 && isColoured({5, 5}));

    QBaseSubtitleInfo line;
    line.text = "A text";
    line.duration = 3000;
    line.alignment = 5;
    line.boxColor = 0xFF000000;
    window.addLine(line);
    QTRY_VERIFY(!isColoured(window.view->rect().center()));

    window.player->OnPlay();
    QTRY_VERIFY(window.timeline->playControl()->playTime() > kSecond);
    QTRY_VERIFY(!window.player->isPlaying());
    QCOMPARE(window.timeline->playControl()->playTime(), 2 * kSecond);
}

void PlainMediaTest::picturesBeginWithTheirFrame()
{
    QTLPlayManager manager(nullptr);
    manager.playDurationChange(10 * kSecond);
    manager.setPlayType(QTLPlayManager::PlayTracks, false);
    auto *player = static_cast<OrvPlayer *>(manager.playObject());
    std::atomic<qint64> time{-1};
    OrvPlayerSetFrameCallback(
        player,
        [](void *context, OrvFrame *frame) {
            *static_cast<std::atomic<qint64> *>(context) = OrvFrameGetTime(frame);
            return 1;
        },
        &time);
    QCOMPARE(OrvPlayerStepFrame(player, 1), 1);  // to the end, so both pictures have been taken
    QTRY_VERIFY(time >= 10 * kSecond);
    manager.playDurationChange(20 * kSecond);
    QTRY_VERIFY(OrvPlayerGetDuration(player) >= 20 * kSecond);
    OrvPlayerSeek(player, 1030000);
    QTRY_COMPARE(time.load(), kSecond);
    OrvPlayerSetFrameCallback(player, nullptr, nullptr);
}

static const RegisterTest<PlainMediaTest> s_registered;

#include "PlainMediaTest.moc"
