#include "CWatermarkMotioner.h"
#include "MotionFrame.h"
#include "RegisterTest.h"

#include <QTest>

using State = WM_MN::WMMotionChangeParam;

namespace {

enum Way { Exit, Enter };

/// The progress at which the S-curve has this value.
double atCurve(double value)
{
    return std::tan((value - 0.5) * 2 * std::atan(2)) / 4 + 0.5;
}

void setUpWatermark(State &s)
{
    s.left = 0.2;
    s.top = 0.3;
    s.width = 0.4;
    s.height = 0.2;
    s.angle = 10;
}

/// The fields in which `s` differs from what `setUpWatermark` gives, to four decimals.
QString changesOf(const State &s)
{
    State before;
    setUpWatermark(before);
    QStringList changes;
    const auto note = [&changes](const char *field, double old, double value) {
        if (!(std::abs(value - old) < 0.00005))
            changes << QString("%1 %2").arg(field).arg(std::round(value * 1e4) / 1e4 + 0.0);
    };
    note("x", before.left, s.left);
    note("y", before.top, s.top);
    note("w", before.width, s.width);
    note("h", before.height, s.height);
    note("angle", before.angle, s.angle);
    note("alpha", before.alpha, s.alpha);
    note("saturation", before.colourPercent[1], s.colourPercent[1]);
    if (!s.filterName.empty() || s.filterIntensity != 0)
        changes << QString("%1: %2").arg(s.filterName.c_str()).arg(s.filterIntensity);
    return changes.join(", ");
}

/// A row of the mask as "level" or "level*count" for each run.
QString runsOf(MotionFrame &frame, int y)
{
    QStringList runs;
    for (int x = 0, from = 0; x < frame.state.maskWidth; ++x) {
        if (x + 1 < frame.state.maskWidth && frame.at(x + 1, y) == frame.at(x, y))
            continue;
        runs << QString::number(frame.at(x, y)) +
                    (x > from ? QString("*%1").arg(x - from + 1) : "");
        from = x + 1;
    }
    return runs.join(' ');
}

/// The text that a ticker makes of "Hi", with those two letters in plain form.
QByteArray tickerText(const char *name, double progress)
{
    MotionFrame frame(0, 0);
    State &s = frame.state;
    s.text = "Hi";
    s.textState = 2;
    s.left = s.top = 0.5;
    s.primaryColour = s.secondaryColour = 0xFF123456;
    s.outlineColour = 0x80000000;
    frame.timing.duration = 3'000'000;
    frame.param.elapsed = std::uint64_t(progress * 3'000'000);
    frame.runAsSet(name);
    frame.runAsSet(name);  // finds ASS text and leaves it
    return QByteArray::fromStdString(s.text)
        .replace("\xE0\x81\x88", "H")
        .replace("\xE0\x81\xA9", "i");
}

}  // namespace

/// Frames of the transitions and motions that were worked out by hand.
class MotionExamplesTest : public QObject
{
    Q_OBJECT

private slots:
    void changesTheWatermark_data();
    void changesTheWatermark();
    void shakesWithinItsReach_data();
    void shakesWithinItsReach();
    void motionsWithoutADurationChangeNothing();
    void paintsRows_data();
    void paintsRows();
    void marksTheMaskOnlyWhenItWorksOnIt_data();
    void marksTheMaskOnlyWhenItWorksOnIt();
    void swingsWithoutAMaskSize();
    void placesTheInsideMask();
    void makesNoInsideMaskOfAnUnusableShape();
    void ticks();
    void ticksBrokenText();
    void handlesAssText();

private:
    static void addTransitions();
    static void addMotions();
    static void addChange(const char *name, Way way, double progress, const char *changes)
    {
        QTest::addRow("%s, %s, %g", name, way ? "enter" : "exit", progress)
            << QByteArray(name) << int(way) << progress << changes;
    }
};

