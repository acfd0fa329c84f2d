#include "ConvertSamples.h"
#include "QMediaSilenceDetectionThread.h"
#include "QVXMediaInterface.h"
#include "QVXMediaInvertedConverter.h"
#include "RegisterTest.h"

#include <QRandomGenerator>

/// Cut and overwritten media through all that reads them: everything ends, with a file or without.
class DamagedInputTest : public QObject
{
    Q_OBJECT

    static QByteArray damaged(QByteArray bytes, int round, QRandomGenerator &random)
    {
        if (round % 3 == 0)
            return bytes.left(random.bounded(bytes.size()));
        // Every other time among the first bytes, where the headers are.
        const int reach = round % 3 == 1 ? qMin(bytes.size(), 1500) : bytes.size();
        for (int i = 0; i < reach / 300; ++i)
            bytes[random.bounded(reach)] =
                char(random.bounded(3) == 0 ? 0xFF : random.bounded(256));
        return bytes;
    }

    /// In small pictures, with chapters and tags where the format takes them.
    QBaseConverterInfo job(const QString &input, bool copies) const
    {
        QBaseConverterInfo info = m_samples.job("out");
        info.inputPath = input;
        info.isCopyJob = copies;
        info.formatName = copies ? "matroska" : "mov";
        info.video = {OrvCodecMpeg4, 64, 36};
        info.audio = {OrvCodecPcm16, 8000, 1};
        info.tags.title = "T";
        return info;
    }

    ConvertSamples m_samples;

private slots:
    void everythingEnds_data()
    {
        QTest::addColumn<QString>("options");
        QTest::newRow("a.mp4") << "-preset ultrafast -movflags +faststart";
        QTest::newRow("a.mkv") << "-preset ultrafast -c:a flac";
        QTest::newRow("a.ts") << "";
        QTest::newRow("a.avi") << "-c:v mjpeg";
        QTest::newRow("a.ogg") << "-vn -af aeval=random(0) -page_duration 50000";
    }

    void everythingEnds()
    {
        QFETCH(QString, options);
        m_samples.film();
        const QString name = QTest::currentDataTag();
        m_samples.make(name, "-i film.mkv -s 96x54 -t 1.2 -bitexact " + options);
        const QByteArray whole = m_samples.read(name);
        QRandomGenerator random(11);
        int doneCount = 0;
        for (int round = 0; round < 9; ++round) {
            const QByteArray input = m_samples.write("damaged", damaged(whole, round, random));
            QMediaSilenceDetectionThread scan;
            QVXMediaInvertedConverter reverse;
            scan.startDetect(input, 0, 0);
            QFile::remove(m_samples.path("reversed"));
            reverse.startInvertConverter(input, m_samples.path("reversed"), 64, 36);
            delete QVXMediaInterface::getMediaImage(input, false, 32, 32, 0.5, 0);
            QVERIFY(QVXMediaInterface::getMediaRealDuration(input, 0) >= 0);
            for (const bool copies : {false, true}) {
                const QString states = m_samples.convert(job(input, copies));
                QVERIFY2(states.endsWith('4') || states.endsWith('6'), qPrintable(states));
                QCOMPARE(QFile::exists(m_samples.path("out")), states.endsWith('4'));
                doneCount += states.endsWith('4');
            }
            QVERIFY(scan.wait(120000) && reverse.wait(120000));
            QCOMPARE(QFile::exists(m_samples.path("reversed")), reverse.getIsSuccessed());
        }
        QVERIFY(doneCount >= 4);
        QVERIFY(m_samples.filesBeside(m_samples.film()).filter(".part").isEmpty());
    }

    void whatIsThereIsConverted()
    {
        m_samples.film();
        const QByteArray whole = m_samples.read("film.mkv");
        const QString half = m_samples.write("half", whole.left(whole.size() / 2));
        for (const bool copies : {false, true}) {
            QCOMPARE(m_samples.convert(job(half, copies)), m_samples.kDone);
            QVERIFY(qAbs(m_samples.seconds("out") - 1) < 0.2);
        }
    }
};

static RegisterTest<DamagedInputTest> registered("asan slow");

#include "DamagedInputTest.moc"
