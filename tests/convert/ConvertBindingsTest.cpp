#include "CommaLocale.h"
#include "ConvertSamples.h"
#include "QVXMediaInterface.h"
#include "RegisterTest.h"
#include "TagTools.h"

/// Where a conversion reads from and writes to, and what it says about the result.
class ConvertBindingsTest : public QObject
{
    Q_OBJECT

    StreamHandle streamTo(const QString &name, uint key = 0) const
    {
        return StreamHandle::adopt(
            QVXMediaInterface::createCryptStream(m_samples.path(name), key, key != 0));
    }

    StreamHandle streamFrom(const QString &name) const
    {
        return StreamHandle::adopt(QVXMediaInterface::createDecryptStream(m_samples.path(name), 0));
    }

    QBaseConverterInfo fileCopy(const QString &output, const StreamHandle &input = {}) const
    {
        QBaseConverterInfo info = m_samples.job(output);
        info.isFileCopy = true;
        info.inputStream = input;
        return info;
    }

    /// 40 seconds with chapters at 5, 15, 25 and 35; the third has no title.
    QString book() const
    {
        QByteArray list = ";FFMETADATA1\n";
        for (const int start : {5, 15, 25, 35}) {
            list += QString("[CHAPTER]\nTIMEBASE=1/1\nSTART=%1\nEND=%2\n%3\n")
                        .arg(start)
                        .arg(qMin(start + 10, 40))
                        .arg(start == 25 ? QString() : QString("title=ä%1").arg(start))
                        .toUtf8();
        }
        m_samples.write("chapters.txt", list);
        return m_samples.make("book.mka",
                              "-f lavfi -i sine=r=8000:d=40 -i chapters.txt -c:a pcm_s16le");
    }

    QString tag(const QString &file, const QString &name) const
    {
        return m_samples.probe(file, QString("format_tags=%1:stream_tags=%1").arg(name));
    }

    ConvertSamples m_samples;

private slots:
    void everyWayOfBindingGivesTheSameSound_data()
    {
        QTest::addColumn<QString>("input");
        QTest::addColumn<bool>("toStream");
        for (const char *input : {"file", "program", "stream"}) {
            QTest::addRow("%s to file", input) << input << false;
            QTest::addRow("%s to stream", input) << input << true;
        }
    }

    void everyWayOfBindingGivesTheSameSound()
    {
        QFETCH(QString, input);
        QFETCH(bool, toStream);
        const QString both = m_samples.make(
            "two.ts", "-f lavfi -i sine=440:d=1 -f lavfi -i sine=800:d=1 -map 0 -map 1 "
                      "-program st=0 -program st=1");
        QBaseConverterInfo info = m_samples.job("bound");
        info.formatName = "flac";
        info.audio.channels = 1;
        info.selection.programIndex = 1;
        info.isAlternativeInput = input != "file";
        info.inputPath = input == "stream" ? "/nowhere" : both;
        if (input == "stream")
            info.inputStream = streamFrom("film.mkv");
        if (toStream) {
            info.outputStream = streamTo("bound");
            info.outputPath = "/nowhere/out";
        }
        QCOMPARE(m_samples.convert(info), m_samples.kDone);
        const int hertz = input == "program" ? 800 : 440;
        QVERIFY(amplitude(m_samples.sound("bound"), hertz, 0.2, 0.8) > 0.11);
    }

    void encipheredFilesAreWrittenAndReadWithoutLoss()
    {
        QBaseConverterInfo info = m_samples.job("unused");
        info.isCopyJob = true;
        info.formatName = "matroska";
        info.outputStream = streamTo("hidden", 0x12345678);
        QCOMPARE(m_samples.convert(info), m_samples.kDone);
        QVERIFY(!m_samples.read("hidden").contains("matroska"));

        info = m_samples.job("open.flac");
        info.inputStream = streamFrom("hidden");
        info.audio = {OrvCodecFlac, 48000, 1};
        QCOMPARE(m_samples.convert(info), m_samples.kDone);
        QCOMPARE(m_samples.sound("open.flac"), m_samples.sound("film.mkv"));
        QCOMPARE(m_samples.convert(fileCopy("open.mkv", streamFrom("hidden"))), "0 4");
        QCOMPARE(m_samples.contentSum("open.mkv"), m_samples.contentSum("film.mkv"));
    }

