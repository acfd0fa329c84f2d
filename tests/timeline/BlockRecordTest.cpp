#include "QBaseMediaDataController.h"
#include "QEffectController.h"
#include "QMediaBlockChunk.h"
#include "QTLAudioController.h"
#include "QTLBasePrivateCommonApi.h"
#include "QTimelinePrivate.h"
#include "RegisterTest.h"

#include <QFontMetrics>
#include <QTest>

namespace {

/// Counts how many of its kind are alive.
class CountedData : public QBaseMediaDataController
{
public:
    explicit CountedData(int &alive)
        : QBaseMediaDataController(&alive)
        , m_alive(alive)
    {
        ++m_alive;
    }
    ~CountedData() override { --m_alive; }
    QBaseMediaDataController *mediaClone() override { return new CountedData(m_alive); }

private:
    int &m_alive;
};

}  // namespace

class BlockRecordTest : public QObject
{
    Q_OBJECT

private slots:
    void timesAndPixels();
    void timeTexts_data();
    void timeTexts();
    void longTextsWrap();
    void linesAreCut_data();
    void linesAreCut();
    void mediaTypeSetsFlags_data();
    void mediaTypeSetsFlags();
    void trimsOfTheSource_data();
    void trimsOfTheSource();
    void visibleLengthHasMinimum();
    void effectsRaiseMinimumDuration();
    void copyHoldsItsOwnData();
    void mediaDataMayBeGivenAgain();
    void attributesReachHighWords();
};

void BlockRecordTest::timesAndPixels()
{
    QTimelinePrivate scale;  // 2 pixels per second
    QCOMPARE(scale.PosConvertTime(1), qint64(500000));
    QCOMPARE(scale.PosConvertTime(-3), qint64(-1499999));
    QCOMPARE(scale.timeConvertPos(250000), 0.5);
    QCOMPARE(scale.timeConvertVisiblePos(250000), 1);
    QCOMPARE(scale.timeConvertVisiblePos(249999), 0);
    scale.setSecondPixelLen(49.0);
    QCOMPARE(scale.PosConvertTime(49), qint64(1000000));
    scale.setSecondPixelLen(40000.0);
    QVERIFY(scale.timeConvertVisiblePos(100 * 3600 * qint64(1000000)) > 2000000000);

    QVERIFY(QTimelinePrivate::equalDouble(1.0, 1.0000005));
    QVERIFY(!QTimelinePrivate::equalDouble(1.0, 1.0000011));
}

void BlockRecordTest::timeTexts_data()
{
    QTest::addColumn<qint64>("time");
    QTest::addColumn<QString>("text");
    QTest::newRow("below a millisecond") << qint64(999) << "00:00:00.000";
    QTest::newRow("negative") << qint64(-5) << "00:00:00.000";
    QTest::newRow("all parts") << qint64(3723456789) << "01:02:03.456";
    QTest::newRow("many hours") << 100 * 3600 * qint64(1000000) << "100:00:00.000";
}

void BlockRecordTest::timeTexts()
{
    QFETCH(qint64, time);
    QTEST(QTimelinePrivate::timeConvertSting(time), "text");
}

void BlockRecordTest::longTextsWrap()
{
    const QFont font;
    const QFontMetrics metrics(font);
    QCOMPARE(QTimelinePrivate::splitStringline("a  b", font), QString("a  b"));

    const QString word(40, 'w');
    const QString text = "one two " + word + " three four five six seven eight nine ten eleven";
    const QString wrapped = QTimelinePrivate::splitStringline(text, font);
    const QStringList lines = wrapped.split('\n');
    QVERIFY(lines.size() > 2);
    for (const QString &line : lines)
        QVERIFY2(metrics.boundingRect(QRect(), Qt::TextSingleLine, line).width() <= 200,
                 qPrintable(line));
    // Only blanks were replaced, and the long word was broken without losing a letter.
    QCOMPARE(QString(wrapped).remove('\n').remove(' '), QString(text).remove(' '));
}

