#include "MotionFrame.h"
#include "RegisterTest.h"
#include "WMMotionCombiner.h"

#include <QTest>

#include <optional>

using namespace WM_MN;

Q_DECLARE_METATYPE(WMMotionVariable)

namespace {

/// Keeps what it is called with, and signs the text.
class RecordingMotioner : public IWatermarkMotioner
{
public:
    explicit RecordingMotioner(char sign = 'x', bool usesMask = false)
        : m_sign(sign)
        , m_usesMask(usesMask)
    {
        m_timing.duration = 100;
    }

    bool ChangeWatermarkParam(WMMotionerParam &param) override
    {
        seen = param;
        param.result.text += m_sign;
        return true;
    }
    bool IsUseMask() override { return m_usesMask; }
    void SetMotionVariable(WMMotionVariable timing) override { m_timing = timing; }
    WMMotionVariable GetMotionVariable() override { return m_timing; }
    bool SetParam(const char *, double) override { return false; }
    double GetParam(const char *) override { return 0; }

    std::optional<WMMotionerParam> seen;

private:
    char m_sign;
    bool m_usesMask;
    WMMotionVariable m_timing;
};

WMMotionVariable transition(bool enters, std::uint64_t duration, std::uint64_t offset)
{
    WMMotionVariable timing;
    timing.isTransition = 1;
    timing.isEnter = enters;
    timing.duration = duration;
    timing.offset = offset;
    return timing;
}

enum LoopFlag { Forever = 1, FromEnd = 2 };

WMMotionVariable loop(std::uint64_t startOffset, std::uint64_t duration, std::uint64_t interval,
                      int repeatCount, int flags = 0)
{
    WMMotionVariable timing;
    timing.startOffset = startOffset;
    timing.duration = duration;
    timing.interval = interval;
    timing.repeatCount = repeatCount;
    timing.forever = flags & Forever;
    timing.fromEnd = flags & FromEnd;
    return timing;
}

std::vector<void *> s_released;

void noteRelease(void *buffer)
{
    s_released.push_back(buffer);
}

}  // namespace

/// Which motioners run when, and on what.
class MotionCombinerTest : public QObject
{
    Q_OBJECT

private slots:
    void callsInTheWindow_data();
    void callsInTheWindow();
    void keepsItsListInOrder();
    void handsTheRecordsOn();
    void laterMasksBlend();
    void releasesOnlyInsideMasksThatNobodyGets();
};

void MotionCombinerTest::callsInTheWindow_data()
{
    QTest::addColumn<WMMotionVariable>("timing");
    // For each time from 0 on the elapsed time, or a dot; the media lasts from 4 up to 20.
    QTest::addColumn<QByteArray>("calls");
    const auto add = [](const char *row, const WMMotionVariable &timing, const char *calls) {
        QTest::newRow(row) << timing << QByteArray(calls);
    };
    // clang-format off
    add("enter",             transition(true, 3, 0),     "....012.................");
    add("enter, offset",     transition(true, 3, 2),     "..01234.................");
    add("enter before 0",    transition(true, 2, 6),     "234567..................");
    add("exit",              transition(false, 3, 0),    ".................012....");
    add("exit, offset",      transition(false, 3, 2),    ".................01234..");
    add("exit before 0",     transition(false, 22, 0),   "23456789abcdefghijkl....");
    add("endless enter",     transition(true, -1, 1),    "...0123456789abcdefghijk");
    add("loop",              loop(1, 2, 1, 3),           ".....01.01.01...........");
    add("loop, cut",         loop(9, 2, 1, 5),           ".............01.01.0....");
    add("forever",           loop(1, 3, 1, 1, Forever),  ".....012.012.012.012....");
    add("from the end",      loop(1, 2, 1, 3, FromEnd),  "..........01.01.01......");
    add("from the end, cut", loop(3, 2, 1, 9, FromEnd),  "....01.01.01.01.0.......");
    add("both",              loop(3, 4, 0, 1, 3),        "....0123012301230.......");
    add("no repeat",         loop(1, 2, 1, 0),           "........................");
    add("negative count",    loop(9, 2, 1, -1),          ".............01.01.0....");
    add("no duration",       loop(1, 0, 1, 3),           "........................");
    add("beyond the media",  loop(17, 2, 1, 3, Forever), "........................");
    add("period of 2^64",    loop(1, 2, -2, 3),          ".....01.................");
    // clang-format on
}

