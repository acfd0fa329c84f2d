#include "CWatermarkMotioner.h"
#include "MotionFrame.h"
#include "RegisterTest.h"

#include <QScopeGuard>
#include <QTest>

namespace {

/// Lets the row "Normal" call another member while it lives.
auto borrowRow(void (CWatermarkMotioner::*member)())
{
    return qScopeGuard([own = std::exchange(g_WMMotionerInfo[0].motion, member)] {
        g_WMMotionerInfo[0].motion = own;
    });
}

}  // namespace

/// The table of motioners, its manager, and what all motioners share.
class MotionerTest : public QObject
{
    Q_OBJECT

private slots:
    void listsAndMakesItsRows();
    void knowsNoParametersUntilARowHasSome();
    void changesTheResultOnly();
    void measuresProgress_data();
    void measuresProgress();
    void dependsOnTheMomentAlone();
    void runsMembersThatNoNameReaches();
};

void MotionerTest::listsAndMakesItsRows()
{
    IWKMotionerManager &manager = motioners();
    QCOMPARE(manager.GetWKMotionerCount(), 138);
    const std::pair<int, const char *> names[] = {{-1, nullptr},
                                                  {0, "Normal"},
                                                  {29, "Fade"},
                                                  {64, "Arround Zoom In"},
                                                  {88, "Rotate"},
                                                  {94, "Fade"},
                                                  {137, "Test Text Motion Exit"},
                                                  {138, nullptr}};
    for (const auto &[index, name] : names)
        QCOMPARE(manager.GetWKMotionerName(index), name);
    for (const char *name : {"fade", "", static_cast<const char *>(nullptr)})
        QVERIFY(!manager.CreateWKMotioner(name));
    manager.DestroyMotioner(nullptr);

    IWatermarkMotioner *const fresh = manager.CreateWKMotioner("Fade");
    const auto [isTransition, isEnter, offset, forever, repeatCount, startOffset, duration, easing,
                interval, fromEnd, shapeWidth, shapeHeight, shapeBytes, shapeStride] =
        fresh->GetMotionVariable();
    manager.DestroyMotioner(fresh);
    QVERIFY(isEnter == 1 && repeatCount == 1);
    QVERIFY(!isTransition && !offset && !forever && !startOffset && !duration && !easing &&
            !interval && !fromEnd && !shapeWidth && !shapeHeight && !shapeBytes && !shapeStride);

    // A row that writes the mask without asking for one would never be given any.
    const std::vector<std::uint8_t> shape(4);
    QByteArrayList askInVain;
    for (int row = 0; row < 138; ++row) {
        const QByteArray name = manager.GetWKMotionerName(row);
        MotionFrame frame(60, 60);
        frame.useShape(shape, 2, 2, 2);
        frame.timing.isEnter = 0;
        frame.run(name, 0.3);
        if (makeMotioner(name)->IsUseMask() != bool(frame.state.maskWritten))
            askInVain << name;
    }
    QCOMPARE(askInVain, QByteArrayList({"Storage", "Test", "Test Text Motion Enter"}));
}

void MotionerTest::knowsNoParametersUntilARowHasSome()
{
    IWKMotionerManager &manager = motioners();
    const Motioner early = makeMotioner("Radar");
    QCOMPARE(manager.GetWKMotionerParamCount("Radar"), 0);
    QVERIFY(!manager.GetWKMotionerParamName("Radar", 0));
    QVERIFY(!manager.SetWKMotionerParamDefaultValue("Radar", 0, 1));
    QVERIFY(!early->SetParam("Speed", 1) && !early->SetParam(nullptr, 1));

    WMMotionerInfo &row = *kMotionerTable.row("Radar");
    const auto restore = qScopeGuard([&row, own = row] { row = own; });
    row.paramCount = 2;
    row.params[0] = {"Width"};
    row.params[1] = {"Speed", 7};
    QVERIFY(manager.SetWKMotionerParamMinValue("Radar", 1, 1) &&
            manager.SetWKMotionerParamMaxValue("Radar", 1, 9) &&
            manager.SetWKMotionerParamDefaultValue("Radar", 1, 5));
    QCOMPARE(manager.GetWKMotionerParamName("Radar", 1), "Speed");
    QCOMPARE(manager.getWKMotionerParamType("Radar", 1), 7);
    QCOMPARE(manager.GetWKMotionerParamMinValue("Radar", 1), 1.0);
    QCOMPARE(manager.GetWKMotionerParamMaxValue("Radar", 1), 9.0);
    QCOMPARE(manager.GetWKMotionerParamDefaultValue("Radar", 1), 5.0);
    QCOMPARE(manager.GetWKMotionerParamDefaultValue("Radar", 2), 0.0);
    QCOMPARE(early->GetParam("Speed"), 0.0);

    CWatermarkMotioner late(row.name);
    QCOMPARE(late.GetParamIndex("Speed"), 1);
    QCOMPARE(late.GetParamIndex("Colour"), 2);
    QVERIFY(late.SetParam("Speed", 3));
    QCOMPARE(late.GetParam("Speed"), 3.0);
    late.Init();
    QCOMPARE(late.GetParam("Speed"), 5.0);
}

