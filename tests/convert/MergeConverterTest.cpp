#include "ConvertSamples.h"
#include "QVXMergeConverter.h"
#include "RegisterTest.h"
#include "SmallDisk.h"

#include <QRandomGenerator>

class MergeConverterTest : public QObject
{
    Q_OBJECT

    using Controller = CountedHandle<QBaseConvertController>;

    static Controller controllerOf(const QBaseConverterInfo &info)
    {
        auto controller = Controller::adopt(new QBaseConvertController);
        *controller->converterInfo() = info;
        return controller;
    }

    Controller output(const QString &name) const
    {
        QBaseConverterInfo info = m_samples.job(name);
        info.video = {OrvCodecMjpeg, 160, 90, 0, 0, 0, 0, 100};
        info.audio = {OrvCodecFlac, 48000, 1};
        return controllerOf(info);
    }

    /// 0.4 s of the film from 1 s on, 0.4 s of another program's tone, 0.4 s of grey film.
    Controller segment(int number) const
    {
        QBaseConverterInfo info = m_samples.job("unused");
        info.trim = {number == 0 ? 1000000 : 0, number == 2 ? 800000 : 400000};
        if (number == 1) {
            info.inputPath = m_samples.path("two.ts");
            info.isAlternativeInput = true;
            info.selection.programIndex = 1;
        } else if (number == 2) {
            info.videoEffect.saturation = 0;
            info.audioEffect.speed = 200;
        }
        return controllerOf(info);
    }

    ConvertSamples m_samples;

private slots:
    void initTestCase()
    {
        m_samples.film();
        m_samples.make("two.ts", "-f lavfi -i sine=440:d=1 -f lavfi -i sine=800:d=1 -map 0 -map 1 "
                                 "-program st=0 -program st=1");
    }

    void segmentsFollowEachOtherWheneverTheyCome()
    {
        QVXMergeConverter merger;
        const ConvertLog log(merger);
        QVERIFY(merger.startConvert(output("stepwise.mkv").get()));
        QCOMPARE(log.states(), "");
        for (int i = 0; i < 3; ++i) {
            QVERIFY(merger.addMergerTask(segment(i).get()));
            QTRY_COMPARE(log.states(), QString(" 5 4").repeated(i + 1).trimmed());
            QVERIFY(qAbs(m_samples.seconds("stepwise.mkv") - 0.4 * (i + 1)) < 0.05);
            QVERIFY(i > 0 || log.hasRisenToTheEnd());
        }
        const auto differs = [this](double second, double filmSecond, const QString &filters) {
            return worstDifference(
                m_samples.picture("stepwise.mkv", second, "scale=16:9"),
                m_samples.picture("film.mkv", filmSecond, filters + "scale=16:9"));
        };
        QVERIFY(differs(0.2, 1.2, "") < 5);
        QVERIFY(differs(0.6, 0, "drawbox=c=black:t=fill,") < 5);
        QVERIFY(differs(1.0, 0.4, "hue=s=0,") < 5);
        const QVector<float> sound = m_samples.sound("stepwise.mkv");
        QVERIFY(amplitude(sound, 440, 0.05, 0.35) > 0.1);
        QVERIFY(amplitude(sound, 800, 0.45, 0.75) > 0.1);
        QVERIFY(amplitude(sound, 440, 0.9, 1.0) > 0.1);

        QVERIFY(merger.startConvert(output("at once.mkv").get()));
        QVERIFY(merger.pauseConvert());
        for (int i = 0; i < 3; ++i)
            QVERIFY(merger.addMergerTask(segment(i).get()));
        QVERIFY(merger.continueConvert());
        QTRY_VERIFY(log.states().count('4') == 4);
        QCOMPARE(m_samples.contentSum("at once.mkv"), m_samples.contentSum("stepwise.mkv"));
    }