void MotionCombinerTest::callsInTheWindow()
{
    QFETCH(WMMotionVariable, timing);
    RecordingMotioner motioner;
    motioner.SetMotionVariable(timing);
    WMMotionCombiner combiner;
    combiner.SetWatermarkParam({4, 16});
    combiner.AddMotioner(&motioner);
    QByteArray calls;
    for (std::uint64_t time = 0; time < 24; ++time) {
        WMMotionChangeParam state;
        motioner.seen.reset();
        QVERIFY(combiner.ExecuteWatermarkParam(state, nullptr, nullptr, time, 0));
        calls += motioner.seen ? QByteArray::number(quint64(motioner.seen->elapsed), 36) : ".";
    }
    QTEST(calls, "calls");
}

void MotionCombinerTest::keepsItsListInOrder()
{
    RecordingMotioner a('a'), b('b', true), c('c');
    WMMotionCombiner combiner;
    combiner.SetWatermarkParam({0, 100});
    const auto order = [&combiner] {
        WMMotionChangeParam state;
        combiner.ExecuteWatermarkParam(state, nullptr, nullptr, 0, 0);
        return QByteArray::fromStdString(state.text);
    };
    QVERIFY(!combiner.AddMotioner(nullptr) && !combiner.InsertMotioner(nullptr, 0));
    QVERIFY(combiner.InsertMotioner(&a, 0) && combiner.InsertMotioner(&c, -1));
    QVERIFY(!combiner.IsUseMask());
    QVERIFY(combiner.InsertMotioner(&b, 1) && combiner.InsertMotioner(&a, 9) &&
            combiner.AddMotioner(&c));
    QVERIFY(combiner.IsUseMask());
    QCOMPARE(order(), QByteArray("abcac"));
    QVERIFY(combiner.RemoveMotioner(&a) && combiner.RemoveMotioner(&b));
    QVERIFY(!combiner.RemoveMotioner(&b) && !combiner.RemoveMotioner(nullptr));
    QCOMPARE(order(), QByteArray("cac"));
    QCOMPARE(combiner.Count(), std::uint64_t(3));
    combiner.ClearAll();
    QCOMPARE(order(), QByteArray());
}

void MotionCombinerTest::handsTheRecordsOn()
{
    struct WithOwnSpan : WMMotionCombiner
    {
        WMMediaParam GetWatermarkParam() override { return {10, 500}; }
    } combiner;
    RecordingMotioner a('a'), b('b');
    combiner.AddMotioner(&a);
    combiner.AddMotioner(&b);
    WMMotionChangeParam state, previous, next;
    state.text = "-";
    combiner.ExecuteWatermarkParam(state, &previous, &next, 15, 77);
    QVERIFY(b.seen && b.seen->source.text == "-" && b.seen->result.text == "-a");
    QVERIFY(b.seen->prevParam == &previous && b.seen->nextParam == &next);
    QVERIFY(b.seen->elapsed == 5 && b.seen->mediaDuration == 500 && b.seen->frameValue == 77);
}

void MotionCombinerTest::laterMasksBlend()
{
    const Motioner fade = makeMotioner("Alpha", transition(true, 1'000'000, 0));
    const Motioner erase = makeMotioner("Erase Left", transition(true, 1'000'000, 0));
    WMMotionCombiner combiner;
    combiner.AddMotioner(fade.get());
    combiner.AddMotioner(erase.get());
    MotionFrame frame(4, 1);
    combiner.ExecuteWatermarkParam(frame.state, nullptr, nullptr, 479'980, 0);
    QCOMPARE(frame.bytes, std::vector<std::uint8_t>({126, 126, 0, 0}));
}

// The leak sanitizer is the judge of the first motioner's buffer.
void MotionCombinerTest::releasesOnlyInsideMasksThatNobodyGets()
{
    const std::vector<std::uint8_t> shape(4, 55);
    WMMotionVariable timing = transition(true, 1'000'000, 0);
    timing.shapeBytes = shape.data();
    timing.shapeWidth = timing.shapeHeight = timing.shapeStride = 2;
    const Motioner first = makeMotioner("Heart", timing);
    const Motioner second = makeMotioner("Evaporate Enter", timing);
    const Motioner other = makeMotioner("Alpha", timing);
    WMMotionCombiner combiner;
    for (const Motioner *motioner : {&first, &other, &second, &other})
        combiner.AddMotioner(motioner->get());

    MotionFrame frame(8, 8);
    std::uint8_t callersOwn = 0;
    frame.state.insideMaskBuffer = &callersOwn;
    frame.state.insideMaskRelease = noteRelease;
    combiner.ExecuteWatermarkParam(frame.state, nullptr, nullptr, 479'980, 0);
    QVERIFY(s_released.empty());
    QCOMPARE(int(frame.state.insideMaskBuffer[3]), 200);
}

static const RegisterTest<MotionCombinerTest> s_registered("asan");

#include "MotionCombinerTest.moc"