void BlockRecordTest::linesAreCut_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<int>("maxLines");
    QTest::addColumn<QString>("cut");
    QTest::newRow("too many") << "a\nb\nc" << 2 << "a\nb\n...";
    QTest::newRow("just fits") << "a\nb" << 2 << "a\nb";
    QTest::newRow("none wanted") << "a\nb" << 0 << "...";
}

void BlockRecordTest::linesAreCut()
{
    QFETCH(QString, text);
    QFETCH(int, maxLines);
    QTEST(QTimelinePrivate::cutStringLine(text, maxLines), "cut");
}

void BlockRecordTest::mediaTypeSetsFlags_data()
{
    QTest::addColumn<int>("type");
    QTest::addColumn<QList<bool>>("stretchAudioVideo");
    QTest::newRow("text") << int(MediaText) << QList<bool>{true, false, false};
    QTest::newRow("audio") << int(MediaAudio) << QList<bool>{false, true, false};
    QTest::newRow("template") << int(MediaTemplate) << QList<bool>{true, false, true};
    QTest::newRow("both") << (MediaVideo | MediaAudio) << QList<bool>{false, true, true};
}

void BlockRecordTest::mediaTypeSetsFlags()
{
    QFETCH(int, type);
    QMediaBlockChunk block;
    block.setMediaType(blockMediaType(type));
    const QList<bool> flags{block.stretchEnable(), block.getHaveAudioEnable(),
                            block.getHaveVideoEnable()};
    QTEST(flags, "stretchAudioVideo");
}

void BlockRecordTest::trimsOfTheSource_data()
{
    QTest::addColumn<int>("type");
    QTest::addColumn<bool>("speedEditing");
    QTest::addColumn<QList<qint64>>("startLengthEnd");
    QTest::newRow("text") << int(MediaText) << false << QList<qint64>{0, 9, 0};
    QTest::newRow("video") << int(MediaVideo) << false << QList<qint64>{5, 9, 6};
    QTest::newRow("video with speed") << int(MediaVideo) << true << QList<qint64>{0, 9, 0};
}

/// With speed editing its controller answers, and one that was not made yet answers like a new one.
void BlockRecordTest::trimsOfTheSource()
{
    QFETCH(int, type);
    QFETCH(bool, speedEditing);
    QMediaBlockChunk block;
    block.setMediaType(blockMediaType(type));
    block.setBlockDuration(9);
    block.setTrimLeftTimeLeng(5);
    block.setTrimRightTimeLeng(6);
    QTLBasePrivateCommonApi::setEitdSpeedEnable(speedEditing);
    const auto trims = [&block] {
        return QList<qint64>{block.getTrimStartTime(), block.getTrimDuration(),
                             block.getTrimRightTime()};
    };
    const QList<qint64> before = trims();
    const bool made = block.getSpeedRateController() != nullptr;
    const QList<qint64> after = trims();
    QTLBasePrivateCommonApi::setEitdSpeedEnable(false);
    QTEST(before, "startLengthEnd");
    QCOMPARE(after, before);
    QCOMPARE(made, speedEditing);
}

void BlockRecordTest::visibleLengthHasMinimum()
{
    const QTimelinePrivate scale;  // 2 pixels per second
    QMediaBlockChunk block;
    block.setBlockStartTime(1250000);
    block.setBlockDuration(1000000);
    block.savePressValue();
    block.setBlockStartTime(0);
    QCOMPARE(block.getPhysicalStartX(&scale, true), 2.5);
    QCOMPARE(block.getVisibleStartX(&scale, true), 3);
    QCOMPARE(block.getVisibleStartX(&scale, false), 0);
    QCOMPARE(block.getVisibleLength(&scale, false), 3);
    QTest::ignoreMessage(QtWarningMsg, "Warning:timeConvertPos TimelineInfo() is empty 1");
    QCOMPARE(block.getPhysicalLength(nullptr, false), 0.0);
}

