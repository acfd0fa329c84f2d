#include "ConvertSamples.h"
#include "OwnerRights.h"
#include "RegisterTest.h"
#include "ReplacedCalls.h"
#include "SmallDisk.h"
#include "TagTools.h"

#include <QRandomGenerator>

namespace {

QByteArray contentOf(const QString &path)
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

}  // namespace

/// Pauses, stops, restarts and failures, and what they leave behind.
class ConverterEndsTest : public QObject
{
    Q_OBJECT

    /// A job whose output would be tagged, in a folder where an older, tagged one lies.
    QBaseConverterInfo replacingJob(const QString &folder) const
    {
        QBaseConverterInfo info = m_samples.job("unused");
        info.video.codecId = OrvCodecNone;
        info.outputPath = folder + "/song.wav";
        QFile::copy(m_samples.path("older.wav"), info.outputPath);
        return info;
    }

    bool isUntouched(const QString &output) const
    {
        return contentOf(output) == m_samples.read("older.wav") &&
               m_samples.filesBeside(output) == QStringList{"song.wav"};
    }

    ConvertSamples m_samples;

private slots:
    void initTestCase()
    {
        m_samples.film();
        m_samples.make("older.wav", "-f lavfi -i sine=d=0.01 -metadata title=Older");
    }

    void idleConverterHasNothingToDo()
    {
        QVXConverter converter;
        const ConvertLog log(converter);
        QVERIFY(!converter.startConvert(nullptr));
        QVERIFY(!converter.pauseConvert() && !converter.continueConvert());
        QCOMPARE(log.states(), "");
        converter.start();
        QTRY_COMPARE(converter.convertState(), 6);
        QVERIFY(converter.stopConvert());
    }

    void stopInEachState_data()
    {
        QTest::addColumn<int>("state");
        QTest::addColumn<QString>("states");
        QTest::newRow("started") << 0 << "0 3";
        QTest::newRow("prepared") << 1 << "0 1 3";
        QTest::newRow("bound") << 2 << "0 1 2 3";
        QTest::newRow("running") << 5 << "0 1 2 5 3";
    }

    void stopInEachState()
    {
        QFETCH(int, state);
        QFETCH(QString, states);
        const QTemporaryDir folder;
        QBaseConvertController controller;
        QBaseConverterInfo &info = *controller.converterInfo() = replacingJob(folder.path());
        if (state == QVXConverter::kRunning)
            info.tracks[0] = newSoundTrack();  // never ends
        QVXConverter converter;
        const ConvertLog log(converter);
        const auto stopThere = [&](int reached) {
            if (reached == state)
                converter.stopConvert();
        };
        connect(&converter, &QVXConverter::emitConvertState, this, stopThere, Qt::DirectConnection);
        QVERIFY(converter.startConvert(&controller));
        QTRY_COMPARE(log.states(), states);
        QVERIFY(log.hasRisenToTheEnd());
        QVERIFY(isUntouched(info.outputPath));
    }

    void endOfTheConverterStopsItsJob()
    {
        const QTemporaryDir folder;
        QBaseConvertController controller;
        QBaseConverterInfo &info = *controller.converterInfo() = replacingJob(folder.path());
        info.tracks[0] = newSoundTrack();
        {
            QVXConverter converter;
            QVERIFY(converter.startConvert(&controller));
            QTRY_COMPARE(converter.convertState(), 5);
        }
        QVERIFY(isUntouched(info.outputPath));
        QCOMPARE(controller.addRef(), 2);
    }

