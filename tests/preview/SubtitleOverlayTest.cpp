#include "PreviewWindow.h"
#include "QBaseSubtitleFileCtrl.h"
#include "QCombinerTrackManger.h"
#include "QMediaBlockChunk.h"
#include "QTLPlayControl.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXProjectPath.h"
#include "QVXTLUndoManager.h"
#include "RegisterTest.h"
#include "TestMedia.h"
#include "orv_overlay.h"
#include "orv_player.h"

#include <atomic>
#include <functional>

using Style = std::function<void(QBaseSubtitleInfo &)>;
Q_DECLARE_METATYPE(Style)

namespace {

constexpr int kGround = 128;

/// What differs from the plain ground, within the tolerance.
QRect inkOf(const QImage &image)
{
    QRect ink;
    for (int y = 0; y < image.height(); ++y) {
        const auto *line = reinterpret_cast<const QRgb *>(image.constScanLine(y));
        const auto isInk = [line](int x) {
            return qAbs(qRed(line[x]) - kGround) + qAbs(qGreen(line[x]) - kGround) +
                       qAbs(qBlue(line[x]) - kGround) >
                   60;
        };
        int left = 0;
        int right = image.width() - 1;
        while (left <= right && !isInk(left))
            ++left;
        while (right > left && !isInk(right))
            --right;
        if (left <= right)
            ink |= QRect(QPoint(left, y), QPoint(right, y));
    }
    return ink;
}

/// Mean difference of the channels inside the part.
double difference(const QImage &a, const QImage &b, const QRect &part)
{
    qint64 sum = 0;
    for (int y = part.top(); y <= part.bottom(); ++y) {
        const uchar *left = a.constScanLine(y) + part.left() * 4;
        const uchar *right = b.constScanLine(y) + part.left() * 4;
        for (int x = 0; x < part.width() * 4; ++x)
            sum += qAbs(left[x] - right[x]);
    }
    return double(sum) / (3.0 * part.width() * part.height());
}

/// Tells when it is deleted.
struct WatchedSettings : QBaseMediaSettings
{
    std::shared_ptr<int> life = std::make_shared<int>();
};

QBaseSubtitleInfo newLine(const QString &text, int startMs = 0, int durationMs = 1000)
{
    QBaseSubtitleInfo line;
    line.text = text;
    line.startTime = startMs;
    line.duration = durationMs;
    line.fontFamily = "DejaVu Sans";
    return line;
}

}  // namespace

/// Subtitle blocks of the timeline as texts on the picture.
class SubtitleOverlayTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void cleanup();
    void looksLikeTheExportedFile_data();
    void looksLikeTheExportedFile();
    void sameLooks_data();
    void sameLooks();
    void followsTheTimeline();
    void settingsAreDeleted_data();
    void settingsAreDeleted();
    void anotherWindowKeepsTheLines();

private:
    /// A new one in each second.
    static std::vector<QBaseSubtitleInfo> linesInManyStyles();
    int overlayCount() const;
    /// The paused picture with its texts, as the player has it.
    QImage pictureAt(int timeMs);

    TestMedia m_media;
    std::unique_ptr<PreviewWindow> m_window;
};

void SubtitleOverlayTest::initTestCase()
{
    m_window = std::make_unique<PreviewWindow>();
    m_window->show();
    QBaseSubtitleInfo::s_defaultFontFile = QVXProjectPath::getResourcePath("/TDefault.dat");
    QVERIFY(QFile::exists(QBaseSubtitleInfo::s_defaultFontFile));
    const QString plain =
        m_media.make("plain.mp4", "-f lavfi -i color=0x808080:s=1280x720:r=25:d=21"
                                  " -pix_fmt yuv420p -g 25");
    QVERIFY(m_window->open(plain));
}

void SubtitleOverlayTest::cleanup()
{
    QBaseSubtitleInfo::s_bHaveDefFont = true;
    m_window->clear();
}

