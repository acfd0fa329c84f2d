#include "FilterCaller.h"
#include "RegisterTest.h"

#include <QProcess>
#include <QRegularExpression>
#include <QTest>

/// The plug-in's names, its answers about formats and its parameter blocks.
class FilterInterfaceTest : public QObject
{
    Q_OBJECT

private slots:
    void exportsOnlyItsInterface();
    void needsOnlyTheRuntime();
    void listsItsFilters();
    void namesTheFormatItWants();
    void makesABlockFromALevel_data();
    void makesABlockFromALevel();
    void keepsABlockOnlyForItsFilter();
    void ignoresNullArguments();
    void storesANegativeFieldAsZero();

private:
    FilterCaller m_plugin;
};

namespace {

/// What the first group of `pattern` finds in a tool's report on the library, sorted.
QStringList reported(const QString &tool, QStringList arguments, const QString &pattern)
{
    QProcess process;
    process.start(tool, arguments << QCoreApplication::applicationDirPath() + '/' +
                                         FilterCaller::kFileName);
    process.waitForFinished(-1);
    QStringList found;
    auto matches = QRegularExpression(pattern).globalMatch(process.readAllStandardOutput());
    while (matches.hasNext())
        found << matches.next().captured(1);
    found.sort();
    return found;
}

}  // namespace

void FilterInterfaceTest::exportsOnlyItsInterface()
{
    QCOMPARE(reported("nm", {"-D", "-C", "--defined-only"}, R"(\b[0-9a-f]{16} \w ([\w:]+))"),
             QStringList({"CloneParamBuffer", "FEAgorithmSet::RipplePos", "GetFilterGroupParam",
                          "GetParamBuffer", "ReferenceParamBuffer", "ReleaseFilterGroupParam",
                          "ReleaseParamBuffer", "VFGetInfo", "filter_check_format",
                          "filter_video_frame", "g_effects"}));
}

void FilterInterfaceTest::needsOnlyTheRuntime()
{
    const QStringList runtime{"c", "m", "stdc++", "gcc_s", "asan", "ubsan", "tsan"};
    const QStringList needed = reported("objdump", {"-p"}, R"(NEEDED +lib(\S+?)\.so)");
    QVERIFY(needed.contains("c"));
    for (const QString &library : needed)
        QVERIFY2(runtime.contains(library), qPrintable(library));
}

void FilterInterfaceTest::listsItsFilters()
{
    const char *const *names = m_plugin.info();
    QCOMPARE(names, m_plugin.find<const char *const>("g_effects"));
    QCOMPARE(QByteArrayList(names, names + 16).join(','),
             "Ground Glass,Swirl,Vignette,Emboss,Sketch,Comicbook,Pinch,Bulge,Stretch,Zoom Blur,"
             "Motion Blur,Ripple,Focus Color,Mirror Move X,Mirror Move Y,Tile Scale");
    QVERIFY(!names[16]);
}

void FilterInterfaceTest::namesTheFormatItWants()
{
    const auto answers = [&](const char *name) {
        QByteArrayList wanted;
        for (const int format : {0, 2, 30, 3, 35, -1})
            wanted << QByteArray::number(m_plugin.checkFormat(name, format));
        return wanted.join(' ');
    };
    const QMap<QByteArray, QByteArray> special{{"Sketch", "0 0 0 0 0 0"},
                                               {"Comicbook", "30 30 30 30 30 30"},
                                               {"Stretch", "0 30 30 30 30 30"},
                                               {"Focus Color", "0 30 30 30 30 30"}};
    for (const QByteArray &name : m_plugin.filters() + QByteArrayList{"Stretch"})
        QCOMPARE(answers(name), special.value(name, "0 2 30 30 30 30"));
    for (const char *name :
         {"Flip Roll Up", "swirl", "Swirl ", "", static_cast<const char *>(nullptr)})
        QCOMPARE(answers(name), "-1 -1 -1 -1 -1 -1");
}