    void pausedJobRestsUntilItGoesOnOrIsStopped()
    {
        const QTemporaryDir folder;
        QBaseConvertController controller;
        QBaseConverterInfo &info = *controller.converterInfo() = replacingJob(folder.path());
        const TrackHandle track = info.tracks[0] = newSoundTrack();
        QVXConverter converter;
        const ConvertLog log(converter);
        QVERIFY(converter.startConvert(&controller));
        // Without the event loop, so that the thread's states are still on their way.
        while (log.states() != "0 1 2 5" && converter.isRunning())
            QThread::yieldCurrentThread();
        QVERIFY(!converter.continueConvert());
        QVERIFY(converter.pauseConvert());
        QVERIFY(!converter.pauseConvert());
        QCoreApplication::processEvents();
        QCOMPARE(converter.convertState(), 8);
        QVERIFY(converter.stopConvert());
        QCOMPARE(log.states(), "0 1 2 5 8 3");
        QVERIFY(isUntouched(info.outputPath));

        QVERIFY(converter.startConvert(&controller));
        QTRY_COMPARE(log.states(), "0 1 2 5 8 3 0 1 2 5");
        QVERIFY(converter.pauseConvert());
        for (int tenth = 0; tenth < 10; ++tenth)
            pushTone(track, tenth);
        pushEnd(track);
        QVERIFY(!converter.wait(300));
        QVERIFY(converter.continueConvert());
        QTRY_COMPARE(converter.convertState(), 4);
        QCOMPARE(m_samples.seconds(info.outputPath), 1.0);
        QVERIFY(!converter.pauseConvert());
    }

    void anyCallAtAnyMomentLeavesAWholeFile()
    {
        const QTemporaryDir folder;
        QVXConverter converter;
        const ConvertLog log(converter);
        const auto start = [&](const QBaseConverterInfo &info) {
            const auto controller =
                CountedHandle<QBaseConvertController>::adopt(new QBaseConvertController);
            *controller->converterInfo() = info;
            return converter.startConvert(controller.get());
        };
        const QBaseConverterInfo info = replacingJob(folder.path());
        QRandomGenerator random(7);
        for (int round = 0; round < 25; ++round) {
            QVERIFY(start(info));
            for (int calls = random.bounded(200); calls > 0; --calls) {
                QThread::usleep(random.bounded(200u));
                random.bounded(3) == 0 ? converter.pauseConvert() : converter.continueConvert();
            }
            converter.continueConvert();
            if (round % 2 == 0)
                continue;  // the next start has to stop it
            converter.stopConvert();
            QVERIFY2(log.states().endsWith('3') || log.states().endsWith('4'),
                     qPrintable(log.states()));
            QCOMPARE(m_samples.filesBeside(info.outputPath), QStringList{"song.wav"});
            if (log.states().contains('4'))
                QVERIFY(contentOf(info.outputPath).size() > 2 * 44100 * 4);
            else
                QVERIFY(isUntouched(info.outputPath));
        }
        QVERIFY(!log.states().contains('6'));
    }

    void startDuringTheLastStepsOfTheThreadRuns()
    {
        QBaseConvertController controller;
        *controller.converterInfo() = m_samples.job("again.wav");
        QVXConverter converter;
        const ConvertLog log(converter);
        std::atomic<bool> hasEnded{false};
        const auto linger = [&](int state) {
            if (state != QVXConverter::kDone)
                return;
            QVERIFY(!converter.startConvert(&controller));
            lingerAfter(hasEnded);
        };
        connect(&converter, &QVXConverter::emitConvertState, this, linger, Qt::DirectConnection);
        QVERIFY(converter.startConvert(&controller));
        QTRY_VERIFY(hasEnded);
        QVERIFY(converter.startConvert(&controller));
        QTRY_COMPARE(log.states(), "0 1 2 5 4 0 1 2 5 4");
        converter.stopConvert();
    }

    void failures_data()
    {
        QTest::addColumn<Change>("change");
        QTest::addColumn<QString>("states");
        const auto row = [](const char *name, const Change &change, const char *states) {
            QTest::newRow(name) << change << states;
        };
        const QString text = m_samples.write("text.mkv", "no film");
        row(
            "no input", [](auto &info) { info.inputPath.clear(); }, "0 1 6");
        row(
            "no medium", [=](auto &info) { info.inputPath = text; }, "0 1 6");
        row(
            "nothing in the range", [](auto &info) { info.trim.start = 9000000; }, "0 1 2 5 6");
        const Change linked = [this](QBaseConverterInfo &info) {
            info.inputPath = m_samples.path("link.wav");
            QFile::remove(info.inputPath);
            QFile::link(info.outputPath, info.inputPath);
        };
        row("output is the input", linked, "0 1 6");
        row(
            "output is the stream",
            [](auto &info) { info.inputStream = streamOfFile(info.outputPath); }, "0 1 6");
        row(
            "file copy", [](auto &info) { info.isFileCopy = true; }, "0 6");
        // No failure, but the file at the output path is not this job's either.
        const Change elsewhere = [this](QBaseConverterInfo &info) {
            info.formatName = "wav";
            info.outputStream =
                StreamHandle::adopt(OrvStreamOpenFile(m_samples.path("stream").toUtf8(), 1));
        };
        row("output stream", elsewhere, "0 1 2 5 4");
    }