void MotionExamplesTest::addTransitions()
{
    addChange("Normal", Enter, 0.3, "");
    addChange("Push Left", Enter, 0, "x 1.2");
    addChange("Push Left", Enter, 0.99995, "");
    addChange("Push Left", Exit, 0.25, "x -0.05");
    addChange("Push Right", Enter, 0.25, "x -0.55");
    addChange("Push Up", Exit, 0.25, "y 0.05");
    addChange("Push Down", Enter, 0, "y -0.7");
    addChange("Press", Enter, 0.25, "y -0.45");
    addChange("Press", Exit, 0.5, "y 0.65, h 0.1");
    addChange("Rotate Switch", Enter, 0.49, "alpha 0");
    addChange("Rotate Switch", Enter, 1, "");
    addChange("Rotate Switch", Exit, 0.5, "alpha 0");
    // The centre, 20 right of the corner and 10 below it, goes to 10 left and 20 below.
    addChange("Rotate Switch", Exit, 0.45, "x -0.1, y 0.4, angle 100");
    addChange("Zoom", Enter, 0.75, "x 0.296, y 0.348, w 0.208, h 0.104");
    addChange("Zoom", Enter, 0.5, "x 0.392, y 0.396, w 0.016, h 0.008");
    addChange("Zoom", Enter, 0.49, "alpha 0");
    addChange("Zoom", Exit, 0.5, "alpha 0");
    addChange("Storage", Exit, 0.5, "x 0.36, y 0.54, w 0.08, h 0.008");
    addChange("Storage", Enter, 0.75, "x 0.28, y 0.42, w 0.24, h 0.104");
    addChange("Storage", Enter, 0.49, "alpha 0");
    addChange("Fade Rotate", Enter, 0.5, "x 0.25, y 0.325, w 0.3, h 0.15, angle -45, alpha 127");
    addChange("Fade Rotate", Exit, 0.25, "x 0.225, y 0.3125, w 0.35, h 0.175, angle 32, alpha 191");
    addChange("Twirl", Exit, atCurve(0.25), "x 0.295, y 0.3475, w 0.21, h 0.105, angle 450");
    addChange("Twirl", Enter, atCurve(0.75), "x 0.295, y 0.3475, w 0.21, h 0.105, angle 1350");
    addChange("Twirl", Enter, 0.5, "alpha 0");
    addChange("Flip Horizontally", Exit, atCurve(0.225), "x 0.35, w 0.2");
    addChange("Flip Vertically", Enter, atCurve(0.775), "y 0.4, h 0.1");
    addChange("Flip Vertically", Enter, atCurve(0.54), "alpha 0");
    addChange("Fade", Enter, 0.8, "alpha 127");
    addChange("Fade", Enter, 0.6, "alpha 0");
    addChange("Fade", Exit, 0.1, "alpha 191");
    addChange("Fade", Exit, 0.4, "alpha 0");
    addChange("Fade Gray", Enter, 0.5, "saturation 25");
    addChange("Fade Gray", Exit, 0.25, "saturation 56");
    addChange("Insert Left", Enter, 0.25, "x -0.1");
    addChange("Insert Right", Enter, 0.25, "x 0.5");
    addChange("Insert Up", Enter, 0.25, "y 0.45");
    addChange("Insert Down", Enter, 0.25, "y 0.15");
    addChange("Insert Down", Exit, 0.25, "");
    addChange("LInsertUpREraseRight", Enter, 0.2, "y 0.8556");
    addChange("LInsertUpREraseRight", Exit, 0.2, "");
    addChange("Ripple", Enter, 0.3, "");
    addChange("Ripple", Exit, 0.3, "Ripple: 3000");
    addChange("Test Transform Filter", Exit, 1, "Ripple: 10000");
    addChange("Flip Roll 1", Enter, 0.25, "alpha 0");
    addChange("Flip Roll 1", Enter, 0.75, "Flip Roll Up: 8546");
    addChange("Flip Roll 1", Exit, 0.75, "alpha 0");
    addChange("Flip Roll 2", Enter, 0.5, "Flip Roll Down: 5000");
    addChange("Flip Roll 3", Exit, 0.5, "Flip Roll Left: 5000");
    addChange("Flip Roll 4", Exit, 0.25, "Flip Roll Right: 1453");
    addChange("Blurry Roll 1", Exit, 0.5, "Blurry Roll Down: 5000");
    addChange("Blurry Roll 2", Exit, 0.5, "Blurry Roll Left: 5000");
    addChange("Blurry Cross 1", Exit, 0.5, "Blurry Cross Right Up: 5000");
    addChange("Test Transform Filter Group", Exit, 0.5, "Flip Roll Up: 5000");
    addChange("Warp", Exit, 0.5, "alpha 0");
    addChange("Warp", Enter, 0.5, "Tile Zoom Blur: 5000");
    addChange("Warp", Enter, atCurve(0.96), "x 0.192, y 0.296, w 0.416, h 0.208");
    addChange("Warp Zoom", Enter, 0.5, "x -0.024, y 0.2, w 0.8, h 0.4, Tile Zoom Blur 1: 5000");
    addChange("Warp Zoom", Enter, atCurve(0.95), "x 0.16, w 0.44, h 0.22");
    addChange("Warp Zoom", Exit, 0.25, "Tile Zoom Blur 1: 1453");
}

