#include "PreviewWindow.h"
#include "QAudioDataWidget.h"
#include "QVXVideoShowWidget.h"
#include "RegisterTest.h"
#include "TestMedia.h"

#include <QTest>
#include <QtEndian>

using VX_MEDIA_COM::AudioDataAttribute;

namespace {

/// As the media library hands out its sound.
QByteArray soundOf(const QVector<quint16> &samples)
{
    QByteArray sound(40, 0);
    const quint32 length = qToLittleEndian(quint32(samples.size() * 2));
    sound.append(reinterpret_cast<const char *>(&length), 4);
    sound.append(reinterpret_cast<const char *>(samples.constData()), samples.size() * 2);
    return sound;
}

}  // namespace

/// The level of the sound, shown where there is no picture.
class AudioLevelTest : public QObject
{
    Q_OBJECT

private slots:
    void countsLevels();
    void drawsWhatItHears_data();
    void drawsWhatItHears();
    void theFixedKindRefreshesAtOnce();
    void showsSoundWithoutPicture();
};

void AudioLevelTest::countsLevels()
{
    const QVector<quint16> samples{0, 0, 32768, 32768, 65535, 65535, 1000, 3000};
    unsigned levels[4];
    QVERIFY(!VX_MEDIA_COM::TransData(samples.data(), 8, levels, 4, 10, false));
    QCOMPARE(QVector<unsigned>(levels, levels + 4), (QVector<unsigned>{0, 5, 9, 0}));
    VX_MEDIA_COM::TransData(samples.data(), 8, levels, 4, 0, false);
    QCOMPARE(levels[3], 2000u);

    // Fewer samples than bars
    VX_MEDIA_COM::TransData(samples.data() + 3, 2, levels, 4, 0, false);
    QCOMPARE(QVector<unsigned>(levels, levels + 4),
             (QVector<unsigned>{32768, 32768, 65535, 65535}));

    const quint16 flat[] = {500, 505, 495, 510};
    QVERIFY(VX_MEDIA_COM::TransData(flat, 4, levels, 2, 10, true));
    QVERIFY(!VX_MEDIA_COM::TransData(samples.data(), 8, levels, 2, 10, true));
}

void AudioLevelTest::drawsWhatItHears_data()
{
    QTest::addColumn<int>("style");
    QTest::addColumn<bool>("peaks");
    QTest::newRow("blocks") << int(AudioDataAttribute::DrawBlocks) << false;
    QTest::newRow("blocks with peaks") << int(AudioDataAttribute::DrawBlocks) << true;
    QTest::newRow("line") << int(AudioDataAttribute::DrawLine) << false;
}

/// The height of the ink over each quarter of the widget.
void AudioLevelTest::drawsWhatItHears()
{
    QFETCH(int, style);
    QFETCH(bool, peaks);
    QBaseAudioDataWidget widget;
    widget.resize(400, 100);
    AudioDataAttribute look;
    look.barWidth = 8;
    look.barSpacing = 2;
    look.unitHeight = 3;
    look.unitSpacing = 2;
    look.drawStyle = style;
    look.showPeak = peaks;
    look.peakColor = Qt::red;
    widget.setAudioDataAttribute(look);
    widget.setBackgroundColor(Qt::black);
    widget.show();

    const auto heights = [&widget] {
        const QImage image = widget.grab().toImage();
        QVector<int> tops;
        for (int x : {53, 153, 253, 353}) {
            int y = 0;
            while (y < 99 && image.pixelColor(x, y).lightness() < 100)
                ++y;
            tops << (99 - y) / 10 * 10;
        }
        return tops;
    };
    QVector<quint16> samples(400);
    for (int i = 0; i < 400; ++i)
        samples[i] = quint16(i / 100 * 20000);
    QByteArray sound = soundOf(samples);
    QVERIFY(!widget.setAudioData(reinterpret_cast<uchar *>(sound.data()), 8000));
    const QVector<int> shown = heights();
    QVERIFY2(shown[0] == 0 && shown[1] < shown[2] && shown[2] < shown[3] && shown[3] >= 80,
             qPrintable(QString("%1 %2 %3").arg(shown[1]).arg(shown[2]).arg(shown[3])));
    QVERIFY(heights() == QVector<int>({0, 0, 0, 0}));  // nothing new

    // After silence only the peaks are left, a pixel lower.
    sound = soundOf(QVector<quint16>(400));
    widget.setAudioData(reinterpret_cast<uchar *>(sound.data()), 8000);
    QCOMPARE(heights()[3] > 0, peaks);
    QVERIFY(widget.setAudioData(nullptr, 0));
    QCOMPARE(heights(), QVector<int>({0, 0, 0, 0}));
}

void AudioLevelTest::theFixedKindRefreshesAtOnce()
{
    QAudioDataWidget widget(nullptr, nullptr);
    widget.setBackgroundColor(Qt::black);
    widget.resize(100, 100);
    widget.show();
    const QImage empty = widget.grab().toImage();
    QByteArray sound = soundOf(QVector<quint16>(400, 40000));
    widget.setAudioData(reinterpret_cast<uchar *>(sound.data()), 8000);
    const QImage bars = widget.grab().toImage();
    QVERIFY(bars != empty);
    QTest::qSleep(2);  // the clock counts whole milliseconds
    widget.refreshTimer();
    QCOMPARE(widget.grab().toImage(), bars);
}

void AudioLevelTest::showsSoundWithoutPicture()
{
    TestMedia media;
    PreviewWindow window;
    window.show();
    QVERIFY(window.open(media.make("tone.mp3", "-f lavfi -i sine=d=3")));
    QTRY_VERIFY(window.player->AudioDataWidget()->isVisible());
    QVERIFY(!window.view->isVisible());

    QByteArray heard;
    connect(window.player, &QBasePlayWidget::emitAudioData, this, [&](const uchar *data, int) {
        if (data)
            heard = QByteArray(reinterpret_cast<const char *>(data), 4);
    });
    window.player->OnPlay();
    QTRY_COMPARE(heard, QByteArray("RIFF"));
}

static const RegisterTest<AudioLevelTest> s_registered;

#include "AudioLevelTest.moc"
