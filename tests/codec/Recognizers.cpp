#include "RegisterTest.h"
#include "TestMedia.h"
#include "orvane.h"

#include <memory>

class Recognizers : public QObject
{
    Q_OBJECT

private slots:
    void givesTheTagsOfAFile();
    void doesNotStartForATrack();

private:
    QByteArray tag(const char *key) const
    {
        return static_cast<const char *>(OrvRecognizerGetTag(m_recognizer.get(), key));
    }

    TestMedia m_media;
    const std::unique_ptr<OrvRecognizer, decltype(&OrvRecognizerDestroy)> m_recognizer{
        OrvRecognizerCreate(-1), OrvRecognizerDestroy};
};

void Recognizers::givesTheTagsOfAFile()
{
    OrvRecognizer *recognizer = m_recognizer.get();
    m_media.make("cover.png", "-f lavfi -i testsrc=s=16x16 -frames:v 1");
    const QString tagged = "-f lavfi -i sine=d=0.2 -i cover.png -metadata title=Été -metadata "
                           "album_artist=All -map 0 ";
    for (const QByteArray &file :
         {m_media.make("a.ogg", tagged), m_media.make("a.mp3", tagged + "-map 1 -c:v copy")}) {
        OrvRecognizerStop(recognizer);
        QVERIFY(OrvRecognizerOpenFile(recognizer, file));
        QVERIFY(!OrvRecognizerGetState(recognizer) && tag("title").isNull());
        QCOMPARE(OrvRecognizerStart(recognizer), 1);
        QCOMPARE(OrvRecognizerGetState(recognizer), 1);
        QCOMPARE(tag("title") + tag("album_artist"), "ÉtéAll");
        QVERIFY(tag("genre").isNull());
    }
    const auto cover = static_cast<const OrvBlob *>(OrvRecognizerGetTag(recognizer, "cover_image"));
    QCOMPARE(QByteArray(reinterpret_cast<const char *>(OrvBlobGetData(cover)),
                        int(OrvBlobGetSize(cover))),
             m_media.read("cover.png"));

    QVERIFY(!OrvRecognizerOpenFile(recognizer, "/none.mp3") && !OrvRecognizerStart(recognizer));
    QVERIFY(tag("title").isNull());
}

void Recognizers::doesNotStartForATrack()
{
    OrvTrack *track = OrvTrackCreate(OrvTrackAudio);
    const int opened = OrvRecognizerOpenTrack(m_recognizer.get(), nullptr, track, nullptr);
    OrvTrackRelease(track);
    QCOMPARE(opened, 1);
    QVERIFY(!OrvRecognizerStart(m_recognizer.get()) && !OrvRecognizerGetState(m_recognizer.get()));
}

static const RegisterTest<Recognizers> s_registered;

#include "Recognizers.moc"