void MotionExamplesTest::addMotions()
{
    addChange("Rotate", Enter, 0.975, "angle 1");
    addChange("Enlarged", Enter, 0.5, "x 0.208, y 0.304, w 0.384, h 0.192");
    addChange("Enlarged", Enter, 1, "x 0.24, y 0.32, w 0.32, h 0.16");
    addChange("Clockwise Rotate Zoom In", Enter, 0.5, "x 0.25, y 0.325, w 0.3, h 0.15, angle 190");
    addChange("Clockwise Rotate Zoom In", Enter, 1, "angle 370");
    addChange("Down 1", Enter, 0.05, "y 0.15");
    addChange("Down 1", Enter, 0.6, "y 0.1");
    addChange("Down 2", Enter, 0.5, "y 0.15, alpha 127");
    addChange("Expansion", Enter, 0.1, "x 0.16, y 0.38, h 0.04, alpha 25");
    addChange("Expansion", Enter, 0.6, "y 0.34, h 0.12, alpha 153");
    addChange("Swing", Enter, 0.2, "x 0.16");
    addChange("Swing", Enter, 0.6, "x 0.22");
    addChange("Breath", Enter, 0.8, "x 0.24, y 0.34, w 0.32, h 0.12");
    addChange("Flicker", Enter, 0.75, "alpha 191");
    addChange("Jump", Enter, 0.1, "y 0.104");
    addChange("Jump", Enter, 0.4, "y 0.104");
    addChange("Jump", Enter, 0.5, "");
    addChange("Jump", Enter, 0.6, "y 0.202");
    addChange("Jump", Enter, 0.7, "y 0.202");
    addChange("Jump", Enter, 0.9, "y 0.251");
    addChange("Jump", Enter, 1, "");
    addChange("Roll Left", Enter, 0.25, "x -0.15");
    addChange("Roll Left", Enter, 0.5, "x 0.9");
    addChange("Roll Right", Enter, 0.75, "x -0.15");
    addChange("Roll Up", Enter, 0.5, "y 0.9");
    addChange("Roll Down", Enter, 0.5, "y 0.9");
    addChange("Bounce", Enter, 0, "");
    addChange("Bounce", Enter, 0.25, "x 0.15, y 0.34, w 0.5, h 0.16");
    addChange("Bounce", Enter, 0.75, "x 0.2182, y 0.26, w 0.3636, h 0.22");
    addChange("Down Up 1 Enter", Enter, 0, "y -0.2, alpha 155");
    addChange("Test Text Motion Enter", Enter, 0.05, "y 0.05, alpha 205");
    addChange("Up Down 1 Enter", Enter, 0.2, "y 0.275");
    addChange("To Right 1 Enter", Enter, 0.2, "x 0.225");
    addChange("To Left 1 Enter", Enter, 0, "x 0.7, alpha 155");
    addChange("Down Up 1 Exit", Enter, 0.75, "y 0.06");
    addChange("Up Down 1 Exit", Enter, 0.25, "y 0.29");
    addChange("To Right 1 Exit", Enter, 0.75, "x -0.04, alpha 127");
    addChange("To Left 1 Exit", Enter, 1, "x 0.7, alpha 0");
    addChange("Down Up 2 Enter", Enter, 0.3, "y -0.05, alpha 76");
    addChange("Up Down 2 Enter", Enter, 0.3, "y 0.65, alpha 76");
    addChange("To Right 2 Enter", Enter, 0.3, "x -0.15, alpha 76");
    addChange("To Left 2 Enter", Enter, 0.3, "x 0.55, alpha 76");
    addChange("Down Up 2 Exit", Enter, 0.3, "y 0.15, alpha 178");
    addChange("Up Down 2 Exit", Enter, 0.3, "y 0.45, alpha 178");
    addChange("To Right 2 Exit", Enter, 0.3, "x 0.05, alpha 178");
    addChange("To Left 2 Exit", Enter, 0.3, "x 0.35, alpha 178");
}

