#include "AudioFrameHeader.h"
#include "AudioProbes.h"
#include "Base64.h"
#include "CTagFieldList.h"
#include "RegisterTest.h"
#include "TagGenres.h"
#include "TagLanguage.h"
#include "TagPicture.h"
#include "TagSamples.h"

#include <QScopeGuard>

using namespace TagTools;

/// Texts, genres, pictures and frame headers.
class TagValuesTest : public QObject
{
    Q_OBJECT

    TagSamples m_samples;

private slots:
    void textsAreDecoded_data()
    {
        QTest::addColumn<int>("encoding");
        QTest::addColumn<QByteArray>("hex");
        QTest::addColumn<QString>("text");
        const auto row = [](const char *name, int encoding, const char *hex, const char *text) {
            QTest::newRow(name) << encoding << QByteArray(hex) << text;
        };
        row("four bytes of UTF-8 are detected", 0, "41 f09f8eb5 00 ff", "A🎵");
        row("GBK is detected", 0, "b1ea cce2", "标题");
        row("a lone lead byte", 0, "436166e9", "");
        row("copyright sign", 1, "a9 32303035", "©2005");
        row("bad UTF-8", 2, "41 c3", "");
        row("pair, little-endian", 3, "3cd8 b5df 0000 4100", "🎵");
        row("pair, big-endian", 4, "0041 d83c dfb5", "A🎵");
        row("half a unit", 3, "4100 42", "AB");
        row("UTF-32", 5, "b5f30100", "🎵");
        row("no such encoding", 6, "41", "");
    }
    void textsAreDecoded()
    {
        QFETCH(int, encoding);
        QFETCH(QByteArray, hex);
        QFETCH(QString, text);
        CTagFieldList list;
        const std::string bytes = QByteArray::fromHex(hex).toStdString();
        QCOMPARE(list.AddText(1, kTagTitle, TagTextEncoding(encoding), bytes),
                 text.isEmpty() ? -1 : 0);
        QCOMPARE(valueOf(list.GetField(0)), text.toUtf8());
    }

    void textsAreEncoded()
    {
        const auto hex = [](const wchar_t *text, int encoding) {
            const auto bytes = ConvertText(text, TagTextEncoding(encoding));
            return bytes ? QByteArray::fromStdString(*bytes).toHex() : "none";
        };
        QCOMPARE(hex(L"A标", 1), "41b1ea");
        QCOMPARE(hex(L"🎵🎵", 2), "f09f8eb5f09f8eb5");
        QCOMPARE(hex(L"A🎵", 3), "41003cd8b5df");
        QCOMPARE(hex(L"A🎵", 4), "0041d83cdfb5");
        for (const QByteArray &refused : {hex(L"🎵", 1), hex(L"\x110000", 2), hex(L"\x110000", 3),
                                          hex(L"A", 0), hex(L"A", 6), hex(nullptr, 2)})
            QCOMPARE(refused, "none");
    }

    void genreReferencesAreSpelledOut()
    {
        const QMap<QString, QString> cases = {
            {"(17)", "Rock"},          {"(17)Rock", "Rock Rock"}, {"(RX)(9)", "Remix Metal"},
            {"((c) 1999", "(c) 1999"}, {"(abc)", "(abc)"},        {"Live(CR)", "Live Cover"},
            {"(147)", "SynthPop"},     {"(148)", "(148)"},        {"Pop (1", "Pop"}};
        for (const QString &text : cases.keys())
            QCOMPARE(QString::fromStdWString(NormalizeGenreText(text.toStdWString())), cases[text]);
        QCOMPARE(GenreIndexFromName(L"hip-hop"), 7);
        QCOMPARE(GenreIndexFromName(L"hip"), -1);
    }

    void listKeepsOnlyWhatItWasGiven()
    {
        CTagFieldList list;
        const std::vector<wchar_t> unterminated = {'(', '1', '3', ')'};
        QCOMPARE(list.AddField(0, kTagGenre, kTagBinary, 16, unterminated.data()), 0);
        QCOMPARE(list.AddField(0, kTagTitle, kTagText, 12, L"a\0b"), 0);
        QCOMPARE(list.AddTrackPair(0, 3, 12), 0);
        QCOMPARE(list.AddField(0, kTagTitle, kTagText, 4, L""), -1);
        QCOMPARE(list.AddField(0, kTagPicture, kTagBinary, -4, L"a"), -1);
        QCOMPARE(list.AddGenreIndex(0, 148), -1);
        QCOMPARE(list.GetCount(), 3);
        QCOMPARE(valueOf(list.GetField(0)), "Pop");
        QCOMPARE(list.GetField(1).length, 4);
        QCOMPARE(valueOf(list.GetField(2)), "3/12");
    }

    void base64AgreesWithQt()
    {
        char buffer[40];
        for (int size = 1; size < 20; ++size) {
            const QByteArray bytes = noise(size);
            QCOMPARE(QByteArray(buffer, Base64Encode(bytes, size, buffer, 40)), bytes.toBase64());
            const QByteArray text = bytes.toBase64().insert(2, "\r\n");
            QCOMPARE(Base64Decode(text, text.size(), buffer, size), -1);
            QCOMPARE(QByteArray(buffer, Base64Decode(text, text.size(), buffer, size + 1)), bytes);
        }
        QCOMPARE(Base64Encode("abc", 3, buffer, 7), -1);
        QCOMPARE(Base64Encode("ab", 2, buffer, 4), 4);
        QCOMPARE(Base64Decode("QU JD", 5, buffer, 40), -1);
    }

