#include "OverlayStage.h"
#include "RegisterTest.h"

#include <atomic>
#include <thread>

namespace {

constexpr int kGray = 126;  // luma of the plain picture

QVector<OrvOverlay *> listOf(OrvPlayer *player)
{
    QVector<OrvOverlay *> list;
    while (OrvOverlay *object = OrvOverlayGetAt(player, list.size()))
        list << object;
    return list;
}

}  // namespace

/// The list of overlay objects, its handles and updates.
class OverlayLists : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void ordersAsAsked();
    void frontIsDrawnLast();
    void ignoresStaleHandles();
    void showsUpdatesAtOnce();
    void showsInsideTheTimeRange();
    void answersShifts();
    void measuresWithoutPicture();
    void changesWhileDrawing();
    void keepsAudioObjects();

private:
    TestMedia m_media;
    QByteArray m_video;
};

void OverlayLists::initTestCase()
{
    m_video = m_media.make("plain.mkv", "-f lavfi -i color=c=gray:s=640x360:r=5:d=12 -c:v libx264 "
                                        "-qp 0 -pix_fmt yuv420p");
}

void OverlayLists::ordersAsAsked()
{
    OrvPlayer *player = OrvPlayerCreate(0xFFFFFFFF);
    OrvOverlaySetCount(player, -3);
    QVERIFY(!OrvOverlayGetAt(player, 0));

    // The editor's way: two objects that stay, then each new one to the front.
    OrvOverlaySetCount(player, 2);
    QVector<OrvOverlay *> expected = listOf(player);
    QCOMPARE(expected.size(), 2);
    OrvOverlayMoveToBack(player, expected[1], expected[0]);
    for (int i = 0; i < 5; ++i) {
        OrvOverlaySetCount(player, expected.size() + 1);
        OrvOverlay *object = OrvOverlayGetAt(player, expected.size());
        QVERIFY(object && !expected.contains(object));
        OrvOverlayMoveToFront(player, object, nullptr);
        expected.prepend(object);
    }
    QCOMPARE(listOf(player), expected);

    // Between neighbours until the room for order numbers is used up.
    for (int i = 0; i < 100; ++i) {
        OrvOverlay *object = expected.takeAt(i % 2 ? 2 : 4);
        if (i % 3)
            OrvOverlayMoveToFront(player, object, expected[3]);
        else
            OrvOverlayMoveToBack(player, object, expected[3]);
        expected.insert(i % 3 ? 3 : 4, object);
        QCOMPARE(listOf(player), expected);
    }

    // Dropping one object: to the back, one less.
    OrvOverlay *dropped = expected.takeAt(1);
    OrvOverlayMoveToBack(player, dropped, nullptr);
    OrvOverlaySetCount(player, expected.size());
    QCOMPARE(listOf(player), expected);
    OrvPlayerDestroy(player);
}

void OverlayLists::frontIsDrawnLast()
{
    OverlayStage stage(m_video);
    StageLine line{"\u2588\u2588\u2588"};
    line.outline = 0.0;
    line.alignment = 5;
    OrvOverlay *objects[2];
    for (OrvOverlay *&object : objects) {
        object = stage.add(line);
        OrvTextSetPosition(stage.player, 0.4, 0.4);
        line.color = 0xFF000000;
    }
    const auto middle = [&stage] {
        return stage.picture().luma(275, 160);
    };
    QCOMPARE(middle(), 16);
    OrvOverlayMoveToFront(stage.player, objects[0], nullptr);
    QCOMPARE(middle(), 235);
    OrvOverlaySelect(stage.player, objects[0]);
    OrvOverlaySetHidden(stage.player, 1);
    QCOMPARE(middle(), 16);
}