void MotionerTest::changesTheResultOnly()
{
    MotionFrame frame(0, 0);
    WM_MN::WMMotionerParam &param = frame.param;
    WM_MN::WMMotionChangeParam neighbour;
    const std::string text(40, 't');
    param.source.text = frame.state.text = text;
    param.prevParam = &neighbour;
    param.mediaDuration = 7;
    param.frameValue = 8;
    frame.run("Push Right", 0.25);
    QCOMPARE(frame.state.left, -0.75);
    QVERIFY(param.source.left == 0 && param.source.text == text && frame.state.text == text);
    QVERIFY(param.prevParam == &neighbour && !param.nextParam && param.elapsed == 250'000 &&
            param.mediaDuration == 7 && param.frameValue == 8);

    const char foreignName[] = "Push Right";
    CWatermarkMotioner withoutRow(foreignName);
    QVERIFY(withoutRow.ChangeWatermarkParam(param) && !withoutRow.IsUseMask());
    QCOMPARE(frame.state.left, -0.75);
}

void MotionerTest::measuresProgress_data()
{
    QTest::addColumn<QByteArray>("name");
    QTest::addColumn<int>("offset");
    QTest::addColumn<int>("duration");
    QTest::addColumn<double>("easing");
    QTest::addColumn<int>("elapsed");
    QTest::addColumn<double>("left");
    const QByteArray push = "Push Right";  // to the eased progress
    QTest::newRow("less a frame") << push << 0 << 1'000'000 << 0.0 << 479'980 << 0.5;
    QTest::newRow("with the offset") << push << 400'000 << 600'000 << 0.0 << 479'980 << 0.5;
    QTest::newRow("squared") << push << 0 << 1'000'000 << 1.0 << 479'980 << 0.25;
    QTest::newRow("eased below 0") << push << 0 << 1'000'000 << 2.0 << 239'990 << 0.0;
    QTest::newRow("beyond") << push << 0 << 1'000'000 << 0.0 << 999'999 << 1.0;
    QTest::newRow("0 of 0") << push << 0 << 40'040 << 0.0 << 0 << 1.0;
    QTest::newRow("under a frame") << push << 0 << 40'000 << 0.0 << 39'999 << 0.0;
    QTest::newRow("loop, trimmed") << QByteArray("Roll Right") << 5 << 1000 << 1.0 << 400 << 0.25;
    QTest::newRow("slide, whole") << QByteArray("To Left 2 Exit") << 5 << 1000 << 1.0 << 500
                                  << 0.125;
    QTest::newRow("never eased") << QByteArray("To Left 1 Enter") << 5 << 1000 << 1.0 << 50 << 0.25;
}

void MotionerTest::measuresProgress()
{
    QFETCH(QByteArray, name);
    QFETCH(int, offset);
    QFETCH(int, duration);
    QFETCH(double, easing);
    QFETCH(int, elapsed);
    MotionFrame frame(0, 0);
    frame.state.width = 0;
    frame.timing.isEnter = 0;
    frame.timing.offset = std::uint64_t(offset);
    frame.timing.duration = std::uint64_t(duration);
    frame.timing.easing = easing;
    frame.param.elapsed = std::uint64_t(elapsed);
    frame.param.frameValue = 200;
    frame.runAsSet(name);
    QTEST(frame.state.left, "left");
}

void MotionerTest::dependsOnTheMomentAlone()
{
    WM_MN::WMMotionVariable timing;
    timing.duration = 1'000'000;
    const auto pictureAt = [](IWatermarkMotioner &motioner, std::uint64_t elapsed) {
        MotionFrame frame(64, 48);
        frame.state.text = "ab";
        frame.param.elapsed = elapsed;
        motioner.ChangeWatermarkParam(frame.param);
        const auto &s = frame.state;
        return std::tuple(frame.bytes, s.left, s.top, s.width, s.height, s.alpha, s.angle, s.text,
                          s.filterName, s.filterIntensity);
    };
    for (int row = 0; row < motioners().GetWKMotionerCount(); ++row) {
        const QByteArray name = motioners().GetWKMotionerName(row);
        if (name == "Warp" || name == "Test Motion")
            continue;
        const Motioner motioner = makeMotioner(name, timing);
        const auto first = pictureAt(*motioner, 600'000);
        pictureAt(*motioner, 900'000);
        QVERIFY2(pictureAt(*motioner, 600'000) == first, name);
    }
}

void MotionerTest::runsMembersThatNoNameReaches()
{
    MotionFrame frame(3, 1);
    {
        const auto row = borrowRow(g_WMMotionerInfo[94].motion);
        frame.timing.duration = 1000;
        frame.param.elapsed = 200;
        frame.runAsSet("Normal");
        QCOMPARE(frame.state.alpha, 51);
    }

    const std::vector<std::uint8_t> shape = {0, 55, 255};
    const auto row = borrowRow(&CWatermarkMotioner::InsideMaskAddReverse);
    frame.useShape(shape, 3, 1, 3);
    for (const std::uint8_t enters : {0, 1}) {
        FreeInsideMask(frame.state.insideMaskBuffer);
        frame.timing.isEnter = enters;
        frame.run("Normal", 0.5);
        const QByteArray levels(reinterpret_cast<char *>(frame.state.insideMaskBuffer), 3);
        QCOMPARE(levels.toHex(), QByteArray(enters ? "0037ff" : "ffc800"));
    }
}

static const RegisterTest<MotionerTest> s_registered("asan");

#include "MotionerTest.moc"