    void tracksAreWaitedFor()
    {
        for (const bool toStream : {false, true}) {
            QBaseConvertController controller;
            QBaseConverterInfo &info = *controller.converterInfo();
            info = m_samples.job("pushed.wav");
            info.formatName = "wav";
            info.audio.channels = 1;
            const TrackHandle track = info.tracks[toStream ? 2 : 0] = newSoundTrack();
            if (toStream)
                info.outputStream = streamTo("pushed.wav");
            QVXConverter converter;
            const ConvertLog log(converter);
            QVERIFY(converter.startConvert(&controller));
            for (int tenth = 0; tenth < 5; ++tenth) {
                pushTone(track, tenth);
                QTRY_COMPARE(OrvTrackGetQueuedBytes(track.get()), uint64_t(0));
            }
            QTRY_COMPARE(log.states(), "0 1 2 5");
            pushEnd(track);
            QTRY_COMPARE(log.states(), m_samples.kDone);
            QCOMPARE(m_samples.seconds("pushed.wav"), 0.5);
            QVERIFY(amplitude(m_samples.sound("pushed.wav"), 1000, 0.05, 0.45) > 0.49);
        }
        QBaseConverterInfo refused = m_samples.job("pushed.unknown");
        refused.tracks[1] = newSoundTrack();
        QCOMPARE(m_samples.convert(refused), "0 1 2 6");
    }

    void fileCopyTakesAllBytes()
    {
        QCOMPARE(m_samples.convert(fileCopy("copy")), "0 4");
        QVERIFY(m_samples.read("copy") == m_samples.read("film.mkv"));

        // Several pieces, from a stream that stands behind the place of a header.
        const QByteArray bytes = TagTools::noise(2500000);
        m_samples.write("bytes", bytes);
        QBaseConverterInfo info = fileCopy("copy", streamFrom("bytes"));
        m_samples.write("copy", "older");
        QCOMPARE(m_samples.convert(info), "0 4");
        QVERIFY(m_samples.read("copy") == bytes);

        info.inputStream = {};
        QCOMPARE(m_samples.convert(info), "0 6");
        // It claims 4096 bytes and has a few.
        info.inputStream = streamOfFile("/sys/devices/system/cpu/online");
        QCOMPARE(m_samples.convert(info), "0 6");
        QVERIFY(m_samples.read("copy") == bytes);
    }

    void chapters_data()
    {
        QTest::addColumn<int>("start");
        QTest::addColumn<int>("duration");
        QTest::addColumn<int>("speed");
        QTest::addColumn<bool>("copies");
        QTest::addColumn<QString>("expected");
        const char *const cut = "0 5 ä5 5 15 ä15 15 20 Chapter 3";
        QTest::newRow("cut at both ends") << 10 << 20 << 100 << false << cut;
        QTest::newRow("no speed") << 10 << 20 << 0 << false << cut;
        QTest::newRow("a copy has no speed") << 10 << 20 << 200 << true << cut;
        QTest::newRow("faster") << 11 << 20 << 200 << false << "0 2 ä5 2 7 ä15 7 10 Chapter 3";
        QTest::newRow("touching") << 15 << 10 << 100 << false << "0 10 ä15";
        QTest::newRow("inside one") << 17 << 2 << 100 << false << "0 2 ä15";
        QTest::newRow("open end") << 30 << 0 << 100 << false << "0 5 Chapter 3 5 10 ä35";
    }

    void chapters()
    {
        QFETCH(int, start);
        QFETCH(int, duration);
        QFETCH(int, speed);
        QFETCH(bool, copies);
        QBaseConverterInfo info = m_samples.job("cut.mka");
        info.inputPath = book();
        info.audio = {OrvCodecPcm16, 8000, 1};
        info.trim = {start * 1000000, duration * 1000000};
        info.audioEffect.speed = speed;
        info.isCopyJob = copies;
        info.isAlternativeInput = copies;
        QCOMPARE(m_samples.convert(info), m_samples.kDone);
        QTEST(m_samples.probe("cut.mka", "chapter=start_time,end_time:chapter_tags=title")
                  .remove(".000000"),
              "expected");
    }