QImage SubtitleOverlayTest::pictureAt(int timeMs)
{
    auto *player = static_cast<OrvPlayer *>(m_window->manager.playObject());
    std::atomic<bool> hasCome{false};
    OrvPlayer *observer = OrvPlayerCreateView(player);
    OrvPlayerSetFrameCallback(
        observer,
        [](void *context, OrvFrame *) {
            *static_cast<std::atomic<bool> *>(context) = true;
            return 1;
        },
        &hasCome);
    m_window->manager.setCurrtPlayTime(timeMs * 1000);
    // A snapshot waits for half a second only, which a busy machine may need for a new font.
    OrvBitmap *bitmap = nullptr;
    const bool isTaken = QTest::qWaitFor([&] { return hasCome.load(); }, 30000) &&
                         QTest::qWaitFor(
                             [&] {
                                 bitmap = OrvPlayerTakeSnapshot(player, 0, 0, 0);
                                 return bitmap != nullptr;
                             },
                             30000);
    OrvPlayerDestroy(observer);
    if (!isTaken)
        return QImage();
    QImage image;
    image.loadFromData(reinterpret_cast<const uchar *>(bitmap), int(OrvSnapshotGetSize(bitmap)));
    OrvPlayerFreeSnapshot(bitmap);
    return image.convertToFormat(QImage::Format_RGB32);
}

std::vector<QBaseSubtitleInfo> SubtitleOverlayTest::linesInManyStyles()
{
    std::vector<QBaseSubtitleInfo> lines;
    const auto add = [&lines](const char *text, const Style &style) {
        const qint64 start = lines.empty() ? 0 : lines.back().startTime + 1000;
        lines.push_back(newLine(text, int(start)));
        style(lines.back());
    };
    add("Plain text", [](QBaseSubtitleInfo &) {});
    add("Two lines,\none longer", [](QBaseSubtitleInfo &line) {
        line.fontColor = 0xFFFFFF00;
        line.outlineColor = 0xFF0000FF;
        line.outlineWidth = 5;
        line.alignment = 7;
    });
    add("Large and bold", [](QBaseSubtitleInfo &line) {
        line.setFontSize(48);
        line.bold = 1;
        line.alignment = 5;
    });
    add("Serif, slanted, underlined", [](QBaseSubtitleInfo &line) {
        line.fontFamily = "Liberation Serif";
        line.italic = line.underline = 1;
        line.alignment = 3;
        line.marginH = 0.1;
    });
    add("Turned", [](QBaseSubtitleInfo &line) {
        line.angle = 30;
        line.alignment = 4;
    });
    add("Right here", [](QBaseSubtitleInfo &line) {
        line.useAlignment = false;
        line.setPosition(0.25, 0.6);
    });
    for (const int alignment : {1, 2, 6}) {
        add("Turned here,\nwith a second row", [alignment](QBaseSubtitleInfo &line) {
            line.useAlignment = false;
            line.setPosition(0.3, 0.3);
            line.angle = 25;
            line.alignment = alignment;
        });
    }
    add("Filled", [](QBaseSubtitleInfo &line) {
        line.outlineWidth = 0;
        line.layer = 1;
    });
    lines.push_back(lines.back());
    lines.back().fontColor = lines.back().outlineColor;
    lines.back().outlineWidth = 6;
    lines.back().layer = 0;
    add("A line that is much too long for the picture and therefore goes on below itself",
        [](QBaseSubtitleInfo &line) { line.setFontSize(30); });
    add("In a box", [](QBaseSubtitleInfo &line) {
        line.boxColor = 0xFF204060;
        line.outlineWidth = 0;
    });
    add("White on white", [](QBaseSubtitleInfo &line) { line.boxColor = 0xFFFFFFFF; });
    for (const int face : {0, 1, 2, 3}) {
        add("The default font, as wide as it is", [face](QBaseSubtitleInfo &line) {
            line.fontFamily = QBaseSubtitleInfo().fontFamily;
            line.bold = face % 2;
            line.italic = face / 2;
        });
    }
    add("中文 にほんご 한국어",
        [](QBaseSubtitleInfo &line) { line.fontFamily = QBaseSubtitleInfo().fontFamily; });
    add("縦書きの看板、二", [](QBaseSubtitleInfo &line) {
        line.fontFamily = "@WenQuanYi Micro Hei";
        line.angle = 90;
        line.alignment = 5;
    });
    for (const bool beginsAtLeft : {false, true}) {
        add("שלום ████", [=](QBaseSubtitleInfo &line) { line.beginsAtLeft = beginsAtLeft; });
    }
    return lines;
}