void FilterInterfaceTest::makesABlockFromALevel_data()
{
    QTest::addColumn<QByteArray>("filter");
    QTest::addColumn<int>("level");
    QTest::addColumn<unsigned>("size");
    QTest::addColumn<QByteArray>("fields");
    const auto row = [](const char *filter, int level, unsigned size, const char *fields) {
        QTest::addRow("%s %d", filter, level)
            << QByteArray(filter) << level << size << QByteArray(fields);
    };
    row("Ground Glass", 2500, 32, "5");
    row("Swirl", 2500, 56, "0.5 0.5 1 90");
    row("Swirl", -20000, 56, "0.5 0.5 1 -720");
    row("Vignette", 2500, 56, "0.5 0.5 0.3 1.35");
    row("Vignette", 10000, 56, "0.5 0.5 0 0");
    row("Emboss", 2500, 32, "0.25");
    row("Sketch", 2500, 32, "0.25");
    row("Pinch", 2500, 56, "0.5 0.5 1 0.25");
    row("Bulge", 2500, 56, "0.5 0.5 0.5 0.25");
    row("Zoom Blur", 7500, 48, "0.5 0.5 3");
    row("Motion Blur", 7500, 40, "3 0");
    row("Ripple", 2500, 120, "0.5 0.5 0.325 90 20 20");
    row("Focus Color", 2500, 56, "0.5 0.5 0.25 0.375");
    row("Mirror Move X", 2500, 32, "0.25");
    row("Mirror Move Y", 2500, 32, "0.25");
    row("Tile Scale", 2500, 32, "0.7625");
    row("Tile Scale", 12000, 32, "0.05");
    row("Tile Scale", -1000, 32, "1");
}

void FilterInterfaceTest::makesABlockFromALevel()
{
    QFETCH(QByteArray, filter);
    QFETCH(int, level);
    FilterParams *made = nullptr;
    unsigned size = 0;
    m_plugin.getParams(filter, level, &made, &size);
    const FilterCaller::Block block(made, m_plugin.release);
    QTEST(size, "size");

    const FilterCaller::Block second(m_plugin.reference(made), m_plugin.release);
    const FilterCaller::Block clone(m_plugin.clone(made), m_plugin.release);
    QCOMPARE(second.get(), made);
    QCOMPARE(referencesOf(made), 2);
    QCOMPARE(referencesOf(clone.get()), 1);
    for (FilterParams *each : {made, clone.get()}) {
        QCOMPARE(filterOf(each), filter);
        QTEST(fieldsText(each, size), "fields");
    }
}

void FilterInterfaceTest::keepsABlockOnlyForItsFilter()
{
    const auto swirl = m_plugin.blockWith("Swirl", {0.1, 0.2, 0.3});
    FilterParams *block = m_plugin.reference(swirl.get());
    unsigned size = 0;
    m_plugin.getParams("Swirl", 10000, &block, &size);
    QCOMPARE(block, swirl.get());
    QCOMPARE(referencesOf(block), 2);
    QCOMPARE(fieldsText(block, size), "0.1 0.2 0.3 360");

    m_plugin.getParams("Emboss", 10000, &block, &size);
    QCOMPARE(filterOf(block), "Emboss");
    QCOMPARE(referencesOf(swirl.get()), 1);
    for (const char *name : {"Comicbook", "Stretch", "Flip Roll Up"}) {
        m_plugin.getParams(name, 10000, &block, &size);
        QVERIFY(!block);
        QCOMPARE(size, 32u);
    }
}

void FilterInterfaceTest::ignoresNullArguments()
{
    const auto swirl = m_plugin.block("Swirl", 0);
    FilterParams *block = swirl.get();
    unsigned size = 7;
    m_plugin.getParams(nullptr, 1, &block, &size);
    m_plugin.getParams("Pinch", 1, nullptr, &size);
    m_plugin.getParams("Pinch", 1, &block, nullptr);
    QCOMPARE(block, swirl.get());
    QCOMPARE(size, 7u);
    QVERIFY(!m_plugin.reference(nullptr));
    QVERIFY(!m_plugin.clone(nullptr));
    m_plugin.release(nullptr);
    m_plugin.getGroup("Flip Roll Up", 1, nullptr);
    m_plugin.releaseGroup(nullptr);
}

void FilterInterfaceTest::storesANegativeFieldAsZero()
{
    const TestFrame src(kYuva420, {16, 16}, 1), dst(kYuva420, {16, 16}, 2);
    const auto tiles = m_plugin.blockWith("Tile Scale", {-0.5});
    QCOMPARE(m_plugin.run(dst, src, "Tile Scale", tiles.get()), 0);
    QCOMPARE(dst.difference(TestFrame(kYuva420, {16, 16}, 2)), "");
    QCOMPARE(fieldsText(tiles.get(), 32), "0");

    const auto focus = m_plugin.blockWith("Focus Color", {0.5, 0.5, -1, -1});
    m_plugin.run(dst, src, "Focus Color", focus.get());
    QCOMPARE(fieldsText(focus.get(), 56), "0.5 0.5 -1 0");
}

static const RegisterTest<FilterInterfaceTest> s_registered("asan");

#include "FilterInterfaceTest.moc"
