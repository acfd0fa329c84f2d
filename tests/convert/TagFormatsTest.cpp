#include "RegisterTest.h"
#include "TagBytes.h"

#include <QTest>

using namespace TagBytes;

/// The corners of each format, byte by byte.
class TagFormatsTest : public QObject
{
    Q_OBJECT

    static void reads(const char *name, const QByteArray &file, const char *fields)
    {
        QTest::newRow(name) << file << fields;
    }

    /// What the file is after its tags were replaced by `values`.
    static void writes(const char *name, const QByteArray &file, const QByteArray &result,
                       const Values &values = {{kTagTitle, "ab"}}, int source = kTagSourceAny)
    {
        QTest::newRow(name) << file << values << source << result;
    }

    static void addId3Readings()
    {
        const QByteArray sound = mpegFrames();
        const QByteArray artist = frame("TPE1", "\3Who");
        const QByteArray picture = "\1image/png" + zeros(1) + "\3" + utf16("d") + zeros(2) + "BM..";
        reads("ID3v1.1", sound + "TAGT" + zeros(93) + "c  " + zeros(26) + "\7\xFF",
              "0=T; 5=7; 6=c");
        reads("ID3v2.2",
              id3v2(2, 0,
                    frame("TT2", zeros(1) + "\xB1\xEA") +
                        frame("PIC", "\3PNG\3" + zeros(1) + "BM..")) +
                  sound,
              "0=标; 9=BM..");
        reads("ID3v2.2, compressed", id3v2(2, 0x40, frame("TT2", "\3A")) + sound, "");
        reads("extended header of 2.3", id3v2(3, 0x40, be(6) + zeros(6) + artist) + sound, "1=Who");
        reads("extended header of 2.4", id3v2(4, 0x40, be(6) + zeros(2) + artist) + sound, "1=Who");
        reads("mark holds over encoding",
              id3v2(3, 0, frame("COMM", zeros(1) + "engd" + zeros(1) + "\xEF\xBB\xBFé")) + sound,
              "6=é");
        reads("first of several values",
              id3v2(4, 0, frame("TCON", "\2" + be(0x280031) + be(0x330029) + be('x'))) + sound,
              "3=Pop");
        reads("pictures and objects",
              id3v2(3, 0,
                    frame("APIC", picture) + frame("GEOB", "\3IMAGE/x" + zeros(3) + "GIF.") +
                        frame("GEOB", "\3text/plain" + zeros(3) + "no")) +
                  sound,
              "9=BM..|GIF.");
        reads(
            "unsynchronised tag",
            id3v2(3, 0x80, frame("TIT2", "\1\xFF\xFE" + utf16("A")).insert(12, zeros(1)) + artist) +
                sound,
            "0=A; 1=Who");
        const QByteArray plain = "BM\xFF" + zeros(2) + "\xFF\xE0";
        reads("stored plainly in spite of the flag",
              id3v2(3, 0x80, frame("APIC", zeros(1) + "image/bmp" + zeros(3) + plain)) + sound,
              qPrintable(shown({{kTagPicture, plain}})));
        reads("UTF-16 without a mark",
              id3v2(3, 0,
                    frame("TIT2", "\1" + utf16("Aé")) +
                        frame("TPE1", "\1" + be('W', 2) + be('h', 2))) +
                  sound,
              "0=Aé; 1=Wh");
        const QByteArray stuffedText = "\1\xFF" + zeros(1) + "\xFE" + utf16("A");
        reads("unsynchronised frame with group and length",
              id3v2(4, 0, frame("TIT2", "g" + be(5) + stuffedText, 0x43) + artist) + sound,
              "0=A; 1=Who");
        reads("all frames unsynchronised",
              id3v2(4, 0x80, frame("TIT2", stuffedText) + artist) + sound, "0=A; 1=Who");
        reads("compressed, encrypted and grouped in 2.3",
              id3v2(3, 0,
                    frame("TIT2", "\3x", 0x80) + frame("TALB", "\3x", 0x40) +
                        frame("TPE1", "g\3Who", 0x20)) +
                  sound,
              "1=Who");
        reads("compressed and encrypted in 2.4",
              id3v2(4, 0, frame("TIT2", "\3x", 8) + frame("TALB", "\3x", 4) + artist) + sound,
              "1=Who");
        reads("frame beyond the tag",
              id3v2(3, 0, artist + frame("TIT2", "\3xy").chopped(1)) + sound, "1=Who");
    }

