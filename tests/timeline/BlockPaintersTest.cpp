#include "EditedTimeline.h"
#include "QBaseAudioRefreshObject.h"
#include "QBlockTipsWgt.h"
#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QMediaBlockChunk.h"
#include "QTLAudioController.h"
#include "QTLAudioDelegate.h"
#include "QTLHeadTailDelegate.h"
#include "QTLSpeedRateController.h"
#include "QTimelinePrivate.h"
#include "QTrackBlockDelegate.h"
#include "QTrackOptionItem.h"
#include "RegisterTest.h"

#include <QPainter>
#include <QScrollBar>
#include <QStyleOptionViewItem>
#include <QTest>

namespace {

/// The same level everywhere.
class EvenSound : public QBaseAudioRefreshObject
{
public:
    explicit EvenSound(float level)
        : m_level(level)
    {
    }

    void prepareAudioData(qint64, qint64, int count, qint64) override
    {
        m_levels.assign(size_t(count), m_level);
    }
    void reloadAudioData() override {}
    const float *audioData(int &count) override
    {
        count = int(m_levels.size());
        return m_levels.data();
    }

private:
    float m_level;
    std::vector<float> m_levels;
};

}  // namespace

class BlockPaintersTest : public QObject
{
    Q_OBJECT

private slots:
    void thumbnailSizes_data();
    void thumbnailSizes();
    void soundTakesItsArea();
    void waveformFollowsVolumeAndFades();
    void effectGrips_data();
    void effectGrips();
    void tipsWrap();
};

void BlockPaintersTest::thumbnailSizes_data()
{
    QTest::addColumn<QRect>("place");
    QTest::addColumn<double>("ratio");
    QTest::addColumn<int>("contentHeight");
    QTest::addColumn<QRect>("result");
    const QRect open(-1, -1, -1, -1);
    QTest::newRow("low block") << open << 1.0 << 40 << QRect(8, -1, 34, 34);
    QTest::newRow("high block") << open << 1.0 << 70 << QRect(8, -1, 50, 50);
    QTest::newRow("wide picture") << open << 16.0 / 9.0 << 40 << QRect(8, -1, 60, 34);
    QTest::newRow("height that fits") << QRect(0, -1, -1, 60) << 1.5 << 80 << QRect(0, -1, 90, 60);
    QTest::newRow("height that does not")
        << QRect(0, -1, -1, 60) << 1.5 << 30 << QRect(0, -1, 45, 30);
}

void BlockPaintersTest::thumbnailSizes()
{
    QFETCH(QRect, place);
    QFETCH(double, ratio);
    QFETCH(int, contentHeight);
    QTrackBlockDelegate painter(nullptr);
    QTrackBlockDrawAttribute attribute = painter.drawAttribute();
    attribute.iconRect = place;
    attribute.iconRatioWidth = ratio;
    painter.setDrawAttribute(attribute);
    QTEST(painter.iconAreaRect(contentHeight), "result");
}

void BlockPaintersTest::soundTakesItsArea()
{
    QTrackBlockDelegate painter(nullptr);
    QTLAudioDelegate *sound = painter.audioDelegate();
    const QRect rect(10, 5, 100, 50);
    QMediaBlockChunk block;
    block.setMediaType(MediaAudio);
    QCOMPARE(sound->audioDrawRect(rect, &block), rect);
    block.setMediaType(MediaVideo);
    QCOMPARE(sound->audioDrawRect(rect, &block), QRect(10, 35, 100, 20));
    QCOMPARE(sound->audioVolumeRect(QRect(0, 0, 100, 20)).top(), 8);
    QCOMPARE(sound->audioVolumeRect(QRect(0, 0, 100, 100)).top(), 15);
}

