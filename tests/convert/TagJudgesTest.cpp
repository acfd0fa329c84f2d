#include "RegisterTest.h"
#include "TagSamples.h"

using namespace TagTools;

/// Real files, with other programs on the other side.
class TagJudgesTest : public QObject
{
    Q_OBJECT

    /// All that a kind of tag can hold, with a cover of 270 kB.
    Values valuesFor(const QString &kind) const
    {
        Values values = {{kTagTitle, "Größe 标题 🎵"},
                         {kTagArtist, "Artist"},
                         {kTagAlbum, "Album"},
                         {kTagGenre, "Jazz"},
                         {kTagYear, "1999"},
                         {kTagTrack, "3/12"},
                         {kTagComment, "A comment"},
                         {kTagCopyright, "Nobody"},
                         {kTagLyrics, "One line\nand another"},
                         {kTagPicture, m_cover},
                         {kTagAlbumArtist, "Band"},
                         {kTagComposer, "Composer"},
                         {kTagGrouping, "Group"},
                         {kTagDisc, "1/2"}};
        const QMap<QString, int> lastIds = {{"id3v1", kTagComment},
                                            {"wav", kTagCopyright},
                                            {"id3v23", kTagDisc},
                                            {"id3v24", kTagDisc},
                                            {"mp4", kTagDisc}};
        while (values.lastKey() > lastIds.value(kind, kTagPicture))
            values.erase(std::prev(values.end()));
        if (kind.startsWith("id3"))
            values.remove(kTagGrouping);
        if (kind == "id3v1")
            values[kTagTrack] = "3";
        if (kind == "id3v1" || kind == "wav")
            values[kTagTitle] = "Title";
        return values;
    }

    static void addFilesAndKinds()
    {
        QTest::addColumn<QString>("extension");
        QTest::addColumn<QString>("kind");
        QTest::addColumn<int>("source");
        const auto row = [](const char *extension, const char *kind, int source = kTagSourceAny) {
            QTest::addRow("%s in %s", kind, extension) << extension << kind << source;
        };
        row("wav", "wav");
        row("wma", "asf");
        row("mp3", "id3v23");
        row("mp3", "id3v1", kTagSourceId3v1);
        row("mp3", "ape", kTagSourceApe);
        row("aac", "id3v24");
        row("m4a", "mp4");
        row("ogg", "ogg");
        row("ape", "ape");
        row("flac", "flac");
    }

    QByteArray probedTags(const QString &name) const
    {
        return m_samples.tool("ffprobe", {"-v", "error", "-show_entries", "format_tags:stream_tags",
                                          "-of", "default=noprint_wrappers=1", name});
    }

    void makeWithChapters(const QString &name, const QString &options = {}) const
    {
        m_samples.write("chapters", ";FFMETADATA1\ntitle=Old\n"
                                    "[CHAPTER]\nTIMEBASE=1/1\nSTART=0\nEND=1\ntitle=One\n"
                                    "[CHAPTER]\nTIMEBASE=1/1\nSTART=1\nEND=2\ntitle=Two\n");
        m_samples.sound(name, "-i chapters -map_metadata 1 " + options);
    }

    QByteArray probedChapters(const QString &name) const
    {
        return m_samples.tool("ffprobe", {"-v", "error", "-show_entries", "chapter_tags=title",
                                          "-of", "csv=p=0", name});
    }

    static QStringList wavNames()
    {
        return {"title", "artist", "album", "genre", "date", "track", "comment", "copyright"};
    }

    TagSamples m_samples;
    const QByteArray m_cover = m_samples.cover(300);

private slots:
    void judgesReadWhatWeWrite_data() { addFilesAndKinds(); }
    void judgesReadWhatWeWrite()
    {
        QFETCH(QString, extension);
        QFETCH(QString, kind);
        QFETCH(int, source);
        const QString name = "ours." + extension;
        const QString path = m_samples.write(name, m_samples.sound("plain." + extension));
        const QByteArray packets = m_samples.packetSum(name);
        const Values values = valuesFor(kind);
        // What the tag has no place for is offered, too.
        Values offered = valuesFor("mp4");
        offered.insert(values);

        const Editor editor = open(path);
        QCOMPARE(editor->GetFileType(), TagSamples::extensions().indexOf(extension));
        QCOMPARE(retag(*editor, offered, source), 0);
        QCOMPARE(shown(listed(*editor)), shown(values));
        QCOMPARE(shown(listed(*open(path))), shown(values));
        if (kind == "wav") {
            QByteArray lines;
            for (int id : values.keys())
                lines += "TAG:" + wavNames()[id].toUtf8() + '=' + values[id] + '\n';
            QCOMPARE(probedTags(name), lines);
        } else {
            QCOMPARE(shown(m_samples.readByMutagen(name, kind)), shown(values));
        }
        if (source == kTagSourceAny) {
            QVERIFY(probedTags(name).contains('=' + values[kTagTitle] + '\n'));
            QCOMPARE(m_samples.packetSum(name), packets);
            QCOMPARE(m_samples.complaints(name), QByteArray());
        } else {
            QVERIFY(m_samples.read(name).startsWith(m_samples.read("plain." + extension)));
        }

        QCOMPARE(retag(*editor, {}), 0);
        QCOMPARE(open(path)->GetFieldCount(), 0);
        if (QStringList{"wav", "mp3", "aac", "ape"}.contains(extension))
            QVERIFY(m_samples.read(name) == m_samples.sound("plain." + extension));
        else
            QCOMPARE(m_samples.packetSum(name), packets);
    }