    static void addContainerReadings()
    {
        const QByteArray items = apeItem("TITLE", "\xB1\xEA") + apeItem("Cover Artist", "x") +
                                 apeItem("COVER ART (BACK)", zeros(1) + "BM..") +
                                 apeItem("Cover Art", "name" + zeros(1));
        reads("APEv1", monkeysAudio() + items + apeFrame(1000, items.size(), 4, 0), "0=标; 9=BM..");
        const QByteArray year = apeItem("Year", "1999");
        reads("APE header that claims more",
              monkeysAudio() + apeFrame(2000, 9000, 9, 0xA0000000) + year +
                  apeFrame(2000, year.size(), 1, 0x80000000) + "TAG" + zeros(124) + '\xFF',
              "4=1999");
        reads("WAV, odd chunks and another list",
              wave(chunk("LIST", "adtl.") + '\0' +
                   chunk("LIST", "INFO" + chunk("TITL", "A") + '\0' + chunk("ITRK", "2"))),
              "0=A; 5=2");
        reads("ASF numbers",
              asf({asfAttribute("wm/year", 3, le(1999)), asfAttribute("WM/Track", 3, le(4)),
                   asfAttribute("WM/TrackNumber", 5, le(4, 2)),
                   asfAttribute("WM/Track", 0, utf16("11")),
                   asfAttribute("WM/GenreID", 4, le(8, 8))}),
              "3=Jazz; 4=1999; 5=5|4|12");
        const QByteArray outside = asfAttribute("x", 0, "y");
        const QByteArray embedded =
            id3v2(3, 0, frame("TIT2", "\3A") + frame("TALB", "\3B" + outside));
        reads("ID3v2 in ASF that claims more",
              asf({asfAttribute("ID3", 1, embedded.chopped(outside.size())), outside}), "0=A");
        const auto udta = [](const QByteArray &children) {
            return mp4(atom("udta", children));
        };
        reads("cprt as an item", udta(mp4Item("cprt", "Mine")), "7=Mine");
        reads("cprt of the old form", udta(atom("cprt", zeros(4) + "\x15\xC7Mine")), "7=Mine");
        reads("gnre counts from 1", udta(mp4Item("gnre", be(0x12, 2))), "3=Rock");
        reads("gnre 0", udta(mp4Item("gnre", be(0, 2))), "");
        reads("MP4 track and UTF-16",
              udta(mp4Item("trkn", be(7)) + mp4Item("\251aut", "\xFE\xFF" + be('A', 2))),
              "1=A; 5=7");
        const QByteArray comments =
            flacBlock(0x84, vorbisComments({"title=A", "", "ARTIST",
                                            "ARTIST=", "METADATA_BLOCK_PICTURE=?", "AUTHOR=B=C"}));
        reads("malformed comments", flac(comments), "0=A; 1=B=C");
        reads("FLAC behind a tag and zeros", id3v2(3, 0, zeros(990)) + zeros(7) + flac(comments),
              "0=A; 1=B=C");
        reads("FLAC without a sample rate", flac(comments, 0), "");
    }

    static void addMpegWritings()
    {
        const QByteArray sound = mpegFrames();
        const QByteArray title = frame("TIT2", "\1\xFF\xFE" + utf16("ab"));
        writes("ID3v2 loses footer, padding and strange frames",
               id3v2(4, 0x10, frame("TXXX", "\3x") + zeros(4000)) + zeros(10) + sound,
               id3v2(3, 0, title) + sound);
        writes("ID3v2 that claims more than the file", "ID3" + le(3, 3) + syncsafe(9000) + sound,
               "failed");
        writes("ID3v2 size with an eighth bit", "ID3" + le(3, 3) + be(0x80) + zeros(128) + sound,
               "failed");
        const QByteArray gbk = QByteArray("\xB1\xEA").repeated(14);
        const QByteArray text = "." + QByteArray("标").repeated(20);
        writes(
            "ID3v1 halves no character", sound,
            sound + "TAG." + gbk + zeros(65) + "." + gbk.chopped(2) + " " + be(3, 2) + "\x0C",
            {{kTagTitle, text}, {kTagGenre, "Unheard"}, {kTagTrack, "3/12"}, {kTagComment, text}},
            kTagSourceId3v1);
        writes("ID3v1 without a track", sound,
               sound + "TAG" + zeros(94) + "c" + QByteArray(29, ' ') + '\xFF',
               {{kTagTrack, "256"}, {kTagComment, "c"}}, kTagSourceId3v1);
        writes("ID3v1 of what GBK lacks", sound, sound, {{kTagTitle, "🎵"}}, kTagSourceId3v1);

        const auto apeTitled = [](const QByteArray &value) {
            const QByteArray item = apeItem("Title", value);
            return monkeysAudio() + apeFrame(2000, item.size(), 1, 0xA0000000) + item +
                   apeFrame(2000, item.size(), 1, 0x80000000);
        };
        writes("APE tag of 131 bytes", apeTitled(QByteArray(53, 't')), apeTitled("ab"));
        const QByteArray item = apeItem("Year", "1");
        writes("APEv1 is replaced", monkeysAudio() + item + apeFrame(1000, item.size(), 1, 0),
               apeTitled("ab"));
        writes("ID3v1 comes not to light behind APE",
               sound + "TAGT" + zeros(124) + item + apeFrame(1000, item.size(), 1, 0), sound, {});
        writes("APEv1 that reaches into the sound",
               monkeysAudio() + item + apeFrame(1000, item.size() + 100, 1, 0), "failed");
    }