void MotionExamplesTest::changesTheWatermark_data()
{
    QTest::addColumn<QByteArray>("name");
    QTest::addColumn<int>("way");
    QTest::addColumn<double>("progress");
    QTest::addColumn<QString>("changes");
    addTransitions();
    addMotions();
}

void MotionExamplesTest::changesTheWatermark()
{
    QFETCH(QByteArray, name);
    QFETCH(int, way);
    QFETCH(double, progress);
    MotionFrame frame(100, 100);
    setUpWatermark(frame.state);
    frame.timing.isEnter = std::uint8_t(way);
    frame.run(name, progress);
    QTEST(changesOf(frame.state), "changes");
}

void MotionExamplesTest::shakesWithinItsReach_data()
{
    QTest::addColumn<QByteArray>("name");
    QTest::addColumn<int>("way");
    QTest::addColumn<double>("progress");
    QTest::addColumn<double>("reach");
    QTest::addColumn<QString>("changes");
    QTest::newRow("motion") << QByteArray("Test Motion") << int(Enter) << 0.5 << 0.01 << "";
    QTest::newRow("exit") << QByteArray("Warp") << int(Exit) << atCurve(0.25001) << 0.005
                          << "x 0, y 0.2, w 0.8, h 0.4, angle 25, Zoom Blur: 5000";
    QTest::newRow("enter") << QByteArray("Warp") << int(Enter) << atCurve(0.680001) << 0.01
                           << "x 0.1733, y 0.2867, w 0.4533, h 0.2267, Tile Zoom Blur: 6800";
}

void MotionExamplesTest::shakesWithinItsReach()
{
    QFETCH(QByteArray, name);
    QFETCH(int, way);
    QFETCH(double, progress);
    QFETCH(double, reach);
    MotionFrame frame(0, 0);
    setUpWatermark(frame.state);
    frame.timing.isEnter = std::uint8_t(way);
    std::srand(3);
    frame.run(name, progress);
    std::srand(3);
    frame.state.left -= (std::rand() % 21 - 10) / 10.0 * reach;
    frame.state.top -= (std::rand() % 21 - 10) / 10.0 * reach;
    QTEST(changesOf(frame.state), "changes");
}

void MotionExamplesTest::motionsWithoutADurationChangeNothing()
{
    for (const char *name : {"Rotate", "Enlarged", "Down Up 1 Enter", "To Left 1 Exit",
                             "Up Down 2 Enter", "To Right 2 Exit"}) {
        MotionFrame frame(0, 0);
        setUpWatermark(frame.state);
        frame.runAsSet(name);
        QCOMPARE(changesOf(frame.state), QString());
    }
}