void BlockPaintersTest::waveformFollowsVolumeAndFades()
{
    EditedTimeline edited;
    edited.timeline.TimelineInfo()->setSecondPixelLen(10);
    edited.timeline.TimelineInfo()->getViewHScorllBar()->setPageStep(300);
    QMediaBlockChunk block;
    block.setMediaType(MediaAudio);
    block.setBlockDuration(20 * EditedTimeline::kSecond);
    QTLAudioController *audio = block.getAudioController();
    audio->setMediaRefreshObject(new EvenSound(0.8f));
    audio->setFadeInTime(4 * EditedTimeline::kSecond);
    QTLAudioDelegate painter(nullptr);
    painter.setTimelineWgt(&edited.timeline);

    const auto heights = [&] {
        QImage image(300, 100, QImage::Format_RGB32);
        image.fill(Qt::black);
        QPainter imagePainter(&image);
        const bool drawn = painter.drawAudioData(&imagePainter, QRect(0, 0, 200, 100), &block);
        imagePainter.end();
        const auto height = [&image](int x) {
            int rows = 0;
            while (rows < 100 && image.pixelColor(x, 99 - rows) != QColor(Qt::black))
                ++rows;
            return rows;
        };
        return drawn ? QVector<int>{height(20), height(100), height(250)} : QVector<int>();
    };
    QCOMPARE(heights(), QVector<int>());  // switched off
    painter.setAudioDrawEnable(true);
    const QVector<int> normal = heights();
    QVERIFY(qAbs(normal.at(0) - 40) <= 2);
    QVERIFY(qAbs(normal.at(1) - 80) <= 2);
    QCOMPARE(normal.at(2), 0);
    audio->setAudioVolume(1.0);
    QVERIFY(heights().at(1) >= 99);
}

void BlockPaintersTest::effectGrips_data()
{
    QTest::addColumn<bool>("head");
    QTest::addColumn<int>("width");
    QTest::addColumn<int>("lines");
    for (const auto &[width, head, tail] :
         {std::tuple(4, 0, 1), {5, 1, 1}, {6, 1, 2}, {7, 2, 2}, {8, 2, 3}, {30, 3, 3}}) {
        QTest::addRow("head of %d pixels", width) << true << width << head;
        QTest::addRow("tail of %d pixels", width) << false << width << tail;
    }
}

void BlockPaintersTest::effectGrips()
{
    QFETCH(bool, head);
    QFETCH(int, width);
    QFETCH(int, lines);
    EditedTimeline edited;
    edited.timeline.TimelineInfo()->setSecondPixelLen(10);
    QMediaBlockChunk *block = edited.addLine(1, 0, 10, QString());
    QEffectController *effects = block->getEffectController();
    const qint64 duration = width * EditedTimeline::kSecond / 10;
    QVERIFY(head ? effects->addHeadTailHead(duration) : effects->addHeadTailLast(duration));

    QTLHeadTailDelegate painter(nullptr);
    painter.setTimelineWgt(&edited.timeline);
    QPalette colors = painter.palette();
    colors.setColor(QPalette::Inactive, QPalette::LinkVisited, Qt::red);
    painter.setPalette(colors);
    const auto gripLines = [&] {
        QImage image(100, 40, QImage::Format_RGB32);
        image.fill(Qt::black);
        QStyleOptionViewItem option;
        option.rect = image.rect();
        QPainter imagePainter(&image);
        painter.paint(&imagePainter, option, QTrackOptionItem(), block);
        int found = 0;
        for (int x = 0; x < image.width(); ++x)
            found += image.pixelColor(x, 20) == QColor(Qt::red);
        return found;
    };
    QCOMPARE(gripLines(), lines);
    painter.setHeadTailDrawHide(true);
    QCOMPARE(gripLines(), lines);
    block->SetCheck(2);
    QCOMPARE(gripLines(), 0);
}

void BlockPaintersTest::tipsWrap()
{
    QWidget parent;
    QBlockTipsWgt tip(&parent);
    const int lineHeight = tip.calcTextSize("x").height();
    tip.setText(QString());
    QCOMPARE(tip.size(), QSize(50, 10));
    tip.setText("One\nTwo");
    QCOMPARE(tip.size(), QSize(70, 2 * lineHeight + 10));

    const QString words = QString("word ").repeated(100).trimmed();
    const QString longWord = QString::fromUtf8("字幕").repeated(100) + " end";
    for (const QString &text : {words, longWord}) {
        const QStringList lines = tip.splitStringline(text).split('\n');
        QVERIFY(lines.size() > 2);
        for (const QString &line : lines) {
            QVERIFY(!line.isEmpty());
            QVERIFY(tip.fontMetrics().horizontalAdvance(line) <= 502);
        }
        QCOMPARE(lines.join(text == words ? " " : ""), text);
    }
}

static const RegisterTest<BlockPaintersTest> s_registered;

#include "BlockPaintersTest.moc"