    static void addWavWritings()
    {
        const QByteArray tag = chunk("LIST", "INFO" + chunk("INAM", "ab" + zeros(2)));
        const QByteArray data = chunk("data", noise(100));
        const QByteArray odd = chunk("data", noise(101));
        const QByteArray oddList = chunk("LIST", "INFO" + chunk("IART", "x"));
        writes("WAV with bytes behind it", wave(data) + "more", wave(data + tag) + "more");
        writes("odd LIST", wave(oddList + '\0' + data), wave(tag + data));
        writes("odd LIST at the end", wave(data + oddList) + '\0', wave(data + tag));
        writes("pad byte missing", wave(odd), wave(odd + '\0' + tag));
        writes("pad byte not counted", wave(odd) + '\0', wave(odd + '\0' + tag));
        writes("WAV without samples", wave(chunk("data", "")), wave(chunk("data", "") + tag));
        for (quint32 size : {0u, 28u, 60u, 138u, 0xFFFFFFFFu})
            writes("RIFF size " + QByteArray::number(size), wave(data).replace(4, 4, le(size)),
                   "failed");
        writes("data size unknown", wave("data" + le(0xFFFFFFFF) + noise(100)), "failed");
        writes("silence behind a data size of 0", wave(chunk("data", "") + zeros(80)), "failed");
        writes("samples behind both sizes", wave(chunk("data", "")) + noise(80), "failed");
    }

    static void addAsfAndFlacWritings()
    {
        const auto properties = [](int fileSize) {
            return asfObject("8CABDCA1-A947-11CF-8EE4-00C00C205365", zeros(16) + le(fileSize, 8));
        };
        const QByteArray other = asfObject("11111111-2222-3333-4444-555555555555", "other");
        const QByteArray library = asfObject("44231C94-9498-49D1-A141-1D134E457054", zeros(2));
        const QByteArray title = asfObject("75B22633-668E-11CF-A6D9-00AA0062CE6C",
                                           le(6, 2) + zeros(8) + utf16("ab") + zeros(2));
        const QByteArray old = asf({asfExtension(library + other), properties(1000), other});
        writes("ASF keeps other objects", old,
               asf({properties(1000 + title.size() - library.size()), other, title,
                    asfExtension(other)}));
        writes("ASF without fields", asf({title, other, asfExtension(library)}), asf({other}), {});
        writes("ASF object too small", asf({QByteArray(other).replace(16, 4, le(3)), other}),
               "failed");
        writes("ASF count too small", asf({other, other}).replace(24, 4, le(1)),
               asf({other, other, title}));
        writes("ASF count too large", asf({other, other}).replace(24, 4, le(3)), "failed");
        writes("ASF damage behind the count", asf({other, other.chopped(1)}).replace(24, 4, le(1)),
               "failed");
        writes("ASF extension damaged", asf({asfExtension(other.chopped(1))}), "failed");

        const QByteArray padding = flacBlock(1, zeros(9));
        const QByteArray vendor(80, 'v');
        writes("FLAC keeps other blocks and some vendor",
               flac(flacBlock(4, vorbisComments({"X=y"}, vendor)) + padding + flacBlock(0x86, "?")),
               flac(padding + flacBlock(0x84, vorbisComments({"TITLE=ab"}, vendor.left(60)))));
        writes("FLAC without a vendor", flac(flacBlock(0x81, zeros(9))),
               flac(padding + flacBlock(0x84, vorbisComments({"TITLE=ab"},
                                                             "reference libFLAC 1.2.1 20070917"))));
        writes("FLAC without a last block", flac(padding), "failed");
        writes("FLAC block of type 127", flac(flacBlock(0xFF, "")), "failed");
        writes("FLAC block beyond the file", flac(be(0x84001000)), "failed");
        writes("FLAC block that reaches into the sound", flac(be(0x84000010)), "failed");
    }

