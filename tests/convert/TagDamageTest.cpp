#include "RegisterTest.h"
#include "TagSamples.h"

#include <QRandomGenerator>

using namespace TagTools;

/// Thousands of files that are cut, overwritten, or lie about their lengths.
class TagDamageTest : public QObject
{
    Q_OBJECT

    /// Mostly where the structures are: near the start and the end.
    static QByteArray damaged(QByteArray file, QRandomGenerator &random)
    {
        const int depth = random.bounded(std::min(file.size() - 8, 1 << random.bounded(5, 13)));
        const int at = random.bounded(3) ? depth : file.size() - 8 - depth;
        switch (random.bounded(7)) {
        case 0:
            return file.left(at);
        case 1:
            return file.replace(at, 4, zeros(4));
        case 2:
            return file.replace(at, 4, le(0xFFFFFFFF));
        case 3:
            return file.replace(at, 8, le(0x7FFFFFFFFFFFFFFF, 8));
        case 4:
            return file.replace(at, 1, le(file[at] + random.bounded(-9, 10), 1));
        case 5:
            return file.remove(at, random.bounded(1, 30));
        default:
            return file.replace(at, 8, noise(8, random.generate()));
        }
    }

    static bool holds(const QByteArray &file, const QByteArrayList &parts)
    {
        return !parts.isEmpty() &&
               std::all_of(parts.begin(), parts.end(),
                           [&file](const auto &part) { return file.contains(part); });
    }

    /// Lists the file and gives each of its tags a title. Returns what went wrong.
    QByteArray exercise(const QByteArray &file, const QByteArrayList &soundParts)
    {
        BytesStream stream(file);
        const Editor editor = attach(stream);
        if (stream.largestRead > std::max(file.size(), 4096))
            return "read by a length that the file cannot have";
        listed(*editor);
        for (int source = kTagSourceId3v1; source <= kTagSourceFlac; ++source) {
            if (add(*editor, kTagTitle, "Title", source) != 0)
                continue;
            const QByteArray before = stream.bytes;
            if (editor->Save() != 0) {
                ++m_refused;
                return stream.bytes == before ? "" : "changed by a save that failed";
            }
            ++m_saved;
            // Nothing can tell that an ID3v2 tag ends later than it should; players skip that, too.
            if (source == kTagSourceId3v2 || !holds(before, soundParts))
                continue;
            if (!holds(stream.bytes, soundParts))
                return "sound is lost";
            if (!listed(stream.bytes).contains(kTagTitle))
                return "saved, but the title cannot be read";
        }
        return {};
    }

    TagSamples m_samples;
    int m_saved = 0;
    int m_refused = 0;

private slots:
    void damagedFilesDoNoHarm_data()
    {
        QTest::addColumn<QString>("name");
        QTest::addColumn<QString>("options");
        for (const QString &extension : TagSamples::extensions())
            QTest::newRow(qPrintable(extension)) << "short." + extension << "";
        QTest::newRow("early m4a") << "early.m4a"
                                   << "-movflags +faststart";
    }
    void damagedFilesDoNoHarm()
    {
        QFETCH(QString, name);
        QFETCH(QString, options);
        BytesStream sample(m_samples.sound(name, options + " -metadata_header_padding 9", 0.15));
        const QByteArray sound =
            name.endsWith("ape")
                ? sample.bytes
                : m_samples.run({"-i", name, "-map", "0:a", "-c", "copy", "-f", "data", "-"});
        const Editor editor = attach(sample);
        for (int source = kTagSourceId3v1; source <= kTagSourceFlac; ++source) {
            for (int id = kTagTitle; id <= kTagDisc; ++id)
                add(*editor, id, id == kTagPicture ? jpegOfSize(40) : "1/2", source);
        }
        QCOMPARE(editor->Save(), 0);

        m_saved = m_refused = 0;
        QRandomGenerator random(1);
        for (int round = 0; round < 1000; ++round) {
            QByteArray file = damaged(sample.bytes, random);
            if (round % 4 == 0 && file.size() > 8)
                file = damaged(file, random);
            QByteArrayList soundParts = {sound.left(40), sound.right(40)};
            // Only so does damage get past libogg; but then the sound may count as comment.
            if (name.endsWith("ogg") && round % 3 != 0) {
                file = withOggChecksums(file);
                soundParts.clear();
            }
            const QByteArray fault = exercise(file, soundParts);
            QVERIFY2(fault.isEmpty(), fault + " in round " + QByteArray::number(round));
        }
        QVERIFY(m_saved > 300);
        QVERIFY(m_refused > 0);
    }
};

static RegisterTest<TagDamageTest> registered("asan slow");

#include "TagDamageTest.moc"
