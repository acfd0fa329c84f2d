#include "RegisterTest.h"
#include "ReplacedCalls.h"
#include "TestMedia.h"
#include "VXAudioRecognizer.h"

class AudioRecognizerTest : public QObject
{
    Q_OBJECT

    static void push(VXAudioRecognizer &recognizer, int bytes)
    {
        const QByteArray samples(bytes, 0);
        OrvFrame *const frame = OrvFrameCreate();
        OrvFrameSetSampleRate(frame, 8000);
        OrvFrameSetChannels(frame, 1);
        OrvFrameSetSampleFormat(frame, OrvSampleU8);
        OrvFrameSetSamples(frame, samples.data(), bytes);
        recognizer.RecognizerAudioFrane(frame);
        OrvFrameRelease(frame);
    }

    TestMedia m_samples;

private slots:
    void fileGivesItsTags()
    {
        using Tags = VXAudioTagInfo;
        const std::pair<QString, std::string Tags::*> fields[] = {
            {"title", &Tags::title},       {"artist", &Tags::artist},
            {"album", &Tags::album},       {"album_artist", &Tags::album_artist},
            {"comment", &Tags::comment},   {"composer", &Tags::composer},
            {"date", &Tags::date},         {"copyright", &Tags::copyright},
            {"disc", &Tags::disc},         {"dvd_clip", &Tags::dvd_clip},
            {"dvd_size", &Tags::dvd_size}, {"genre", &Tags::genre},
            {"grouping", &Tags::grouping}, {"lyrics", &Tags::lyrics},
            {"track", &Tags::track},       {"year", &Tags::year}};
        m_samples.make("cover.png", "-f lavfi -i color=s=16x16 -frames:v 1");
        QString options = "-f lavfi -i sine=d=0.1 -i cover.png -map 0 -map 1 -c:v copy "
                          "-disposition:1 attached_pic";
        for (const auto &[key, field] : fields)
            options += QString(" -metadata %1=ü%1").arg(key);

        VXAudioRecognizer recognizer;
        recognizer.CreateAudioRecognizerFromFilepath(m_samples.make("all.flac", options));
        QVERIFY(recognizer.GetRecognizerCompleted());
        Tags tags = recognizer.GetAudioTagInfo();
        for (const auto &[key, field] : fields)
            QCOMPARE(QString::fromStdString(tags.*field), "ü" + key);
        QCOMPARE(QByteArray(tags.coverImage.data(), tags.coverImageSize),
                 m_samples.read("cover.png"));

        recognizer.StopRecognizer();
        recognizer.CreateAudioRecognizerFromFilepath(m_samples.make(
            "few.ogg", "-f lavfi -i sine=d=0.1 -metadata title=T -metadata genre=G"));
        tags = recognizer.GetAudioTagInfo();
        QVERIFY(tags.title == "T" && tags.artist.empty() && tags.genre == "G");
        QCOMPARE(tags.coverImageSize, 0);

        recognizer.CreateAudioRecognizerFromFilepath("/nowhere");
        QVERIFY(!recognizer.GetRecognizerCompleted());
        QVERIFY(recognizer.GetAudioTagInfo().title.empty());
    }

    void withoutAServiceNoFrameIsTaken()
    {
        const auto track = TrackHandle::adopt(OrvTrackCreate(OrvTrackAudio));
        VXAudioRecognizer recognizer;
        recognizer.CreateAudioRecognizer(track.get());
        push(recognizer, 100);
        QCOMPARE(OrvTrackGetQueuedBytes(track.get()), uint64_t(0));
        QVERIFY(!recognizer.GetRecognizerCompleted());
    }

    void framesAreTakenUntilTheEndOrAnOverflow()
    {
        TrackHandle track;
        int state = 0;
        ReplacedCalls calls;
        calls.recognizerStart = [](OrvRecognizer *) {
            return 1;
        };
        calls.recognizerGetState = [&](OrvRecognizer *) {
            return state;
        };
        calls.recognizerOpenTrack = [&](OrvRecognizer *, OrvTrack *, OrvTrack *audio, OrvTrack *) {
            track = TrackHandle::share(audio);
            return 1;
        };
        VXAudioRecognizer recognizer;
        const auto queuedAfter = [&](int bytes) {
            push(recognizer, bytes);
            return int(OrvTrackGetQueuedBytes(track.get()));
        };
        recognizer.CreateAudioRecognizer(VXRecognizerAudioFormat{OrvSampleU8, 8000, 1, 0});
        recognizer.RecognizerAudioFrane(nullptr);
        for (int i = 0; i < 128; ++i)
            push(recognizer, 1 << 20);
        QCOMPARE(queuedAfter(1), 0x8000001);
        QCOMPARE(queuedAfter(1), 0x8000001);
        OrvTrackReset(track.get());
        QCOMPARE(queuedAfter(1), 0);

        recognizer.CreateAudioRecognizer(track.get());
        QCOMPARE(queuedAfter(5), 5);
        state = 1;
        QCOMPARE(queuedAfter(5), 5);
        state = 0;
        QCOMPARE(queuedAfter(5), 5);

        recognizer.CreateAudioRecognizer(track.get());
        recognizer.CreateAudioRecognizerFromFilepath(
            m_samples.make("plain.wav", "-f lavfi -i sine=d=0.1"));
        QCOMPARE(queuedAfter(5), 5);
    }

    void bitDepths()
    {
        QVector<int> depths;
        for (int format = -1; format <= 5; ++format)
            depths << VXAudioRecognizer::getBitDepth(format);
        QCOMPARE(depths, QVector<int>({0, 8, 16, 32, 32, 64, 0}));
    }
};

static RegisterTest<AudioRecognizerTest> registered("asan");

#include "AudioRecognizerTest.moc"