    static void addMp4Writings()
    {
        const QByteArray meta =
            atom("meta", zeros(4) + atom("hdlr", zeros(8) + "mdirappl" + zeros(10)) +
                             atom("ilst", atom("\251nam", atom("data", be(1) + be(0) + "ab"))));
        const QByteArray udta = atom("udta", meta);
        const QByteArray old = atom("udta", atom("\251ART", zeros(4) + "Who"));
        const auto tracks = [](int shift) {
            return mp4Track("stco", 1501, be(8) + be(9000 + shift).repeated(1500)) +
                   mp4Track("co64", 1, be(0x1FFFFFFFF + shift, 8));
        };
        writes("offsets follow", mp4(tracks(0)), mp4(tracks(udta.size()) + udta));
        writes("tracks behind udta", mp4(old + tracks(0)),
               mp4(udta + tracks(udta.size() - old.size())));
        writes("udta goes when empty", mp4(old + tracks(0)), mp4(tracks(-old.size())), {});
        const QByteArray chapters = atom("chpl", "list");
        writes("chapters stay", mp4(atom("udta", chapters + old.mid(8) + zeros(4))),
               mp4(atom("udta", meta + chapters)));
        const auto longMoov = [](const QByteArray &children) {
            return atom("mdat", "sound") + be(1) + "moov" + be(16 + children.size(), 8) + children;
        };
        writes("last moov, of 64 bits", longMoov(tracks(0)), longMoov(tracks(0) + udta));
        const QByteArray openEnded = be(0) + "mdat" + noise(20);
        writes("mdat to the end", atom("moov", "") + openEnded, atom("moov", udta) + openEnded);
        writes("offset would wrap", mp4(tracks(0) + mp4Track("stco", 1, be(0xFFFFFFF0))), "failed");
        writes("count beyond the table", mp4(mp4Track("stco", 0x40000001, be(9000))), "failed");
        writes("fragments", mp4(tracks(0) + atom("mvex", "")), "failed");
        writes("compressed tracks", mp4(atom("cmov", noise(20))), "failed");
        writes("media inside moov", atom("moov", old + tracks(0) + atom("mdat", noise(20))),
               "failed");
        writes("damage before a track", mp4(old + be(3) + "free" + tracks(0)), "failed");
        writes("damage in a track", mp4(tracks(0).replace(8, 4, be(99999))), "failed");
        writes("damage in udta", mp4(atom("udta", be(99) + "chpl")), "failed");
        writes("moov reaches into the media",
               mp4(atom("udta", atom("meta", zeros(30)))).remove(40, 20), "failed");
    }

private slots:
    void reading_data()
    {
        QTest::addColumn<QByteArray>("file");
        QTest::addColumn<QString>("fields");
        addId3Readings();
        addContainerReadings();
    }
    void reading()
    {
        QFETCH(QByteArray, file);
        QTEST(shown(listed(file)), "fields");
    }

    void writing_data()
    {
        QTest::addColumn<QByteArray>("file");
        QTest::addColumn<Values>("values");
        QTest::addColumn<int>("source");
        QTest::addColumn<QByteArray>("result");
        addMpegWritings();
        addWavWritings();
        addAsfAndFlacWritings();
        addMp4Writings();
    }
    void writing()
    {
        QFETCH(QByteArray, file);
        QFETCH(Values, values);
        QFETCH(int, source);
        BytesStream stream(file);
        QVERIFY(attach(stream)->GetFileType() != kAudioFileNone);
        QTEST(retagged(file, values, source), "result");
    }

    void id3v1PlacesTheTrackFirst()
    {
        BytesStream stream(mpegFrames());
        const Editor editor = attach(stream);
        add(*editor, kTagComment, "." + QByteArray("标").repeated(20), kTagSourceId3v1);
        add(*editor, kTagTrack, "3", kTagSourceId3v1);
        QCOMPARE(editor->Save(), 0);
        QCOMPARE(shown(listed(stream.bytes)), "5=3; 6=." + QString("标").repeated(13));
    }