void OverlayLists::ignoresStaleHandles()
{
    OverlayStage stage(m_video);
    OrvOverlay *stale = stage.add(StageLine{"Old"});
    stage.removeAll();
    OrvOverlay *kept = stage.add(StageLine{"New"});
    const StagePicture before = stage.picture();

    double x[4] = {9.0};
    double y[4] = {9.0};
    for (OrvOverlay *handle : {stale, static_cast<OrvOverlay *>(nullptr)}) {
        OrvOverlaySelect(stage.player, handle);
        StageLine{"Changed"}.apply(stage.player);
        OrvOverlaySetHidden(stage.player, 1);
        OrvTextSetPosition(stage.player, 0.5, 0.5);
        QCOMPARE(OrvTextGetCorners(stage.player, x, y), 0);
        QCOMPARE(OrvOverlayGetShift(stage.player, handle, y), 0);
        QVERIFY(x[0] == 9.0 && y[0] == 9.0);
    }
    OrvOverlayMoveToFront(stage.player, stale, nullptr);
    OrvOverlayMoveToFront(stage.player, kept, stale);
    OrvOverlayMoveToBack(stage.player, stale, kept);
    QCOMPARE(listOf(stage.player), QVector<OrvOverlay *>{kept});
    QVERIFY(stage.picture().bytes == before.bytes);

    // A handle of another player is as good as stale, and no player is none.
    OrvPlayer *other = OrvPlayerCreate(0xFFFFFFFF);
    OrvOverlaySetCount(other, 1);
    OrvOverlaySelect(stage.player, OrvOverlayGetAt(other, 0));
    QCOMPARE(OrvTextGetCorners(stage.player, x, y), 0);
    OrvPlayerDestroy(other);
    OrvOverlaySetCount(nullptr, 3);
    QVERIFY(!OrvOverlayGetAt(nullptr, 0));
    QCOMPARE(OrvTextGetCorners(nullptr, x, y), 0);
    QCOMPARE(OrvTextGetScaleBase(stage.player), 576u);
}

void OverlayLists::showsUpdatesAtOnce()
{
    OverlayStage stage(m_video);
    const StagePicture empty = stage.picture();
    OrvOverlay *first = stage.add(StageLine{"First"});
    const StagePicture one = stage.picture();
    QVERIFY(one.bytes != empty.bytes);

    OrvOverlayBeginUpdate(stage.player);
    OrvTextSetString(stage.player, "Changed");
    double x[4];
    double y[4];
    QCOMPARE(OrvTextGetCorners(stage.player, x, y), 1);  // of what is not shown yet
    const double changedWidth = x[1] - x[0];
    OrvTextSetString(stage.player, "Changed again");
    QCOMPARE(OrvTextGetCorners(stage.player, x, y), 1);
    QVERIFY(x[1] - x[0] > changedWidth * 1.3);
    OrvOverlay *second = stage.add(StageLine{"Second"});  // brings an update of its own
    OrvOverlayMoveToBack(stage.player, first, nullptr);
    OrvOverlaySetCount(stage.player, 1);
    QVERIFY(stage.picture().bytes == one.bytes);
    OrvOverlayEndUpdate(stage.player);
    const StagePicture changed = stage.picture();
    QVERIFY(changed.bytes != one.bytes && changed.bytes != empty.bytes);
    QCOMPARE(listOf(stage.player), QVector<OrvOverlay *>{second});

    OrvOverlayEndUpdate(stage.player);  // one too many
    OrvOverlaySelect(stage.player, second);
    OrvOverlaySetHidden(stage.player, 1);
    QVERIFY(stage.picture().bytes == empty.bytes);
}

void OverlayLists::showsInsideTheTimeRange()
{
    OverlayStage stage(m_video);
    StageLine line{"Timed"};
    line.start = 1234000;
    line.duration = 2000000;
    stage.add(line);
    const auto isShown = [&stage](int64_t time) {
        return !stage.picture(time).drawnArea(kGray).isEmpty();
    };
    QVERIFY(!isShown(1233999));
    QVERIFY(isShown(1234000));
    QVERIFY(isShown(3233999));
    QVERIFY(!isShown(3234000));
    OrvOverlaySetTimeRange(stage.player, 5000000, INT64_MAX);
    QVERIFY(isShown(9000000));
    OrvOverlaySetTimeRange(stage.player, 5000000, -1);
    QVERIFY(!isShown(5000000));
}

void OverlayLists::answersShifts()
{
    OverlayStage stage(m_video);
    const QVector<OrvOverlay *> lines = {stage.add(StageLine{"First"}),
                                         stage.add(StageLine{"Second"}),
                                         stage.add(StageLine{"Third"})};
    const auto shiftOf = [&](int line) {
        double y = 9.0;
        return OrvOverlayGetShift(stage.player, lines[line], &y) ? y : 9.0;
    };
    // A line and its outline are 49/576 high.
    QCOMPARE(shiftOf(0), 0.0);
    QVERIFY(std::abs(shiftOf(1) + 49 / 576.0) < 2 / 360.0);
    QVERIFY(std::abs(shiftOf(2) + 98 / 576.0) < 2 / 360.0);

    // The corners are those of the line alone; the drawing stands where the shift says.
    double x[4];
    double y[4];
    QCOMPARE(OrvTextGetCorners(stage.player, x, y), 1);
    const double shift = shiftOf(2);
    for (int line : {0, 1}) {
        OrvOverlaySelect(stage.player, lines[line]);
        OrvTextSetString(stage.player, "");
    }
    QCOMPARE(shiftOf(2), 0.0);
    const QRect alone = stage.picture().drawnArea(kGray);
    QVERIFY(alone.top() >= int(y[0] * 360) - 2 && alone.bottom() <= int(y[2] * 360) + 2);

    // Written back together with the shift, a position looks like the stacked line did.
    for (int line : {0, 1}) {
        OrvOverlaySelect(stage.player, lines[line]);
        OrvTextSetString(stage.player, "Again");
    }
    const StagePicture stacked = stage.picture();
    OrvOverlaySelect(stage.player, lines[2]);
    OrvTextSetPosition(stage.player, x[0], y[0] + shift);
    QCOMPARE(shiftOf(2), 0.0);
    QVERIFY(stage.picture().bytes == stacked.bytes);

    // Where the picture is full, lines stay in their place.
    OrvOverlaySelect(stage.player, lines[0]);
    OrvTextSetString(stage.player, "One\n2\n3\n4\n5\n6\n7\n8\n9\n10\n11");
    QCOMPARE(shiftOf(1), 0.0);
}

