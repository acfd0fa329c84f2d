#include "RegisterTest.h"
#include "SmallDisk.h"
#include "TagBytes.h"
#include "TagSamples.h"

using namespace TagBytes;

class TagEditorTest : public QObject
{
    Q_OBJECT

    static AudioTagField text(const wchar_t *value, int source = kTagSourceAny)
    {
        return {source, kTagTitle, kTagText, int(wcslen(value) * 4), value};
    }

    /// The file with a title in each of its three tags.
    static QByteArray withThreeTitles(const QByteArray &sound, int mainSource)
    {
        BytesStream stream(sound);
        const Editor editor = attach(stream);
        add(*editor, kTagTitle, "v1", kTagSourceId3v1);
        add(*editor, kTagTitle, "v2", kTagSourceId3v2);
        add(*editor, kTagTitle, "main", mainSource);
        return editor->Save() == 0 ? stream.bytes : QByteArray();
    }

    TagSamples m_samples;

private slots:
    void closedEditorRefusesAll()
    {
        BytesStream stream(noise(9000));
        for (const Editor &editor : {attach(stream), open("/nowhere.mp3"), open("/")}) {
            const QVector<int> results = {
                editor->GetFileType(),           editor->Save(),
                editor->GetFieldCount(),         editor->GetField(0).id,
                editor->SetField(0, text(L"a")), editor->SetFieldById(0, text(L"a")),
                editor->AddField(text(L"a")),    editor->RemoveField(0),
                editor->ClearTagFields(0),       editor->RemoveFieldsById(0),
                editor->ClearAllFields(),        editor->Open(nullptr),
                editor->Attach(nullptr)};
            QCOMPARE(results, QVector<int>(results.size(), -1));
        }
        ReleaseAudioTagEditor(nullptr);
    }

    void extensionDecidesBetweenTwoTypesThatFit()
    {
        const QByteArray both = mpegFrames() + monkeysAudio();
        QCOMPARE(open(m_samples.write("🎵.Mp3", both))->GetFileType(), kAudioFileMp3);
        QCOMPARE(open(m_samples.write("song", both))->GetFileType(), kAudioFileApe);
    }

    void tagsAreListedInTheOrderOfTheType()
    {
        QCOMPARE(shown(listed(withThreeTitles(mpegFrames(), kTagSourceApe))), "0=v2|main|v1");
        QCOMPARE(shown(listed(withThreeTitles(monkeysAudio(), kTagSourceApe))), "0=main|v2|v1");
        const QByteArray flac = withThreeTitles(m_samples.sound("s.flac", {}, 0.1), kTagSourceFlac);
        QCOMPARE(shown(listed(flac)), "0=main|v2|v1");
        QCOMPARE(shown(listed(retagged(flac, {{kTagAlbum, "A"}}))), "2=A");
    }

    void editsFindTheirTag()
    {
        BytesStream stream(withThreeTitles(mpegFrames(), kTagSourceApe));
        const QByteArray before = stream.bytes;
        const Editor editor = attach(stream);
        stream.writesLeft = 0;
        const QVector<int> refused = {editor->SetField(1, text(L"x", kTagSourceId3v2)),
                                      editor->SetField(-1, text(L"x")),
                                      editor->SetField(3, text(L"x")),
                                      editor->SetField(0, text(L"")),
                                      editor->SetFieldById(kTagTitle, text(L"x", kTagSourceApe)),
                                      editor->SetFieldById(kTagTitle, text(L"")),
                                      editor->AddField(text(L"x", kTagSourceWav)),
                                      editor->AddField(text(L"x", 8)),
                                      editor->RemoveField(-1),
                                      editor->ClearTagFields(8),
                                      editor->GetField(-1).length - 1};
        QCOMPARE(refused, QVector<int>(refused.size(), -1));
        QCOMPARE(editor->Save(), 0);
        QCOMPARE(stream.writesLeft, 0);
        stream.writesLeft = 1000;

        QCOMPARE(editor->SetField(1, text(L"ape")), 0);
        QCOMPARE(editor->GetField(1).source, kTagSourceApe);
        QCOMPARE(editor->SetField(2, editor->GetField(2)), 0);
        QCOMPARE(shown(listed(*editor)), "0=v2|ape|v1");
        AudioTagField own = editor->GetField(1);
        own.source = kTagSourceAny;
        QCOMPARE(editor->SetFieldById(kTagTitle, own), 0);
        QCOMPARE(stream.bytes, before);
        QCOMPARE(editor->Save(), 0);
        QCOMPARE(shown(listed(stream.bytes)), "0=ape|ape|ape");

        add(*editor, kTagTitle, "second");
        add(*editor, kTagPicture, "no picture");
        add(*editor, kTagPicture, "GIF89");
        QCOMPARE(editor->ClearTagFields(kTagSourceApe), 0);
        QCOMPARE(editor->RemoveField(editor->GetFieldCount() - 1), 0);
        QCOMPARE(editor->Save(), 0);
        QCOMPARE(shown(listed(stream.bytes)), "0=ape; 9=GIF89");
        QCOMPARE(editor->RemoveFieldsById(kTagPicture) + editor->RemoveFieldsById(kTagTitle), 0);
        QCOMPARE(editor->Save(), 0);
        QCOMPARE(stream.bytes, mpegFrames());
    }

