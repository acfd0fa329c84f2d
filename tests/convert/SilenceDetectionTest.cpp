#include "ConvertSamples.h"
#include "QMediaSilenceDetectionThread.h"
#include "RegisterTest.h"
#include "TaskLog.h"

class SilenceDetectionTest : public QObject
{
    Q_OBJECT

    /// Ten seconds that hum just below the threshold, with a soft tone from 0.2 s to 3 s and from
    /// 3.4 s to `end`.
    QString sample(double end, const QString &extension = "flac") const
    {
        return m_samples.make(QString("to%1.%2").arg(end).arg(extension),
                              QString("-f lavfi -i aevalsrc='sin(2000*t)*if(between(t,0.2,3)+"
                                      "between(t,3.4,%1),0.002,0.0005)':d=10:s=48000")
                                  .arg(end));
    }

    /// In tenths of a second.
    static QString sectionsOf(const QMediaSilenceDetectionThread &scan)
    {
        QList<qint64> times = {-1};
        scan.getValidSection(times);
        QStringList tenths;
        for (const qint64 time : times)
            tenths << QString::number(qRound(time / 1e5));
        return tenths.join(' ');
    }

    TestMedia m_samples;

private slots:
    void sections_data()
    {
        QTest::addColumn<QString>("file");
        QTest::addColumn<int>("silenceMs");
        QTest::addColumn<int>("validMs");
        QTest::addColumn<QString>("expected");
        QTest::newRow("merged") << sample(9) << 500 << 1000 << "0 90";
        QTest::newRow("apart") << sample(9) << 300 << 1000 << "0 30 34 90";
        QTest::newRow("in AAC") << sample(9, "m4a") << 100 << 1000 << "2 30 34 90";
        QTest::newRow("short silence at the end") << sample(9.7) << 500 << 1000 << "0 100";
        QTest::newRow("sound to the end") << sample(11) << 100 << 1000 << "2 30 34 100";
        QTest::newRow("short sound is dropped first") << sample(9) << 500 << 3000 << "34 90";
        QTest::newRow("all too short") << sample(9) << 500 << 6000 << "";
        QTest::newRow("no silence length") << sample(9) << 0 << 0 << "2 30 34 90";
        const QString mute = m_samples.make("mute.avi", "-f lavfi -i color=s=32x32:d=1");
        QTest::newRow("no sound") << mute << 0 << 0 << "";
        QTest::newRow("no file") << "/nowhere" << 0 << 0 << "";
        QTest::newRow("no path") << "" << 0 << 0 << "";
    }

    void sections()
    {
        QFETCH(QString, file);
        QFETCH(int, silenceMs);
        QFETCH(int, validMs);
        QMediaSilenceDetectionThread scan;
        const TaskLog log(scan);
        QVERIFY(scan.startDetect(file, silenceMs * 1000, validMs * 1000));
        QTRY_COMPARE(log.finishCount, 1);
        QTEST(sectionsOf(scan), "expected");
        QVERIFY(log.hasRisenToTheEnd() && !scan.getIsProgressing());
        QCOMPARE(log.progress.size() >= 100, file.contains("/to"));
    }

    void stoppedScanHasNoResultAndEveryStartRuns()
    {
        const QString file = sample(9);
        std::atomic<bool> hasEnded{false};
        std::atomic<bool> stops{false};
        QMediaSilenceDetectionThread scan;
        const TaskLog log(scan);
        QVERIFY(!scan.stopDetect());
        const auto stopHalfWay = [&](int percent) {
            if (stops && percent == 50)
                QVERIFY(scan.getIsProgressing() && scan.stopDetect());
        };
        connect(&scan, &MediaTaskThread::emitProgress, this, stopHalfWay, Qt::DirectConnection);
        connect(
            &scan, &MediaTaskThread::emitFinish, this, [&] { lingerAfter(hasEnded); },
            Qt::DirectConnection);
        QVERIFY(scan.startDetect(file, 0, 0));
        QTRY_VERIFY(hasEnded);
        QCOMPARE(sectionsOf(scan), "2 30 34 90");

        stops = true;
        QVERIFY(scan.startDetect(file, 0, 0));
        QTRY_COMPARE(log.finishCount, 2);
        QCOMPARE(sectionsOf(scan), "");

        stops = false;
        for (int i = 0; i < 10; ++i) {
            QVERIFY(scan.startDetect(file, i * 100000, 0));
            QThread::msleep(i);
        }
        QTRY_COMPARE(log.finishCount, 12);
        QCOMPARE(sectionsOf(scan), "0 90");
    }
};

static RegisterTest<SilenceDetectionTest> registered("tsan");

#include "SilenceDetectionTest.moc"