    void everyTagReachesItsField()
    {
        QBaseConverterInfo info = m_samples.job("song");
        info.video.codecId = OrvCodecNone;
        auto &tags = info.tags;
        const std::pair<std::string *, const char *> fields[] = {
            {&tags.title, "title=Éé🎵"},     {&tags.artist, "artist=B"},
            {&tags.album, "album=C"},       {&tags.genre, "genre=Jazz"},
            {&tags.year, "date=1999"},      {&tags.track, "track=3/12"},
            {&tags.comment, "comment=D"},   {&tags.copyright, "copyright=E"},
            {&tags.composer, "composer=F"}, {&tags.albumArtist, "album_artist=G"},
            {&tags.grouping, "grouping=H"}, {&tags.disc, "disc=1/2"}};
        for (const auto &[field, line] : fields)
            *field = strchr(line, '=') + 1;
        tags.date = "2001-02-03";
        info.formatName = "mp4";  // the only one with room for all of them
        QCOMPARE(m_samples.convert(info), m_samples.kDone);
        const QByteArray found = m_samples.run({"-i", "song", "-f", "ffmetadata", "-"});
        for (const auto &[field, line] : fields)
            QVERIFY2(found.split('\n').contains(line), line + (" in " + found));
    }

    void whatIsTagged_data()
    {
        QTest::addColumn<QString>("format");
        QTest::addColumn<int>("videoCodec");
        QTest::addColumn<QByteArray>("title");
        QTest::addColumn<QString>("expected");
        const QByteArray title = "T";
        QTest::newRow("mp4 with video") << "mp4" << 0 << title << "T";
        QTest::newRow("mov with video") << "mov" << 0 << title << "T";
        QTest::newRow("other with video") << "asf" << 0 << title << "";
        QTest::newRow("mp3") << "mp3" << -1 << title << "T";
        QTest::newRow("other without") << "asf" << -1 << title << "T";
        QTest::newRow("unknown to the editor") << "matroska" << -1 << title << "";
        QTest::newRow("no UTF-8") << "ogg" << -1 << QByteArray("T\xE4") << "";
    }

    void whatIsTagged()
    {
        QFETCH(QString, format);
        QFETCH(int, videoCodec);
        QFETCH(QByteArray, title);
        QBaseConverterInfo info = m_samples.job("tagged");
        info.formatName = format;
        info.video.codecId = videoCodec;
        info.tags.title = title.data();
        QCOMPARE(m_samples.convert(info), m_samples.kDone);
        QTEST(tag("tagged", "title"), "expected");
        QVERIFY(amplitude(m_samples.sound("tagged"), 440, 0.5, 1.5) > 0.05);
    }

    void coverHasNoMoreThanItsBytes()
    {
        m_samples.make("cover.png", "-f lavfi -i testsrc2=32x32 -frames:v 1");
        const std::string cover = m_samples.read("cover.png").toStdString();
        const auto written = [&](const std::string &own, const std::string *source, int length) {
            QBaseConverterInfo info = m_samples.job("song.flac");
            info.video.codecId = OrvCodecNone;
            info.tags.coverImage = own;
            info.tags.pictureSource = source;
            info.tags.pictureLength = length;
            m_samples.convert(info);
            return m_samples.probe("song.flac", "packet=size", "v").section(' ', 0, 0).toULong();
        };
        QCOMPARE(written(cover, nullptr, 1000000), cover.size());
        const std::string longer = cover + "more";
        QCOMPARE(written("other", &longer, int(cover.size()) + 1), cover.size() + 1);
        QCOMPARE(written(cover, nullptr, 0), 0ul);
        QCOMPARE(written(cover, nullptr, -1), 0ul);
    }

    void oddCharactersAreOnlyCharacters()
    {
        const CommaLocale locale;
        QVERIFY(locale.isActive());
        const QString odd = "concat:a'b,c;[d]%03d\\{e}|ü";
        QBaseConverterInfo info = m_samples.job(odd + ".m4a");
        info.inputPath = m_samples.path(odd);
        QVERIFY(QFile::copy(book(), info.inputPath));
        info.formatName = "mp4";
        info.trim = {14000000, 2000000};
        info.audioEffect.speed = 50;
        info.tags.title = odd.toStdString();
        QCOMPARE(m_samples.convert(info), m_samples.kDone);
        QVERIFY(QFile::rename(info.outputPath, m_samples.path("odd.m4a")));
        QCOMPARE(tag("odd.m4a", "title"), odd);
        QCOMPARE(m_samples.probe("odd.m4a", "chapter=start_time:chapter_tags=title"),
                 "0.000000 ä5 2.000000 ä15");
    }
};

static RegisterTest<ConvertBindingsTest> registered("asan");

#include "ConvertBindingsTest.moc"