void MotionExamplesTest::paintsRows_data()
{
    QTest::addColumn<QByteArray>("name");
    QTest::addColumn<int>("way");
    QTest::addColumn<double>("progress");
    QTest::addColumn<QSize>("size");
    QTest::addColumn<int>("earlier");
    QTest::addColumn<QString>("rows");
    // `earlier` is the level that an earlier writer has left, or -1.
    const auto add = [](const char *name, Way way, double progress, QSize size, const char *rows,
                        int earlier = -1) {
        QTest::addRow("%s, %d, %g, %d, %d", name, way, progress, size.width(), earlier)
            << QByteArray(name) << int(way) << progress << size << earlier << rows;
    };
    add("Alpha", Exit, 0.5, {4, 2}, "1: 127*4");
    add("Alpha", Enter, 0.502, {4, 2}, "1: 100*4", 200);
    add("Pull Down", Exit, 0.25, {4, 100}, "49: 0*4; 50: 255*4");
    add("Test1", Enter, 1, {4, 2}, "0: 255*4", 9);
    add("Col Split", Enter, 0.5, {100, 2}, "1: 0*25 255*50 0*25");
    add("Col Split", Enter, 1, {7, 2}, "1: 254*6 0", 255);
    add("Col Merge", Exit, 0.5, {100, 2}, "1: 0*25 255*50 0*25");
    add("Row Through", Enter, 0.5, {120, 60}, "9: 255*60 0*60; 10: 0*60 255*60");
    add("Oblique Row Split", Enter, 0.25, {40, 4},
        "1: 0*13 51 102 153 204 255*17 211 167 123 79 35 0");
    add("Oblique Row Split", Enter, 0.25, {40, 4},
        "1: 0*13 50 101 152 203 254*17 210 166 122 78 34 0", 255);
    add("Grid Zoom In", Enter, 0.5, {400, 300}, "4: 0*400; 295: 0*400");
    add("Horizontal Shutter", Enter, 0.5, {2, 100}, "3: 255*2; 4: 0*2; 95: 0*2; 99: 255*2");
    add("Round Zoom In", Enter, 0, {40, 30}, "15: 0*40");
    add("Round Zoom In", Enter, 1, {40, 30}, "0: 255*40");
    add("Staircase", Enter, 1, {40, 30}, "29: 255*39 0");
    add("Pile Up", Enter, 0.1, {2, 101}, "44: 0*2; 45: 255*2; 54: 255*2; 55: 0*2");
    add("Pile Up", Exit, 0.2, {2, 100}, "89: 255*2; 90: 0*2; 99: 0*2");
    add("Diamond Out", Enter, 0.5, {200, 100}, "1: 0*98 255*4 0*98; 50: 255*200");
    add("Cross Grating", Enter, 0.5, {10, 39}, "38: 255*5 0*5", 9);
    add("Erase Left 1", Enter, 0.5, {8, 1}, "0: 255*3 127 0*4");
    add("Linear Wipe", Enter, 0.5, {8, 8}, "0: 255*7 191; 3: 255*4 191 127 63 0");
    add("Triangle Erase", Enter, 0.5, {10, 5}, "0: 255*4 0*6; 2: 255*6 0*4; 3: 255*5 0*5");
    for (const char *name :
         {"Sweep", "Scan", "Scan Clockwise", "Sector Clockwise", "Sector AntiClockwise"}) {
        add(name, Enter, 0, {41, 30}, "0: 0*41; 15: 0*41; 29: 0*41");
        add(name, Enter, 1, {41, 30}, "0: 255*41; 15: 255*41; 29: 255*41");
    }
    // An end of the band lies on the horizontal.
    add("Scan Clockwise", Enter, 0.225, {10, 20}, "0: 0*5 255*5; 19: 0*10");
    add("Scan", Enter, 0.775, {10, 20}, "0: 255*5 0*5; 19: 255*10");
    add("Radar", Enter, 0, {12, 8}, "0: 169*2 170 176 197 225 169*6; 4: 169*12");
    add("Radar", Enter, 0.362, {12, 8}, "5: 169*9 209 199 194");
    add("Insert Center", Enter, 0, {10, 6}, "1: 0*10; 2: 0*4 255*2 0*4; 4: 0*10");
    add("Insert Center", Enter, 0.5, {10, 6}, "0: 0*10; 4: 0*2 199*6 0*2; 5: 0*10", 200);
    add("Insert Center 1", Enter, 1, {11, 7}, "1: 255*11; 4: 255*4 0*3 255*4; 5: 255*11");
    add("Insert", Exit, 0.5, {8, 4}, "1: 0*4 255*4; 2: 255*8");
    add("Insert Right", Exit, 0.35, {10, 1}, "0: 255*6 0*4");
    add("LInsertUpREraseRight", Enter, 0.2, {101, 100}, "59: 0*101; 60: 255*50 0*51");
    add("LInsertUpREraseRight", Enter, 0.8, {101, 100}, "0: 255*78 0*23");
    add("Arround Zoom In", Enter, 0.2, {100, 64},
        "15: 255*16 0*47 255*37; 21: 0*100; 43: 0*84 255*16; 48: 255*37 0*47 255*16");
    add("Arround Zoom In", Enter, 0.8, {100, 64},
        "22: 255*16 0*68 255*16; 23: 255*16 0*15 255*37 0*16 255*16");
    add("Block Random Appear", Exit, 0.5, {5, 3}, "2: 127*5");
    add("Block Slope Zoom In", Enter, 0.0962, {100, 100}, "2: 0*100; 3: 0*3 255*6 0*91");
    add("Block Slope Zoom Out", Enter, 0, {5, 3}, "2: 255*5");
    add("Drop Enter", Enter, 1, {4, 12}, "0: 9*4", 9);
    add("Drop Exit", Enter, 1, {4, 100}, "98: 0*4; 99: 255*4", 9);
    add("Round Zoom In Enter", Enter, 1, {100, 100}, "0: 255*100", 9);
}

