#include "RegisterTest.h"
#include "TagBytes.h"

#include <QTest>

using namespace TagBytes;

/// How a new comment header is laid out, and what becomes of the pages around it.
class TagOggPagesTest : public QObject
{
    Q_OBJECT

    enum { kContinued = 1, kFirst = 2, kLast = 4, kVorbis = 7, kOther = 9, kFullPage = 65025 };

    /// With `goesOn`, the last piece is a multiple of 255 bytes and does not end its packet.
    static QByteArray page(int sequence, int flags, qint64 granule, const QByteArrayList &pieces,
                           bool goesOn = false, int serial = kVorbis)
    {
        QByteArray lacing;
        for (const QByteArray &piece : pieces)
            lacing += QByteArray(piece.size() / 255, '\xFF') + le(piece.size() % 255, 1);
        lacing.chop(goesOn ? 1 : 0);
        return withOggChecksums("OggS" + zeros(1) + le(flags, 1) + le(granule, 8) + le(serial) +
                                le(sequence) + zeros(4) + le(lacing.size(), 1) + lacing +
                                pieces.join());
    }

    static QByteArray comment(int titleLength, const QByteArray &vendor = "v")
    {
        return "\3vorbis" + vorbisComments({"TITLE=" + QByteArray(titleLength, 't')}, vendor) +
               '\1';
    }

    static QByteArray sound(int sequence)
    {
        return page(sequence, 0, 100, {"sound"}) + page(sequence + 1, kLast, 200, {"end"});
    }

private slots:
    void layout_data()
    {
        QTest::addColumn<QByteArray>("file");
        QTest::addColumn<int>("titleLength");
        QTest::addColumn<QByteArray>("result");
        const auto row = [](const char *name, const QByteArray &file, int titleLength,
                            const QByteArray &result) {
            QTest::newRow(name) << file << titleLength << result;
        };
        const QByteArray identification = "\1vorbis...";
        const QByteArray first = page(0, kFirst, 0, {identification});
        const QByteArray setup = "\5vorbis" + noise(503);
        const QByteArray usual = first + page(1, 0, 0, {comment(1), setup});
        const QByteArray large = comment(70000);
        const auto largePages = [&large](int sequence, int lastFlags = 0) {
            return page(sequence, 0, -1, {large.left(kFullPage)}, true) +
                   page(sequence + 1, kContinued | lastFlags, 0, {large.mid(kFullPage)});
        };
        const QByteArray grown = first + largePages(1) + page(3, 0, 0, {setup});

        row("in its page", usual + sound(2), 900,
            first + page(1, 0, 0, {comment(900), setup}) + sound(2));
        row("on pages of its own", usual + sound(2), 70000, grown + sound(4));
        row("back on one page", grown + sound(4), 1,
            first + page(1, 0, 0, {comment(1)}) + page(2, 0, 0, {setup}) + sound(3));
        const int exact = kFullPage - comment(0).size();
        row("exactly a page", usual + sound(2), exact,
            first + page(1, 0, -1, {comment(exact)}, true) + page(2, kContinued, 0, {""}) +
                page(3, 0, 0, {setup}) + sound(4));
        row("setup goes on",
            first + page(1, 0, 0, {comment(1), setup}, true) + page(2, kContinued, 0, {"."}), 70000,
            first + largePages(1) + page(3, 0, -1, {setup}, true) + page(4, kContinued, 0, {"."}));
        row("all headers on the first page",
            page(5, kFirst, 0, {identification, comment(1), setup}) + sound(6), 70000,
            page(5, kFirst, 0, {identification}) + largePages(6) + page(8, 0, 0, {setup}) +
                sound(9));
        row("the comment ends the stream", first + page(1, kLast, 0, {comment(1)}) + sound(2),
            70000, first + largePages(1, kLast) + sound(2));
        row("chained with the same serial number", usual + sound(2) + usual + sound(2), 70000,
            grown + sound(4) + usual + sound(2));
        const QByteArray tag = id3v2(3, 0, zeros(5000)) + "junk";
        row("behind a tag", tag + usual + sound(2), 70000, tag + grown + sound(4));
        row("no comment yet", first + page(1, 0, 0, {setup}) + sound(2), 1,
            first + page(1, 0, 0, {comment(1, "Xiph.Org libVorbis I 20120203 (Omnipresent)")}) +
                page(2, 0, 0, {setup}) + sound(3));

        const QByteArray otherFirst = page(0, kFirst, 0, {"\x80theora"}, false, kOther);
        const QByteArray other = page(1, 0, 0, {"picture"}, false, kOther);
        const QByteArray begun = first + page(1, 0, -1, {comment(300).left(255)}, true);
        const QByteArray ended = page(2, kContinued, 0, {comment(300).mid(255), setup});
        row("another stream in between", otherFirst + begun + other + ended + other + sound(3),
            70000, otherFirst + first + other + grown.mid(first.size()) + other + sound(4));
        const QByteArray broken = page(2, 0, 50, {"lost"}).replace("lost", "LOST") +
                                  page(3, 0, 60, {noise(5000)}).left(60);
        row("damaged sound stays damaged", usual + broken + sound(4), 70000,
            grown + broken + sound(6));
        row("endless false pages", usual + QByteArray("OggS").repeated(2000) + sound(2), 70000,
            "failed");
        row("junk inside the comment", begun + "junk" + ended + sound(3), 1, "failed");
        row("wrong checksum", begun + QByteArray(ended).replace("ttt", "TTT") + sound(3), 1,
            "failed");
        row("page missing", begun + sound(3), 1, "failed");
        row("cut behind a page", begun, 1, "failed");
    }
    void layout()
    {
        QFETCH(QByteArray, file);
        QFETCH(int, titleLength);
        QTEST(retagged(file, {{kTagTitle, QByteArray(titleLength, 't')}}), "result");
    }
};

static RegisterTest<TagOggPagesTest> registered("asan");

#include "TagOggPagesTest.moc"
