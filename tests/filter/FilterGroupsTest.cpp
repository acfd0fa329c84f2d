#include "FilterCaller.h"
#include "RegisterTest.h"

#include <QTest>

/// The transitions that are made of several filters.
class FilterGroupsTest : public QObject
{
    Q_OBJECT

private slots:
    void followsTheLevel_data();
    void followsTheLevel();
    void fillsTheEntryWithoutAFilter();
    void keepsARecordOnlyForItsGroup();
    void makesUnsuitableEntriesAnew();
    void forwardRollsEndOnThePicture();

private:
    /// Gives `group` to the plug-in, which may replace it.
    void update(FilterCaller::Group &group, const char *name, int level) const
    {
        FilterGroupParam *record = group.release();
        m_plugin.getGroup(name, level, &record);
        group.reset(record);
    }

    FilterCaller m_plugin;
};

namespace {

const char *const kGroups[] = {"Mirror Scale Blur", "Flip Roll Up",          "Flip Roll Down",
                               "Flip Roll Left",    "Flip Roll Right",       "Blurry Roll Down",
                               "Blurry Roll Left",  "Blurry Cross Right Up", "Tile Zoom Blur",
                               "Tile Zoom Blur 1"};

/// The members with their fields.
QByteArray recipeOf(const FilterCaller::Group &group)
{
    QByteArrayList members;
    for (int i = 0; i < group->entryCount; ++i) {
        const FilterGroupEntry &entry = group->entries[i];
        if (!entry.memberName && !entry.params)
            members << "none";
        else if (filterOf(entry.params) != entry.memberName)
            members << "a foreign block";
        else
            members << filterOf(entry.params) + ' ' + fieldsText(entry.params, entry.paramSize);
    }
    return members.join(", ");
}

}  // namespace

void FilterGroupsTest::followsTheLevel_data()
{
    QTest::addColumn<QByteArray>("name");
    QTest::addColumn<int>("level");
    QTest::addColumn<QByteArray>("recipe");
    const auto row = [](const char *name, int level, const char *recipe) {
        QTest::addRow("%s at %d", name, level) << QByteArray(name) << level << QByteArray(recipe);
    };
    row("Mirror Scale Blur", 2550, "Swirl 0.5 0.5 1 91.8, none, Zoom Blur 0.5 0.5 1.02");
    row("Flip Roll Up", 5000, "Mirror Move Y -5, Motion Blur 40 90");
    row("Flip Roll Up", 10000, "Mirror Move Y -10, Motion Blur 0 90");
    row("Flip Roll Up", INT_MIN, "Mirror Move Y 2147483.648, Motion Blur -17179869.184 90");
    row("Flip Roll Down", 1234, "Mirror Move Y 1.234, Motion Blur 9.872 90");
    row("Flip Roll Left", 7500, "Mirror Move X -7.5, Motion Blur 20 0");
    row("Flip Roll Right", 2500, "Mirror Move X 2.5, Motion Blur 20 0");
    row("Blurry Roll Down", 500, "Mirror Move Y -0.05, Motion Blur 4 90");
    row("Blurry Roll Down", 1000, "Mirror Move Y -0.1, Motion Blur 8 90");
    row("Blurry Roll Down", 1001, "Mirror Move Y -0.0987, Motion Blur 8.008 90");
    row("Blurry Roll Down", 9000, "Mirror Move Y 10.1, Motion Blur 8 90");
    row("Blurry Roll Down", 10000, "Mirror Move Y 10, Motion Blur 0 90");
    row("Blurry Roll Left", 500, "Mirror Move X 0.05, Motion Blur 4 0");
    row("Blurry Roll Left", 9500, "Mirror Move X -10.05, Motion Blur 4 0");
    row("Blurry Cross Right Up", 3000,
        "Mirror Move X 2.45, Mirror Move Y -2.45, Motion Blur 24 -36");
    row("Tile Zoom Blur", 500, "Tile Scale -0.2, Zoom Blur 0.5 0.5 4");
    row("Tile Zoom Blur", 6500, "Tile Scale 0.6, Zoom Blur 0.5 0.5 1");
    row("Tile Zoom Blur", 6600, "Tile Scale 0.8, Zoom Blur 0.5 0.5 0.8");
    row("Tile Zoom Blur", 7000, "Tile Scale 1, Zoom Blur 0.5 0.5 2");
    row("Tile Zoom Blur", 9000, "Tile Scale 1, Zoom Blur 0.5 0.5 1");
    row("Tile Zoom Blur 1", 2500, "Tile Scale 0.75, Zoom Blur 0.5 0.5 1.6");
    row("Tile Zoom Blur 1", 5000, "Tile Scale 1, Zoom Blur 0.5 0.5 3.2");
    row("Tile Zoom Blur 1", 9830, "Tile Scale 1, Zoom Blur 0.5 0.5 -0.16");
    row("Swirl", 5000, "");
}