void BlockRecordTest::effectsRaiseMinimumDuration()
{
    QMediaBlockChunk block;
    block.setMediaType(MediaText);
    QCOMPARE(block.getMinimumDuration(), qint64(1000));
    block.getEffectController()->addHeadTailHead(2000);
    block.getEffectController()->addHeadTailLast(3000);
    QCOMPARE(block.getMinimumDuration(), qint64(5000));
    QCOMPARE(block.getMinimumDurationNoEffect(false), qint64(1000));
    block.getEffectController()->setRatioChangeEnable(true);
    QCOMPARE(block.getMinimumDuration(), qint64(1000));
}

void BlockRecordTest::copyHoldsItsOwnData()
{
    int alive = 0;
    QMediaBlockChunk copy;
    {
        QMediaBlockChunk source;
        source.setMediaType(MediaVideo);
        source.setBlockName("name");
        source.setBlockStartTime(7);
        source.setBlockDuration(9);
        source.setTrimLeftTimeLeng(5);
        source.setBlockSpeed(2000);
        source.setStretchEnable(true);  // not what the media type says
        source.setVariant(42);
        source.setBoolValue("VXTL_MEDIA_REVERSE_KEY", true);
        source.setAudioBgEnable(true);
        source.getAudioController()->setAudioVolume(0.8);
        source.getEffectController()->addHeadTailHead(3);
        source.SetCheck(2);
        auto *data = new CountedData(alive);
        source.setMediaDataController(data);
        data->release();

        copy.copyBlockData(source);
        QCOMPARE(alive, 2);
        QVERIFY(copy.identity() != source.identity());
    }
    QCOMPARE(alive, 1);
    QCOMPARE(copy.getBlockName(), std::string("name"));
    QCOMPARE(copy.getSortValue(), 7.0);
    QCOMPARE(copy.getBlockDuration(), qint64(9));
    QCOMPARE(copy.getTrimLeftTimeLeng(), qint64(5));
    QCOMPARE(copy.getBlockSpeedRate(), 2.0);
    QVERIFY(copy.stretchEnable());
    QCOMPARE(copy.getVariant().toInt(), 42);
    QVERIFY(copy.getBoolValue("VXTL_MEDIA_REVERSE_KEY"));
    QCOMPARE(copy.getAudioController()->getAudioVolume(false), 0.8);
    QVERIFY(copy.getEffectController()->getHeadTail(true));
    QCOMPARE(copy.GetCheck(), 0);
    // What the source never had is not made.
    QVERIFY(!copy.motionControllerIfAny());
    QVERIFY(!copy.keyframeControllerIfAny());
}

void BlockRecordTest::mediaDataMayBeGivenAgain()
{
    int alive = 0;
    {
        QMediaBlockChunk block;
        auto *data = new CountedData(alive);
        block.setMediaDataController(data);
        data->release();
        block.setMediaDataController(data);
        QCOMPARE(alive, 1);
        QCOMPARE(block.getMediaData(), static_cast<void *>(&alive));
    }
    QCOMPARE(alive, 0);
}

void BlockRecordTest::attributesReachHighWords()
{
    QMediaBlockChunk block;
    for (const int number : {0, 31, 32, 159}) {
        const auto attribute = TL::BlockMediaAttribute(number);
        block.setAttribute(attribute, true);
        QVERIFY(block.getAttribute(attribute));
        QMediaBlockChunk copy;
        copy.copyBlockData(block);
        block.setAttribute(attribute, false);
        QVERIFY(!block.getAttribute(attribute));
        QVERIFY(copy.getAttribute(attribute));
    }
    block.setAttribute(TL::BlockMediaAttribute(40), true);
    QCOMPARE(block.highAttribute()[0], 1u << 8);
    QCOMPARE(block.lowAttribute(), 0u);
}

static const RegisterTest<BlockRecordTest> s_registered("asan");

#include "BlockRecordTest.moc"