    void failures()
    {
        QFETCH(Change, change);
        const QTemporaryDir folder;
        QBaseConverterInfo info = replacingJob(folder.path());
        change(info);
        QTEST(m_samples.convert(info), "states");
        QVERIFY(isUntouched(info.outputPath));
    }

    void rightsAreRespected()
    {
        const QTemporaryDir folder;
        const QBaseConverterInfo info = replacingJob(folder.path());
        for (const QString &guarded : {info.outputPath, folder.path()}) {
            const QFile::Permissions rights = QFile::permissions(guarded);
            QFile::setPermissions(guarded, QFile::ReadOwner | QFile::ExeOwner);
            QString states;
            OwnerRights::use([&] { states = m_samples.convert(info); });
            QFile::setPermissions(guarded, rights);
            QCOMPARE(states, m_samples.kRefused);
            QVERIFY(isUntouched(info.outputPath));
        }
    }

    void fullDiskFailsTheJob()
    {
        const bool isMounted = SmallDisk::use([this](const QString &folder) {
            QBaseConverterInfo info = replacingJob(folder);
            QCOMPARE(m_samples.convert(info), "0 1 2 5 6");
            QVERIFY(isUntouched(info.outputPath));

            // The smaller one fits into a buffer, so that only the last step finds no room.
            QDir(folder).mkdir("other");
            QVERIFY(QFile::copy(m_samples.write("filler", TagTools::noise(56 * 1024)),
                                folder + "/other/filler"));
            info.isFileCopy = true;
            for (const int size : {10000, 200000}) {
                info.inputPath = m_samples.write("bytes", TagTools::noise(size));
                QBaseConverterInfo fromFile = info;
                fromFile.outputPath += "2";
                fromFile.inputStream = {};
                info.inputStream = streamOfFile(info.inputPath);
                QCOMPARE(m_samples.convert(info), "0 6");
                QCOMPARE(m_samples.convert(fromFile), "0 6");
                QVERIFY(isUntouched(info.outputPath));
            }
        });
        if (!isMounted)
            QSKIP("no file system may be mounted here");
    }

    void tagsWithoutRoomFailTheJobAndLeaveItsFile()
    {
        const bool isMounted = SmallDisk::use([this](const QString &folder) {
            QBaseConverterInfo info = replacingJob(folder);
            info.formatName = "flac";
            info.trim.duration = 200000;
            QCOMPARE(m_samples.convert(info), m_samples.kDone);
            const int untagged = contentOf(info.outputPath).size();
            QFile::remove(info.outputPath);
            info.tags.coverImage = TagTools::jpegOfSize(100000).toStdString();
            info.tags.pictureLength = 100000;
            QCOMPARE(m_samples.convert(info), "0 1 2 5 6");
            QVERIFY(contentOf(info.outputPath).size() >= untagged);
        });
        if (!isMounted)
            QSKIP("no file system may be mounted here");
    }

    void stoppedCopyOfAStreamLeavesTheOlderFile()
    {
        const QTemporaryDir folder;
        QBaseConvertController controller;
        QBaseConverterInfo &info = *controller.converterInfo() = replacingJob(folder.path());
        info.isFileCopy = true;
        info.inputStream = streamOfFile(m_samples.film());
        ReplacedCalls calls;
        QVXConverter converter;
        const ConvertLog log(converter);
        int readCount = 0;
        calls.streamRead = [&](OrvStream *, void *buffer, int64_t) {
            if (++readCount == 3)
                converter.stopConvert();
            *static_cast<char *>(buffer) = 'x';
            return int64_t(1);
        };
        QVERIFY(converter.startConvert(&controller));
        QTRY_COMPARE(log.states(), "0 3");
        QCOMPARE(readCount, 3);
        QVERIFY(isUntouched(info.outputPath));
    }
};

static RegisterTest<ConverterEndsTest> registered("asan tsan");

#include "ConverterEndsTest.moc"