void SubtitleOverlayTest::looksLikeTheExportedFile_data()
{
    QTest::addColumn<QByteArray>("file");
    const auto row = [this](const char *name, const char *size, const char *pixels) {
        QTest::newRow(name) << m_media.make(
            QString(name) + ".mp4", QString("-f lavfi -i color=0x808080:s=%1:r=5:d=21 -vf setsar=%2"
                                            " -pix_fmt yuv420p -g 5")
                                        .arg(size, pixels));
    };
    row("anamorphic", "720x576", "64/45");
    row("upright", "608x1080", "1");
    row("broad", "1280x534", "1");
    QTest::newRow("usual") << m_media.path("plain.mp4").toUtf8();  // stays for the other tests
}

void SubtitleOverlayTest::looksLikeTheExportedFile()
{
    QFETCH(QByteArray, file);
    const QString video = file;
    QVERIFY(m_window->open(video));
    const QMediaFormatInfo format = m_window->manager.getMediaFormatInfo();
    std::vector<QBaseSubtitleInfo> lines = linesInManyStyles();
    for (QBaseSubtitleInfo &line : lines)
        line = *PreviewWindow::lineOf(m_window->addLine(line));
    const QString path = video + "-exported";
    QBaseSubtitleFileCtrl writer;
    writer.setPictureSize({format.width, format.height});
    QVERIFY(writer.subtitleFileSave(lines, path, SUBTITLE_ASS));

    const QSize size = pictureAt(0).size();
    QCOMPARE(size.height(), format.height);
    const int seconds = int(lines.back().startTime / 1000) + 1;
    const QByteArray pixels = m_media.run(
        {"-i", video, "-vf",
         QString("fps=1,ass=%1.ass,scale=%2:%3").arg(path).arg(size.width()).arg(size.height()),
         "-frames:v", QString::number(seconds), "-pix_fmt", "bgra", "-f", "rawvideo", "-"});
    const int pictureBytes = size.width() * size.height() * 4;
    QCOMPARE(pixels.size(), pictureBytes * seconds);

    QStringList unlike;
    for (const QBaseSubtitleInfo &line : lines) {
        const int second = int(line.startTime / 1000);
        const QImage expected(reinterpret_cast<const uchar *>(pixels.constData()) +
                                  second * pictureBytes,
                              size.width(), size.height(), QImage::Format_RGB32);
        const QImage shown = pictureAt(second * 1000 + 500);
        QCOMPARE(shown.size(), size);
        const QRect a = inkOf(expected);
        const QRect b = inkOf(shown);
        const int shift = std::max({qAbs(a.left() - b.left()), qAbs(a.top() - b.top()),
                                    qAbs(a.right() - b.right()), qAbs(a.bottom() - b.bottom())});
        // In the file a box also goes around the outline.
        const int outline = int(line.outlineWidth * size.height() / 576);
        const int mostShift = line.boxColor ? 2 + outline : 2;
        const double different = difference(expected, shown, a & b);
        // In thin letters half a pixel counts for much.
        if (a.isEmpty() || shift > mostShift || !(different < 45))
            unlike << QString("%1: %2 px, %3").arg(line.text).arg(shift).arg(different);
    }
    QVERIFY2(unlike.isEmpty(), qPrintable(unlike.join('\n')));
}