void MotionExamplesTest::paintsRows()
{
    QFETCH(QByteArray, name);
    QFETCH(int, way);
    QFETCH(double, progress);
    QFETCH(QSize, size);
    QFETCH(int, earlier);
    QFETCH(QString, rows);
    MotionFrame frame(size.width(), size.height());
    frame.state.left = frame.state.top = 0.5;
    frame.timing.isEnter = std::uint8_t(way);
    frame.state.maskWritten = earlier >= 0;
    frame.fill([earlier] { return earlier; });
    frame.run(name, progress);
    QStringList painted;
    for (const QString &row : rows.split("; ")) {
        const int y = row.section(':', 0, 0).toInt();
        painted << QString("%1: %2").arg(y).arg(runsOf(frame, y));
    }
    QCOMPARE(painted.join("; "), rows);
}

void MotionExamplesTest::marksTheMaskOnlyWhenItWorksOnIt_data()
{
    QTest::addColumn<QByteArray>("name");
    QTest::addColumn<QSize>("size");
    QTest::addColumn<bool>("marks");
    const auto add = [](const char *name, QSize size, bool marks) {
        QTest::addRow("%s, %d x %d", name, size.width(), size.height())
            << QByteArray(name) << size << marks;
    };
    for (const char *name :
         {"Alpha", "Col Through", "Grid Zoom In", "Vertical Shutter", "Erase Left 1",
          "Cross Grating", "Scan", "Radar", "Block Random Appear", "Drop Exit"})
        add(name, {40, 0}, true);
    for (const char *name : {"Test", "Storage", "Insert Left", "Test Text Motion Enter", "Zoom"})
        add(name, {40, 40}, false);
    add("Col Through", {60, 360}, true);
    add("Col Through", {60, 361}, false);
    add("Grid Zoom Out", {39, 40}, false);
    add("Horizontal Shutter", {40, 23}, false);
    add("Vertical Shutter", {31, 40}, false);
    add("Erase Left 1", {3, 40}, false);
    add("Erase Up 1", {40, 3}, false);
}

void MotionExamplesTest::marksTheMaskOnlyWhenItWorksOnIt()
{
    QFETCH(QByteArray, name);
    QFETCH(QSize, size);
    MotionFrame frame(size.width(), size.height());
    frame.run(name, 0.7);
    QTEST(frame.state.maskWritten == 1, "marks");
}

void MotionExamplesTest::swingsWithoutAMaskSize()
{
    for (const int size : {0, 2}) {
        MotionFrame frame(size, size);
        setUpWatermark(frame.state);
        frame.run("Rotate Switch", 0.75);
        QCOMPARE(changesOf(frame.state), QString("angle 60"));
    }
}

void MotionExamplesTest::placesTheInsideMask()
{
    const std::vector<std::uint8_t> shape(200 * 100);
    for (const int angle : {360, 90}) {
        MotionFrame frame(192, 108);
        frame.useShape(shape, 200, 100, 200);
        frame.state.left = frame.state.top = frame.state.height = 0.5;
        frame.state.width = 0.25;
        frame.state.angle = angle;
        frame.run("Evaporate Exit", 0.5);
        QCOMPARE(QSize(frame.state.insideMaskWidth, frame.state.insideMaskHeight), QSize(177, 100));
        const State::Rect &rect = frame.state.insideMaskRect;
        const QRectF place(rect.left, rect.top, rect.width, rect.height);
        QCOMPARE(place.center(), QPointF(0.5, 0.5));
        QCOMPARE(place.size(), angle == 90 ? QSizeF(54 / 192.0, 48 / 108.0) : QSizeF(0.25, 0.5));
    }
}

void MotionExamplesTest::makesNoInsideMaskOfAnUnusableShape()
{
    const std::vector<std::uint8_t> shape(16);
    for (int fault = 0; fault < 5; ++fault) {
        MotionFrame frame(fault == 0 ? 0 : 8, 8);
        frame.useShape(shape, fault == 1 ? 0 : 4, fault == 2 ? -4 : 4, fault == 3 ? 3 : 4);
        if (fault == 4)
            frame.timing.shapeBytes = nullptr;
        frame.run("Heart", 0.5);
        frame.run("Evaporate Enter", 0.5);
        const State &s = frame.state;
        QVERIFY(!s.insideMaskBuffer && !s.maskWritten && s.insideMaskRect.left == 0);
    }
}