    void weReadWhatJudgesWrite_data() { addFilesAndKinds(); }
    void weReadWhatJudgesWrite()
    {
        QFETCH(QString, extension);
        QFETCH(QString, kind);
        const QString name = "theirs." + extension;
        const Values values = valuesFor(kind);
        if (kind == "wav") {
            QStringList arguments = {"-i", "plain.wav"};
            for (int id : values.keys())
                arguments << "-metadata" << wavNames()[id] + '=' + values[id];
            m_samples.sound("plain.wav");
            m_samples.run(arguments << name);
        } else {
            m_samples.write(name, m_samples.sound("plain." + extension));
            QCOMPARE(m_samples.writeByMutagen(name, kind, values), QByteArray());
        }
        const Editor editor = open(m_samples.path(name));
        QCOMPARE(shown(listed(*editor)), shown(values));

        // Their large tag gives way to a small one.
        QCOMPARE(retag(*editor, {{kTagTitle, "Short"}}), 0);
        QCOMPARE(shown(listed(*open(m_samples.path(name)))), "0=Short");
        m_samples.write("plain.ape", monkeysAudio());
        QCOMPARE(m_samples.packetSum(name), m_samples.packetSum("plain." + extension));
        QCOMPARE(m_samples.complaints(name), QByteArray());
    }

    void weReadWhatFfmpegWrites_data()
    {
        QTest::addColumn<QString>("extension");
        for (const char *extension : {"wma", "mp3", "m4a", "mov", "ogg", "flac"})
            QTest::newRow(extension) << extension;
    }
    void weReadWhatFfmpegWrites()
    {
        QFETCH(QString, extension);
        const QString path =
            m_samples.make("ffmpeg." + extension, "-f lavfi -i sine=d=0.2 -metadata title=Größe🎵 "
                                                  "-metadata artist=Who -metadata genre=Rock");
        QCOMPARE(shown(listed(*open(path))), "0=Größe🎵; 1=Who; 3=Rock");
    }

    void toolsOfFlacAndVorbisAgree()
    {
        const Values values = {{kTagTitle, "Tïtle"}, {kTagPicture, m_cover}};
        const QString flac = m_samples.write("tool.flac", m_samples.sound("plain.flac"));
        QCOMPARE(m_samples.tool("metaflac", {"--set-tag=title=Tïtle", "--add-seekpoint=1s",
                                             "--import-picture-from=cover300.png", flac}),
                 QByteArray());
        QCOMPARE(shown(listed(*open(flac))), shown(values));
        QCOMPARE(retag(*open(flac), values), 0);
        const QString blocks = m_samples.tool(
            "sh",
            {"-c", "metaflac --list tool.flac | grep -aE '^ +(type|width|depth|comment.0.):'"});
        QCOMPARE(blocks.simplified(),
                 "type: 0 (STREAMINFO) type: 3 (SEEKTABLE) type: 1 (PADDING) "
                 "type: 4 (VORBIS_COMMENT) comment[0]: TITLE=Tïtle "
                 "type: 6 (PICTURE) type: 3 (Cover (front)) width: 300 depth: 24");

        const QString ogg = m_samples.write("tool.ogg", m_samples.sound("plain.ogg"));
        m_samples.tool("vorbiscomment", {"-w", "-R", "-t", "performer=Ünknown", "-t", "X=y", ogg});
        QCOMPARE(shown(listed(*open(ogg))), "1=Ünknown");
        QCOMPARE(retag(*open(ogg), {{kTagTitle, "Tïtle"}}), 0);
        QCOMPARE(m_samples.tool("vorbiscomment", {"-l", "-R", ogg}), QByteArray("TITLE=Tïtle\n"));
    }