    void asfCutsTextsAndMovesLargePictures()
    {
        const QByteArray file = asf({asfAttribute("x", 0, "y")});
        const QByteArray start(32765, 'a');
        QCOMPARE(
            shown(listed(retagged(file, {{kTagLyrics, start + "bc"}, {kTagTitle, start + "🎵"}}))),
            shown({{kTagLyrics, start + "b"}, {kTagTitle, start}}));
        for (int size : {65506, 65507}) {
            const QByteArray tagged = retagged(file, {{kTagPicture, jpegOfSize(size)}});
            QCOMPARE(tagged.mid(30, 16) == asfExtension("").left(16), size == 65507);
            QVERIFY(listed(tagged)[kTagPicture] == jpegOfSize(size));
        }
    }

    void largeCoversOutliveASave_data()
    {
        QTest::addColumn<QByteArray>("file");
        QTest::newRow("ID3v2") << mpegFrames();
        QTest::newRow("APE") << monkeysAudio();
        QTest::newRow("ASF") << asf({asfAttribute("x", 0, "y")});
        QTest::newRow("MP4") << mp4("");
        QTest::newRow("Ogg") << withOggChecksums("OggS" + be(2, 2) + zeros(8) + le(7) + zeros(8) +
                                                 be(0x010A, 2) + "\1vorbis...");
        QTest::newRow("FLAC") << flac(flacBlock(0x81, ""));
    }
    void largeCoversOutliveASave()
    {
        QFETCH(QByteArray, file);
        const QByteArray cover = jpegOfSize(9 << 20);
        BytesStream stream(retagged(file, {{kTagPicture, cover}}));
        const Editor editor = attach(stream);
        QCOMPARE(add(*editor, kTagTitle, "ab"), 0);
        QCOMPARE(editor->Save(), 0);
        QVERIFY(listed(stream.bytes)[kTagPicture] == cover);
    }

    void valuesBeyondTheLengthFieldArePruned_data()
    {
        QTest::addColumn<QByteArray>("file");
        QTest::addColumn<int>("id");
        QTest::addColumn<int>("size");
        QTest::newRow("ID3v2") << mpegFrames() << int(kTagPicture) << (1 << 28) - 40;
        QTest::newRow("APE") << monkeysAudio() << int(kTagPicture) << 0x1000000 - 40;
        QTest::newRow("FLAC picture")
            << flac(flacBlock(0x81, "")) << int(kTagPicture) << 0xFFFFFF - 40;
        QTest::newRow("FLAC text") << flac(flacBlock(0x81, "")) << int(kTagLyrics) << 0xFFFFFF - 40;
        QTest::newRow("text that would not be read")
            << wave(chunk("data", "")) << int(kTagComment) << 0x800001;
    }
    void valuesBeyondTheLengthFieldArePruned()
    {
        QFETCH(QByteArray, file);
        QFETCH(int, id);
        QFETCH(int, size);
        BytesStream stream(file);
        const Editor editor = attach(stream);
        QCOMPARE(
            retag(*editor, {{kTagTitle, "ab"}, {id, QByteArray(size, 'M').replace(0, 1, "B")}}), 0);
        QCOMPARE(editor->GetFieldCount(), 1);
        QVERIFY(stream.bytes == retagged(file, {{kTagTitle, "ab"}}));
    }

    void sizesOf32BitsDoNotWrap()
    {
        /// Seems to be followed by zeros up to 4 GB, and cannot be changed.
        struct HugeStream : BytesStream
        {
            using BytesStream::BytesStream;
            int32_t Read(void *buffer, int32_t count) override
            {
                std::fill_n(static_cast<char *>(buffer), count, 0);
                const int64_t end = Tell() + count;
                BytesStream::Read(buffer, count);
                Seek(end);
                return count;
            }
            int64_t GetSize() override { return size; }
            int64_t SetSize(int64_t) override { return size = -1; }

            int64_t size = 0xFFFFFFF8;
        };
        for (const QByteArray &start : {"RIFF" + le(0xFFFFFFF0) + "WAVEdata" + le(0xFFFFFFF0 - 12),
                                        be(0xFFFFFFF8) + "moov" + be(0xFFFFFFF0) + "free"}) {
            HugeStream stream(start);
            const Editor editor = attach(stream);
            QCOMPARE(add(*editor, kTagTitle, "ab"), 0);
            QCOMPARE(editor->Save(), -1);
            QCOMPARE(stream.size, 0xFFFFFFF8);
        }
    }
};

static RegisterTest<TagFormatsTest> registered("asan");

#include "TagFormatsTest.moc"