    void languageFollowsTheEnvironment()
    {
        const auto restore = qScopeGuard([old = qgetenv("LC_ALL")] { qputenv("LC_ALL", old); });
        qputenv("LANG", "fr.UTF-8");
        qputenv("LC_MESSAGES", "de_AT@euro");
        qputenv("LC_ALL", "C.UTF-8");
        QVERIFY(!LocaleLanguageCode());
        qputenv("LC_ALL", "");
        QVERIFY(retagged(mpegFrames(), {{kTagLyrics, "la"}}).contains("\1ger\xFF\xFE"));
        qunsetenv("LC_MESSAGES");
        QCOMPARE(LocaleLanguageCode(), "fre");
    }

    void picturesAreMeasured()
    {
        const QMap<QString, uint32_t> depths = {{"png", 24}, {"jpg", 24}, {"gif", 8}, {"bmp", 24}};
        for (const QString &extension : depths.keys()) {
            m_samples.make("p." + extension, "-f lavfi -i testsrc=s=300x20 -frames:v 1");
            const std::string picture = m_samples.read("p." + extension).toStdString();
            const TagPictureFormat *format = pictureFormatOf(picture);
            QVERIFY(format && format->extension == extension);
            const TagPictureSize size = format->measure(picture);
            QCOMPARE(QSize(size.width, size.height), QSize(300, 20));
            QCOMPARE(size.bitsPerPixel, depths[extension]);
            QCOMPARE(format->measure(picture.substr(0, 10)).width, 0u);
        }
        QVERIFY(!pictureFormatOf("GIF"));
    }

    void frameHeadersAreParsed()
    {
        const auto parsed = [](auto parse, const char *hex) {
            AudioFrameHeader h;
            if (parse(reinterpret_cast<const uint8_t *>(QByteArray::fromHex(hex).constData()), h))
                return QVector<int>();
            return QVector<int>{h.versionCode, h.sampleRate,      h.channels,
                                h.bitRate,     h.samplesPerFrame, h.frameLength};
        };
        using V = QVector<int>;
        QCOMPARE(parsed(ParseMpegAudioHeader, "fffb9200"), V({3, 44100, 2, 128000, 1152, 418}));
        QCOMPARE(parsed(ParseMpegAudioHeader, "ffe318c0"), V({0, 8000, 1, 8000, 576, 72}));
        QCOMPARE(parsed(ParseMpegAudioHeader, "fff5e400"), V({2, 24000, 2, 160000, 1152, 960}));
        QCOMPARE(parsed(ParseMpegAudioHeader, "ffffe200"), V({3, 44100, 2, 448000, 384, 488}));
        for (const char *refused : {"ffeb9000", "fff99000", "fffb0000", "fffbf000", "fffb9c00",
                                    "fffb9002", "fffdb0c0", "fffd5000", "ffe39000"})
            QVERIFY2(parsed(ParseMpegAudioHeader, refused).isEmpty(), refused);
        QVERIFY(parsed(ParseMpegLayer3Header, "fff5e400").isEmpty());
        QCOMPARE(parsed(ParseAdtsHeader, "fff14083ffe0fc"), V({0, 96000, 2, 6143250, 1024, 8191}));
        for (const char *refused :
             {"fff1508000e0fc", "fff050800120fc", "fff170801000fc", "fff150001000fc"})
            QVERIFY2(parsed(ParseAdtsHeader, refused).isEmpty(), refused);
    }

    void probesFindTheSound()
    {
        const auto probed = [](int64_t (*probe)(IByteStream *), const QByteArray &bytes) {
            BytesStream stream(bytes);
            return int(probe(&stream));
        };
        const QByteArray tag = QByteArray::fromHex("494433 0400 10 00000064") + zeros(110);
        const QByteArray two = mpegFrames().left(834);
        QCOMPARE(probed(ProbeId3v2End, tag), 120);
        QCOMPARE(probed(ProbeId3v2End, tag.chopped(1)), -1);
        QCOMPARE(probed(ProbeMpegAudioStream, tag + zeros(1449) + two), 1569);
        QCOMPARE(probed(ProbeMpegAudioStream, zeros(1450) + two), -1);
        QCOMPARE(probed(ProbeMpegAudioStream, two + "APETAGEX"), 0);
        QCOMPARE(probed(ProbeMpegAudioStream, two + "junk"), -1);
        QCOMPARE(probed(ProbeMpegLayer3Stream, be(0xFFFB9400) + zeros(380) + two + "TAG."), 384);
        QCOMPARE(probed(ProbeAdtsStream, mpegFrames()), -1);
        QCOMPARE(probed(ProbeApeAudioStream, tag + "..." + monkeysAudio()), 123);
        QCOMPARE(probed(ProbeApeAudioStream, monkeysAudio().replace(68, 2, le(12, 2))), -1);
        QCOMPARE(probed(ProbeApeAudioStream, "MAC " + le(3970, 6) + le(2, 2) + le(44100)), 0);
        QCOMPARE(probed(ProbeEa3Stream, "ea3" + tag.mid(3) + "EA3\1" + be(0x60, 2)), 120);
        QCOMPARE(probed(ProbeEa3Stream, "EA3\1" + be(0x61, 2)), -1);
    }
};

static RegisterTest<TagValuesTest> registered("asan");

#include "TagValuesTest.moc"