    void coversOfMegabytesComeBack_data() { addFilesAndKinds(); }
    void coversOfMegabytesComeBack()
    {
        QFETCH(QString, extension);
        QFETCH(QString, kind);
        QFETCH(int, source);
        if (!valuesFor(kind).contains(kTagPicture))
            return;
        const Values values = {{kTagPicture, m_samples.cover(1300)}};
        const QString name = "large." + extension;
        const QString path = m_samples.write(name, m_samples.sound("plain." + extension));
        QCOMPARE(retag(*open(path), values, source), 0);
        QVERIFY(listed(*open(path)) == values);
        QVERIFY(m_samples.readByMutagen(name, kind) == values);
    }

    void mp4KeepsSoundAndChapters_data()
    {
        QTest::addColumn<QString>("options");
        QTest::newRow("late.m4a") << "";
        QTest::newRow("early.m4a") << "-movflags +faststart";
    }
    void mp4KeepsSoundAndChapters()
    {
        QFETCH(QString, options);
        const QString name = QTest::currentDataTag();
        makeWithChapters(name, options);
        const QByteArray packets = m_samples.packetSum(name);
        for (const Values &values : {valuesFor("mp4"), Values{{kTagTitle, "T"}}, Values()}) {
            QCOMPARE(retag(*open(m_samples.path(name)), values), 0);
            QCOMPARE(shown(m_samples.readByMutagen(name, "mp4")), shown(values));
            QCOMPARE(m_samples.packetSum(name), packets);
            QCOMPARE(probedChapters(name), QByteArray("One\nTwo\n"));
            QVERIFY(m_samples.read(name).contains("chpl"));
        }
    }

    /// ffmpeg leaves the object with the chapters out of the header's count.
    void wmaKeepsSoundAndChapters()
    {
        const QString name = "chapters.wma";
        makeWithChapters(name);
        const QByteArray packets = m_samples.packetSum(name);
        QCOMPARE(retag(*open(m_samples.path(name)), valuesFor("asf")), 0);
        QCOMPARE(shown(m_samples.readByMutagen(name, "asf")), shown(valuesFor("asf")));
        QCOMPARE(m_samples.packetSum(name), packets);
        QCOMPARE(probedChapters(name), QByteArray("One\nTwo\n"));
    }

    void oggPacketsAtTheBordersOfSegmentsAndPages()
    {
        const QString path = m_samples.write("border.ogg", m_samples.sound("plain.ogg"));
        const QByteArray packets = m_samples.packetSum("border.ogg");
        const QByteArray plain = m_samples.read("border.ogg");
        const int vendorLength = leAt(plain, plain.indexOf("\3vorbis") + 7);
        for (int length : {254, 255, 256, 65024, 65025, 65026, 130050, 510}) {
            const QByteArray title(length - 7 - 4 - vendorLength - 4 - 4 - 6 - 1, 't');
            QCOMPARE(retag(*open(path), {{kTagTitle, title}}), 0);
            QVERIFY2(m_samples.tool("vorbiscomment", {"-l", path}) == "TITLE=" + title + '\n',
                     QByteArray::number(length));
            QCOMPARE(m_samples.complaints("border.ogg"), QByteArray());
            QCOMPARE(m_samples.packetSum("border.ogg"), packets);
        }
    }

    void onlyBareMpegSoundPassesAsMp3_data()
    {
        QTest::addColumn<int>("type");
        for (const char *format : {"mpeg", "vob", "caf"})
            QTest::newRow(format) << int(kAudioFileNone);
        QTest::newRow("w64") << int(kAudioFileNone);
        QTest::newRow("wav") << int(kAudioFileWav);
        QTest::newRow("mp4") << int(kAudioFileM4a);
        QTest::newRow("mp3") << int(kAudioFileMp3);
    }
    void onlyBareMpegSoundPassesAsMp3()
    {
        QFETCH(int, type);
        const QString format = QTest::currentDataTag();
        const QString path = m_samples.make(
            format + ".MP3", "-f lavfi -i sine=d=1 -c:a libmp3lame -b:a 32k -f " + format);
        QCOMPARE(open(path)->GetFileType(), type);
    }

    /// Frames of silence are so short that three of them fit into one packet of the stream.
    void transportStreamIsNoBareSound()
    {
        for (const char *name : {"silence.ts", "silence.m2ts"}) {
            const QString path = m_samples.make(name, "-f lavfi -i anullsrc -t 1 -c:a aac");
            QVERIFY(m_samples.read(name).size() > 1000);
            QCOMPARE(open(path)->GetFileType(), kAudioFileNone);
        }
    }
};

static RegisterTest<TagJudgesTest> registered("slow");

#include "TagJudgesTest.moc"