void FilterGroupsTest::followsTheLevel()
{
    QFETCH(QByteArray, name);
    QFETCH(int, level);
    const auto group = m_plugin.group(name, level);
    QCOMPARE(group->groupName, name);
    QTEST(recipeOf(group), "recipe");
}

void FilterGroupsTest::fillsTheEntryWithoutAFilter()
{
    const auto group = m_plugin.group("Mirror Scale Blur", 2550);
    const auto numbers = [&](int entry) {
        void *bytes = atByte<char *>(group.get(), 16) + 72 * entry;
        QByteArrayList texts{QByteArray::number(atByte<double>(bytes, 48))};
        for (const int offset : {16, 32, 36, 40, 44, 64, 68})
            texts << QByteArray::number(atByte<int32_t>(bytes, offset));
        return texts.join(' ');
    };
    QCOMPARE(numbers(0), "0 56 100 100 100 0 100 100");
    QCOMPARE(numbers(1), "0.255 0 125 125 100 0 100 100");
}

void FilterGroupsTest::keepsARecordOnlyForItsGroup()
{
    auto group = m_plugin.group("Tile Zoom Blur", 8500);
    FilterGroupParam *const first = group.get();
    const FilterCaller::Block blur(m_plugin.reference(first->entries[1].params), m_plugin.release);
    update(group, "Tile Zoom Blur", 9500);
    QCOMPARE(group.get(), first);
    QCOMPARE(group->entries[1].params, blur.get());
    QCOMPARE(recipeOf(group), "Tile Scale 1, Zoom Blur 0.5 0.5 0.5");

    FilterGroupParam *variable = first;
    m_plugin.getGroup(nullptr, 0, &variable);
    FilterCaller::Group empty(variable, m_plugin.releaseGroup);
    QVERIFY(!empty->groupName && empty->entryCount == 0 && !empty->entries);
    QCOMPARE(referencesOf(blur.get()), 2);
    update(empty, "Flip Roll Up", 0);
    QCOMPARE(empty.get(), variable);
    QCOMPARE(empty->groupName, "Flip Roll Up");

    update(group, group->entries[0].memberName, 0);
    QCOMPARE(group->groupName, "Tile Scale");
    QCOMPARE(referencesOf(blur.get()), 1);
}

void FilterGroupsTest::makesUnsuitableEntriesAnew()
{
    for (const char *before : kGroups) {
        for (const char *name : kGroups) {
            auto group = m_plugin.group(before, 3000);
            const auto fresh = m_plugin.group(name, 3000);
            std::swap(group->groupName, fresh->groupName);
            update(group, name, 3000);
            QCOMPARE(recipeOf(group), recipeOf(fresh));
        }
    }
}

void FilterGroupsTest::forwardRollsEndOnThePicture()
{
    for (const char *name : {"Flip Roll Down", "Flip Roll Right", "Blurry Roll Down"}) {
        for (const TestFormat format : {kYuv420, kBgra}) {
            for (const QSize size : {QSize(64, 48), QSize(65, 49)}) {
                const TestFrame picture(format, size, 1);
                QCOMPARE(m_plugin.applied(name, 10000, picture).difference(picture), "");
                QVERIFY(!m_plugin.applied(name, 9000, picture).difference(picture).isEmpty());
            }
        }
    }
}

static const RegisterTest<FilterGroupsTest> s_registered("asan");

#include "FilterGroupsTest.moc"