void OverlayLists::measuresWithoutPicture()
{
    OrvPlayer *player = OrvPlayerCreate(0xFFFFFFFF);
    OrvOverlaySetCount(player, 1);
    OrvOverlaySelect(player, OrvOverlayGetAt(player, 0));
    StageLine line{"Measured"};
    line.apply(player);
    double x[4];
    double y[4];
    OrvPlayer *view = OrvPlayerCreateView(player);  // as the editor asks
    QCOMPARE(OrvTextGetCorners(view, x, y), 1);
    OrvPlayerDestroy(view);
    QVERIFY(std::abs((y[2] - y[0]) - 45 / 576.0) < 1 / 720.0);
    QVERIFY(std::abs(y[2] - (1.0 - line.marginY)) < 1 / 720.0);
    QVERIFY(std::abs((x[0] + x[1]) / 2 - 0.5) < 1 / 1280.0);

    // Half out of the picture, a text is as large as inside.
    OrvTextSetPosition(player, 0.95, 0.98);
    double outX[4];
    double outY[4];
    QCOMPARE(OrvTextGetCorners(player, outX, outY), 1);
    QVERIFY(qFuzzyCompare(outX[1] - outX[0], x[1] - x[0]) && outX[0] == 0.95 && outY[0] == 0.98);
    OrvTextSetPosition(player, -100.0, 0.25);
    QCOMPARE(OrvTextGetCorners(player, outX, outY), 1);
    QVERIFY(outX[0] == 0.0 && outY[0] == 0.25);

    for (const char *text : {"", " \n "}) {
        OrvTextSetString(player, text);
        QCOMPARE(OrvTextGetCorners(player, x, y), 0);
    }
    OrvPlayerDestroy(player);
}

/// One thread edits, the player draws on another.
void OverlayLists::changesWhileDrawing()
{
    OverlayStage stage(m_video);
    std::atomic<bool> isDone{false};
    std::thread editor([&] {
        for (int i = 0; i < 150; ++i) {
            StageLine line{"Line " + QByteArray::number(i)};
            line.start = i % 5 * 100000;
            OrvOverlay *object = stage.add(line);
            double x[4];
            double y[4];
            OrvTextGetCorners(stage.player, x, y);
            OrvOverlayGetShift(stage.player, object, y);
            if (i % 10 == 9)
                stage.removeAll();
        }
        isDone = true;
    });
    while (!isDone)
        stage.picture();
    editor.join();
    QVERIFY(stage.picture().drawnArea(kGray).isEmpty());
}

void OverlayLists::keepsAudioObjects()
{
    OrvPlayer *player = OrvPlayerCreate(0xFFFFFFFF);
    OrvAudioOverlaySetCount(player, 2);
    OrvAudioOverlay *first = OrvAudioOverlayGetAt(player, 0);
    OrvAudioOverlay *second = OrvAudioOverlayGetAt(player, 1);
    QVERIFY(first && second && first != second && !OrvAudioOverlayGetAt(player, 2));
    OrvAudioOverlayMoveToBack(player, first, second);
    QCOMPARE(OrvAudioOverlayGetAt(player, 1), first);
    OrvAudioOverlayMoveToBack(player, second, nullptr);
    QCOMPARE(OrvAudioOverlayGetAt(player, 1), second);
    OrvAudioOverlayRemoveAll(player, 1);
    OrvAudioOverlaySetCount(player, 1);
    QVERIFY(OrvAudioOverlayGetAt(player, 0) != first);
    OrvPlayerDestroy(player);
}

static const RegisterTest<OverlayLists> s_registered("asan tsan");

#include "OverlayLists.moc"