    void failedTagWaitsForTheNextSave()
    {
        BytesStream stream(mpegFrames());
        stream.room = stream.bytes.size() + 1000;
        const Editor editor = attach(stream);
        add(*editor, kTagPicture, jpegOfSize(5000), kTagSourceApe);
        add(*editor, kTagTitle, "Fits");
        QCOMPARE(editor->Save(), -1);
        QCOMPARE(shown(listed(stream.bytes)), "0=Fits");
        QVERIFY(stream.bytes.endsWith(mpegFrames()));

        stream.room += 5000;
        QCOMPARE(editor->Save(), 0);
        QCOMPARE(listed(stream.bytes)[kTagPicture], jpegOfSize(5000));
        QVERIFY(stream.bytes.contains(mpegFrames()));
    }

    void refusedSaveChangesNothing_data()
    {
        QTest::addColumn<QByteArray>("file");
        QTest::addColumn<int>("mainSource");
        const auto addRows = [](const QByteArray &type, int mainSource, const QByteArray &sound,
                                const QByteArray &withDamagedMainTag) {
            QByteArray withDamagedId3v2 = withThreeTitles(sound, mainSource);
            withDamagedId3v2[6] = '\x80';  // the eighth bit of its size
            QTest::newRow(type + ", ID3v2") << withDamagedId3v2 << mainSource;
            QTest::newRow(type + ", main tag") << withDamagedMainTag << mainSource;
        };
        const QByteArray item = apeItem("Title", "Old");
        const QByteArray ape = item + apeFrame(2000, item.size() + 100, 1, 0);
        const QByteArray adts = m_samples.sound("s.aac", {}, 0.1);
        addRows("mp3", kTagSourceApe, mpegFrames(), mpegFrames() + ape);
        addRows("aac", kTagSourceApe, adts, adts + ape);
        addRows("ape", kTagSourceApe, monkeysAudio(), monkeysAudio() + ape);
        addRows("flac", kTagSourceFlac, flac(flacBlock(0x81, "")), flac(be(0x84000010)));
    }
    void refusedSaveChangesNothing()
    {
        QFETCH(QByteArray, file);
        QFETCH(int, mainSource);
        BytesStream stream(file);
        const Editor editor = attach(stream);
        for (const int source : {int(kTagSourceId3v1), int(kTagSourceId3v2), mainSource})
            QCOMPARE(add(*editor, kTagArtist, "New", source), 0);
        QCOMPARE(editor->Save(), -1);
        QVERIFY(stream.bytes == file);
    }

    void lackOfRoomChangesNothing_data()
    {
        QTest::addColumn<QString>("extension");
        for (const QString &extension : TagSamples::extensions())
            QTest::newRow(qPrintable(extension)) << extension;
    }
    void lackOfRoomChangesNothing()
    {
        QFETCH(QString, extension);
        const QByteArray file =
            retagged(m_samples.sound("s." + extension,
                                     extension == "m4a" ? "-movflags +faststart" : "", 0.1),
                     {{kTagTitle, "Old"}});
        const Values large = {{kTagComment, QByteArray(70000, 'c')}};
        int result = 0;
        QByteArray after;
        const bool isRun = SmallDisk::use([&](const QString &folder) {
            QFile onDisk(folder + "/sound");
            onDisk.open(QIODevice::ReadWrite | QIODevice::Unbuffered);
            onDisk.write(file);
            result = retag(*open(onDisk.fileName()), large);
            onDisk.seek(0);
            after = onDisk.readAll();
        });
        if (!isRun)
            QSKIP("Only root can mount a file system.");
        QCOMPARE(result, -1);
        QVERIFY(after == file);
    }

    void everyWriteThatFailsIsReported_data() { lackOfRoomChangesNothing_data(); }
    void everyWriteThatFailsIsReported()
    {
        QFETCH(QString, extension);
        const QByteArray file = m_samples.sound(
            "s." + extension, extension == "m4a" ? "-movflags +faststart" : "", 0.1);
        const Values large = {{kTagComment, QByteArray(70000, 'c')}};
        const QByteArray complete = retagged(file, large);
        for (int writes = 0;; ++writes) {
            BytesStream stream(file);
            stream.writesLeft = writes;
            const int result = retag(*attach(stream), large);
            QCOMPARE(result, stream.writesLeft < 0 ? -1 : 0);
            QVERIFY(stream.writesLeft >= -1);  // it has stopped at the first
            if (result == 0) {
                QVERIFY(stream.bytes == complete);
                break;
            }
        }
    }
};

static RegisterTest<TagEditorTest> registered("asan");

#include "TagEditorTest.moc"