    void segmentDuringTheLastStepsOfTheThreadIsReported()
    {
        QVXMergeConverter merger;
        const ConvertLog log(merger);
        std::atomic<bool> hasEnded{false};
        const auto linger = [&](int state) {
            if (state == QVXConverter::kDone)
                lingerAfter(hasEnded);
        };
        connect(&merger, &QVXConverter::emitConvertState, this, linger, Qt::DirectConnection);
        const Controller second = segment(2);
        QVERIFY(merger.startConvert(output("late.mkv").get()));
        QVERIFY(merger.addMergerTask(segment(0).get()));
        QTRY_VERIFY(hasEnded);
        QVERIFY(merger.addMergerTask(second.get()));
        QTRY_COMPARE(log.states(), "5 4 5 4");
        QVERIFY(merger.stopConvert());
        QVERIFY(qAbs(m_samples.seconds("late.mkv") - 0.8) < 0.05);
    }

    void whatCannotBeMergedIsRefused()
    {
        QVXMergeConverter merger;
        const ConvertLog log(merger);
        QVERIFY(!merger.addMergerTask(segment(0).get()));
        QVERIFY(!merger.startConvert(output("out.unknown").get()));
        QVERIFY(!merger.addMergerTask(segment(0).get()));

        const Controller whole = output("self.mkv");
        QBaseConverterInfo &info = *whole->converterInfo();
        QVERIFY(QFile::copy(m_samples.film(), info.outputPath));
        QVERIFY(merger.startConvert(whole.get()));
        for (const QString &input : {info.outputPath, QString("/nowhere"), QString()}) {
            info.inputPath = input;
            QVERIFY(!merger.addMergerTask(whole.get()));
        }
        QVERIFY(merger.stopConvert());
        QVERIFY(!merger.addMergerTask(segment(0).get()));
        QCOMPARE(log.states(), "");
        QVERIFY(m_samples.read("self.mkv") == m_samples.read("film.mkv"));
    }

    void stopLeavesTheOlderFile()
    {
        const Controller whole = output("older.mkv");
        m_samples.write("older.mkv", "older");
        const QStringList files = m_samples.filesBeside(m_samples.film());
        QVXMergeConverter merger;
        const ConvertLog log(merger);
        QVERIFY(merger.startConvert(whole.get()) && merger.pauseConvert());
        QVERIFY(merger.addMergerTask(segment(0).get()));
        QVERIFY(merger.stopConvert());
        QCOMPARE(log.states(), "8 5 3");
        QVERIFY(log.hasRisenToTheEnd());
        QCOMPARE(m_samples.read("older.mkv"), "older");
        QCOMPARE(m_samples.filesBeside(m_samples.film()), files);
    }

    void anyCallAtAnyMomentEndsWell()
    {
        const QTemporaryDir folder;
        const Controller whole = output("unused");
        whole->converterInfo()->outputPath = folder.filePath("any.mkv");
        QRandomGenerator random(3);
        for (int round = 0; round < 4; ++round) {
            QVXMergeConverter merger;
            const ConvertLog log(merger);
            for (int start = 0; start < 2; ++start) {
                QVERIFY(merger.startConvert(whole.get()));
                for (int call = 0; call < 12; ++call) {
                    QThread::msleep(random.bounded(15u));
                    if (call % 4 == 0)
                        QVERIFY(merger.addMergerTask(segment(random.bounded(3)).get()));
                    random.bounded(3) == 0 ? merger.pauseConvert() : merger.continueConvert();
                }
                merger.continueConvert();
            }
            QVERIFY(!log.states().contains('6'));
        }
        QVERIFY(m_samples.filesBeside(folder.filePath("any.mkv")).filter(".part").isEmpty());
    }

    void fullDiskFailsTheMerge()
    {
        const bool isMounted = SmallDisk::use([this](const QString &folder) {
            QBaseConverterInfo info = m_samples.job("unused");
            info.outputPath = folder + "/out.wav";
            const Controller both = controllerOf(info);
            QVXMergeConverter merger;
            const ConvertLog log(merger);
            QVERIFY(merger.startConvert(both.get()) && merger.addMergerTask(both.get()));
            QVERIFY(merger.wait(120000));
            QCOMPARE(log.states(), "5 6");
            QVERIFY(!merger.addMergerTask(both.get()));
            QCOMPARE(m_samples.filesBeside(info.outputPath), QStringList());
        });
        if (!isMounted)
            QSKIP("no file system may be mounted here");
    }
};

static RegisterTest<MergeConverterTest> registered("asan tsan");

#include "MergeConverterTest.moc"