void SubtitleOverlayTest::sameLooks_data()
{
    QTest::addColumn<Style>("style");
    QTest::addColumn<Style>("other");
    const auto row = [](const char *name, Style style, Style other) {
        QTest::newRow(name) << style << other;
    };
    row(
        "unknown alignment", [](QBaseSubtitleInfo &line) { line.alignment = 11; },
        [](QBaseSubtitleInfo &line) { line.alignment = 2; });
    row(
        "unset position",
        [](QBaseSubtitleInfo &line) {
            line.useAlignment = false;
            line.alignment = 7;
        },
        [](QBaseSubtitleInfo &line) { line.alignment = 7; });
    row(
        "half a position",
        [](QBaseSubtitleInfo &line) {
            line.useAlignment = false;
            line.posY = 0.3;
        },
        [](QBaseSubtitleInfo &line) {
            line.useAlignment = false;
            line.setPosition(0, 0.3);
        });
    row(
        "more than a turn", [](QBaseSubtitleInfo &line) { line.angle = -350; },
        [](QBaseSubtitleInfo &line) { line.angle = 10; });
    row(
        "vertical font", [](QBaseSubtitleInfo &line) { line.fontFamily = "@Liberation Serif"; },
        [](QBaseSubtitleInfo &line) { line.fontFamily = "Liberation Serif"; });
    row(
        "system without fonts",
        [](QBaseSubtitleInfo &line) {
            QBaseSubtitleInfo::s_bHaveDefFont = false;
            line.fontFamily = "Liberation Serif";
        },
        [](QBaseSubtitleInfo &line) { line.fontFile = QBaseSubtitleInfo::s_defaultFontFile; });
    row(
        "box behind nothing",
        [](QBaseSubtitleInfo &line) {
            line.text = " \n ";
            line.boxColor = 0xFFFF0000;
        },
        [](QBaseSubtitleInfo &line) { line.text.clear(); });
    row(
        "place of the anchor",
        [](QBaseSubtitleInfo &line) {
            line.useAlignment = false;
            line.posX = line.posY = 0.5;
            line.posAnchor = 5;
        },
        [](QBaseSubtitleInfo &line) { line.alignment = 5; });
}

void SubtitleOverlayTest::sameLooks()
{
    QFETCH(Style, style);
    QFETCH(Style, other);
    QImage pictures[2];
    for (int i = 0; i < 2; ++i) {
        QBaseSubtitleInfo line = newLine("Two lines\nof text", 0, 1000);
        (i == 0 ? style : other)(line);
        const QMediaBlockChunk *block = m_window->addLine(line);
        QCOMPARE(PreviewWindow::lineOf(block)->bLayoutChanged, false);
        pictures[i] = pictureAt(500);
        // Measured once, the line stays where it is.
        m_window->timeline->refreshBlockData(m_window->firstBlock());
        QCOMPARE(pictureAt(500), pictures[i]);
        m_window->clear();
    }
    QVERIFY(difference(pictures[0], pictures[1], pictures[0].rect()) < 0.02);
}

/// Each step changes what is seen at half a second.
void SubtitleOverlayTest::followsTheTimeline()
{
    QVXTimeLineWgt *timeline = m_window->timeline;
    QTrackView *view = timeline->trackViewView();
    const auto isSeen = [this] {
        return !inkOf(pictureAt(500)).isEmpty();
    };

    QBaseSubtitleInfo line = newLine("First", 0, 2000);
    QMediaBlockChunk *block = m_window->addLine(line);
    QVERIFY(isSeen());
    QCOMPARE(overlayCount(), 3);

    block->setBlockStartTime(1000000);
    timeline->trackManager(false)->blockMoveOperated(block, BlockMoved);
    QVERIFY(!isSeen());
    block->setBlockStartTime(0);
    timeline->trackManager(false)->blockMoveOperated(block, BlockMoved);
    QVERIFY(isSeen());

    // What is edited is drawn, copied and brought back by undo.
    const QRect before = inkOf(pictureAt(500));
    PreviewWindow::lineOf(block)->text = "Edited and longer";
    PreviewWindow::lineOf(block)->bLayoutChanged = true;
    timeline->refreshBlockData(block);
    const QRect edited = inkOf(pictureAt(500));
    QVERIFY(edited.width() > before.width());
    view->selectBlock(block, true);
    view->deleteAllSelectBlock();
    QVERIFY(!isSeen());
    QCOMPARE(overlayCount(), 2);
    timeline->undoManager()->undoStack()->undo();
    QCOMPARE(inkOf(pictureAt(500)), edited);
    QCOMPARE(overlayCount(), 3);
    QCOMPARE(PreviewWindow::lineOf(m_window->firstBlock())->text, "Edited and longer");

    // New lines on a hidden track are hidden, too.
    timeline->trackManager(false)->setTrackVisible(m_window->firstTrack(), false);
    QVERIFY(!isSeen());
    m_window->addLine(line);
    QVERIFY(!isSeen());
    timeline->trackManager(false)->setTrackVisible(m_window->firstTrack(), true);
    QVERIFY(isSeen());
    QCOMPARE(overlayCount(), 4);
}

