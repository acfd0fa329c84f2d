#include "ConvertSamples.h"
#include "QVXMediaInterface.h"
#include "QVXMediaInvertedConverter.h"
#include "RegisterTest.h"
#include "ReplacedCalls.h"
#include "TaskLog.h"

class ReverseClipTest : public QObject
{
    Q_OBJECT

    /// Three pictures.
    QString still() const
    {
        return m_samples.make("short.avi", "-f lavfi -i color=red:64x36:25:0.12");
    }

    ConvertSamples m_samples;

private slots:
    void encipheredClipRunsBackwards()
    {
        m_samples.film();
        const QByteArray plain = m_samples.read("film.mkv");
        OrvStream *const hidden =
            QVXMediaInterface::createCryptStream(m_samples.path("hidden"), 0, true);
        OrvStreamWrite(hidden, plain.data(), plain.size());
        OrvStreamRelease(hidden);

        QVXMediaInvertedConverter job;
        const TaskLog log(job);
        QVERIFY(!job.stopInvertConverter());
        const QString output = QVXMediaInvertedConverter::getTempFileFullPath("a");
        QVERIFY(output.startsWith(QDir::tempPath()));
        QVERIFY(output.endsWith("/Reverse/2bd28f4b8b29a668b676f254c610fe40"));
        QVERIFY(job.startInvertConverter(m_samples.path("\\hidden"), output, 320, 180));
        QTRY_COMPARE(log.finishCount, 1);
        QVERIFY(job.getIsSuccessed() && !job.getIsProgressing() && log.hasRisenToTheEnd());

        QVERIFY(worstDifference(m_samples.picture(output, 0.4, "scale=80:45"),
                                m_samples.picture("film.mkv", 1.56, "scale=80:45")) < 6);
        QVector<float> sound = m_samples.sound(output);
        std::reverse(sound.begin(), sound.end());
        QVERIFY(sound.mid(0, 96000) == m_samples.sound("film.mkv"));
        QVERIFY(sound.size() <= 96048);  // the film tells its end to a millisecond
    }

    void size_data()
    {
        QTest::addColumn<QSize>("size");
        QTest::addColumn<QString>("expected");
        QTest::newRow("reduced") << QSize(1920, 1080) << "h264 1280 720";
        QTest::newRow("made even") << QSize(1920, 1082) << "h264 1280 722";
        QTest::newRow("upright") << QSize(1001, 3000) << "h264 428 1280";
        QTest::newRow("rounded down") << QSize(1000, 3000) << "h264 426 1280";
        QTest::newRow("thin") << QSize(INT_MAX, 1) << "h264 1280 2";
        QTest::newRow("odd") << QSize(641, 480) << "mjpeg 641 480";
        QTest::newRow("none") << QSize(0, 480) << "h264 64 36";
    }

    void size()
    {
        QFETCH(QSize, size);
        QVXMediaInvertedConverter job;
        job.startInvertConverter(still(), m_samples.path("sized"), size.width(), size.height());
        QTRY_VERIFY(job.getIsSuccessed());
        QTEST(m_samples.probe("sized", "stream=codec_name,width,height"), "expected");
    }

    void failuresAreNoSuccess()
    {
        const QString older = m_samples.write("older", "older");
        QVXMediaInvertedConverter job;
        const TaskLog log(job);
        QVERIFY(job.startInvertConverter("/nowhere", older, 64, 36));
        QTRY_COMPARE(log.finishCount, 1);
        QVERIFY(!job.getIsSuccessed());
        QCOMPARE(log.progress, QVector<int>{100});

        ReplacedCalls calls;
        calls.convStart = [](OrvConv *conversion) {
            OrvConvSetTrimRange(conversion, 9000000, 0);  // fails after its start
            return ReplacedCalls::realConvStart(conversion);
        };
        QVERIFY(job.startInvertConverter(still(), older, 64, 36));
        QTRY_COMPARE(log.finishCount, 2);
        job.stopInvertConverter();
        QVERIFY(!job.getIsSuccessed());
        QCOMPARE(m_samples.read("older"), "older");
    }

    void stopLeavesNoFileOfItsOwn_data()
    {
        QTest::addColumn<bool>("isComplete");
        QTest::newRow("midway, an older file stays") << false;
        QTest::newRow("just after the end") << true;
    }

    void stopLeavesNoFileOfItsOwn()
    {
        QFETCH(bool, isComplete);
        const QString input = still();
        const QString output = m_samples.write("older", "older");
        QStringList files = m_samples.filesBeside(output);
        ReplacedCalls calls;
        QVXMediaInvertedConverter job;
        const TaskLog log(job);
        calls.convStart = [&](OrvConv *conversion) {
            if (isComplete && ReplacedCalls::realConvStart(conversion)) {
                while (!OrvConvIsFinished(conversion))
                    QThread::yieldCurrentThread();
            }
            return job.stopInvertConverter();
        };
        QVERIFY(job.startInvertConverter(input, output, 64, 36));
        QTRY_COMPARE(log.finishCount, 1);
        job.stopInvertConverter();
        QVERIFY(!job.getIsSuccessed());
        QCOMPARE(m_samples.read("older"), isComplete ? "" : "older");
        if (isComplete)
            files.removeOne("older");
        QCOMPARE(m_samples.filesBeside(output), files);
    }

    void everyStartRuns()
    {
        const QString film = m_samples.film();
        const QString input = still();
        std::atomic<bool> hasEnded{false};
        QVXMediaInvertedConverter job;
        const TaskLog log(job);
        connect(
            &job, &MediaTaskThread::emitFinish, this, [&] { lingerAfter(hasEnded); },
            Qt::DirectConnection);
        QVERIFY(job.startInvertConverter(input, m_samples.path("first"), 64, 36));
        QTRY_VERIFY(hasEnded);
        for (int i = 0; i < 6; ++i) {
            QVERIFY(job.startInvertConverter(film, m_samples.path("cut short"), 320, 180));
            QThread::msleep(i * 15);
        }
        QVERIFY(job.startInvertConverter(input, m_samples.path("last"), 32, 18));
        QTRY_COMPARE(log.finishCount, 8);
        QVERIFY(job.getIsSuccessed());
        QCOMPARE(m_samples.probe("last", "stream=width"), "32");
    }
};

static RegisterTest<ReverseClipTest> registered("asan tsan");

#include "ReverseClipTest.moc"