void MotionExamplesTest::ticks()
{
    // For each of the two letters its height and its four transparencies.
    const auto lines = [](int firstY, const char *first, int secondY, const char *second) {
        const auto line = [](int y, const char *alphas, const char *pattern) {
            const QStringList a = QString(alphas).split(' ');
            const QString shown = QString(R"({\1a%1\2a%2\3a%3\4a%4})").arg(a[0], a[1], a[2], a[3]);
            return QString(R"({\a2\pos(192,%1)})").arg(y) + QString(pattern).arg(shown);
        };
        return (line(firstY, first, R"(%1H{\alphaff}i)") + '\n' +
                line(secondY, second, R"({\alphaff}H%1i)"))
            .toUtf8();
    };
    QCOMPARE(tickerText("Rich Tick Enter", 0), lines(190, "ff ff ff ff", 190, "ff ff ff ff"));
    QCOMPARE(tickerText("Rich Tick Enter", 0.5), lines(143, "3f 3f 9f ff", 174, "bf bf df ff"));
    QCOMPARE(tickerText("Rich Tick Enter", 0.96875), lines(144, "0 0 7f ff", 139, "b b 85 ff"));
    QCOMPARE(tickerText("Rich Tick Exit", 0.03125), lines(139, "b b 85 ff", 144, "0 0 7f ff"));
    QCOMPARE(tickerText("Rich Tick Exit", 0.75), lines(190, "ff ff ff ff", 166, "9f 9f cf ff"));
}

void MotionExamplesTest::ticksBrokenText()
{
    const auto ticked = [](const char *text) {
        MotionFrame frame(0, 0);
        frame.state.text = text;
        frame.run("Rich Tick Exit", 0);
        return frame.state.textState == 1 ? QByteArray::fromStdString(frame.state.text) : "state";
    };
    QCOMPARE(ticked(""), QByteArray());
    QCOMPARE(ticked("\x80\x80"), QByteArray("\x80\x80"));
    QCOMPARE(ticked("\x80\xF0\x9F"),
             QByteArray("{\\a5\\pos(0,0)}{\\1aff\\2aff\\3aff\\4aff}\xF0\x9F"));
}

void MotionExamplesTest::handlesAssText()
{
    using M = CWatermarkMotioner;
    const std::pair<int, int> alignments[] = {{0, 5}, {1, 5},    {2, 2},    {3, 1},   {4, 3},
                                              {5, 5}, {0x12, 6}, {0x23, 9}, {0x32, 2}};
    for (const auto &[code, alignment] : alignments)
        QCOMPARE(M::AssAlignment(code), alignment);

    const std::pair<const char *, int> lengths[] = {
        {"", 0}, {"a", 1}, {"\x80", 1}, {"\xC3", 2}, {"\xE0", 3}, {"\xF7", 4}, {"\xFF", 8}};
    for (const auto &[text, length] : lengths)
        QCOMPARE(M::ByteNumPerChar(text), length);
    QCOMPARE(M::UTF8strlen("a\xC3\xA4"), 2);
    QCOMPARE(M::UTF8strlen(nullptr), 0);
    QCOMPARE(std::unique_ptr<char[]>(M::ChangeStringToSpecialUtf8("\t\xC3\xA4")).get(),
             "\xE0\x80\xA0\xC3\xA4");

    int count = -1;
    QCOMPARE(std::unique_ptr<char[]>(M::FormatAssString("a\r\nb{\\h\\x}\\", count)).get(),
             "a\\Nb\\{\\ h\\x\\}\\");
    QCOMPARE(count, 9);
    QVERIFY(!M::FormatAssString("", count) && count == 0);

    QByteArray special;
    for (int index = -1; index <= 7; ++index)
        special += M::IsSpecialControlChar("\\h\\{a\\\\N", 7, index) ? 'x' : '.';
    QCOMPARE(special, QByteArray(".xx.x...."));
}

static const RegisterTest<MotionExamplesTest> s_registered("asan");

#include "MotionExamplesTest.moc"