void SubtitleOverlayTest::settingsAreDeleted_data()
{
    QTest::addColumn<QString>("with");
    for (const char *with :
         {"block", "combined block", "all blocks", "timeline", "manager", "both"})
        QTest::newRow(with) << QString(with);
}

void SubtitleOverlayTest::settingsAreDeleted()
{
    QFETCH(QString, with);
    auto timeline = std::make_unique<QVXTimeLineWgt>(0);
    auto manager = std::make_unique<QTLPlayManager>(timeline.get());
    QTrackItemChunk *track = timeline->addTrackItemChunk(TrackItemAny);
    QMediaBlockChunk *block = timeline->creatMediaBlock(1000000, MediaText);
    timeline->addBlockChunkRefresh(track, block, true);
    if (with == "combined block") {
        block->setMediaType(MediaCombined);
        QCombinerTrackManger inside;
        inside.setCombinerMediaChunk(block);
        block = inside.addMediaChunk(MediaText, 1000000, 0, 100, 0);
    }
    auto *settings = new WatchedSettings;
    const std::weak_ptr<int> life = settings->life;
    block->setMediaSettingData(static_cast<QBaseMediaSettings *>(settings));
    if (with.endsWith("block"))
        timeline->trackManager(false)->releaseTrackBlockChunk(track);
    else if (with == "all blocks")
        timeline->recreateRefresh();
    else if (with == "timeline")
        timeline.reset();
    else if (with == "manager")
        manager.reset();
    else {
        manager.release()->setParent(timeline.get());
        timeline.reset();
    }
    QVERIFY(life.expired());
}

/// One that shows the inside of a combined block and closes again.
void SubtitleOverlayTest::anotherWindowKeepsTheLines()
{
    QVXTimeLineWgt timeline(0);
    QTLPlayManager manager(&timeline);
    QMediaBlockChunk *combined = timeline.creatMediaBlock(10000000, MediaCombined);
    timeline.addBlockChunkRefresh(timeline.addTrackItemChunk(TrackItemAny), combined, true);
    QCombinerTrackManger inside;
    inside.setCombinerMediaChunk(combined);
    QMediaBlockChunk *block = inside.addMediaChunk(MediaText, 2000000, 0, 50, 0);
    block->setVariant(QVariant::fromValue(newLine("inside")));
    manager.refreshBlockData(block);
    QVERIFY(subtitleLine(block));
    {
        QVXTimeLineWgt other(0);
        const QTLPlayManager otherManager(&other);
        QVERIFY(other.setCombinedMediaEdit(combined));
    }
    QVERIFY(subtitleLine(block));
}

int SubtitleOverlayTest::overlayCount() const
{
    int count = 0;
    while (OrvOverlayGetAt(static_cast<OrvPlayer *>(m_window->manager.playObject()), count))
        ++count;
    return count;
}

static const RegisterTest<SubtitleOverlayTest> s_registered("asan");

#include "SubtitleOverlayTest.moc"
