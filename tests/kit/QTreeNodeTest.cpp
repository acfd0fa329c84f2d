#include "QTreeNode.h"
#include "QChunkControl.h"
#include "RegisterTest.h"

#include <QTest>

#include <algorithm>
#include <memory>
#include <random>

namespace {

struct Counts
{
    int checked = 0;
    int files = 0;
    int deleted = 0;

    bool operator==(const Counts &other) const
    {
        return checked == other.checked && files == other.files && deleted == other.deleted;
    }
};

/// The counters as the tree below `node` says.
Counts countBelow(const QTreeNode &node)
{
    Counts sum;
    for (IBaseChunk *record : *node.getChildrenList()) {
        const auto &child = static_cast<const QTreeNode &>(*record);
        if (child.isFile()) {
            sum.checked += child.GetCheck() == 2;
            ++sum.files;
            sum.deleted += child.isDeleted();
        }
        const Counts below = countBelow(child);
        sum.checked += below.checked;
        sum.files += below.files;
        sum.deleted += below.deleted;
    }
    return sum;
}

Counts counters(const QTreeNode &node)
{
    return {node.getCheckCount(), node.getFileCount(), node.getDeleteFileCount()};
}

std::vector<double> sortValues(const QTreeNode &node)
{
    std::vector<double> values;
    for (const IBaseChunk *child : *node.getChildrenList())
        values.push_back(child->getSortValue());
    return values;
}

}  // namespace

class QTreeNodeTest : public QObject
{
    Q_OBJECT

private slots:
    void storeKeepsBytes();
    void recordKeepsStateInStore();
    void controlsStartAgainWhenRegisteredTwice();
    void countersFollowEveryChange();
    void sortedInsertionPlacesEqualValues_data();
    void sortedInsertionPlacesEqualValues();
    void childrenAreFoundByPlace();
    void combinedCheckState_data();
    void combinedCheckState();
};

void QTreeNodeTest::storeKeepsBytes()
{
    QDataStorage store;
    QCOMPARE(store.getIntValue("none"), 0);
    QCOMPARE(store.getStringValue("none"), std::string());
    QCOMPARE(store.getDoubleValue("none"), 0.0);

    store.setIntValue("key", 1);
    QCOMPARE(store.getStringValue("key"), std::string("\1\0\0\0", 4));
    QCOMPARE(store.getInt64Value("key"), qint64(1));  // reads no byte behind the value
    const std::string withZero("a\0b", 3);
    store.setStringValue("key", withZero);
    QCOMPARE(store.getStringValue("key"), withZero);
    store.setInt64Value("key", -5000000000);
    QCOMPARE(store.getInt64Value("key"), qint64(-5000000000));
    store.setDoubleValue("key", 0.1);
    QCOMPARE(store.getDoubleValue("key"), 0.1);
    store.setBoolValue("key", true);
    QCOMPARE(store.getStringValue("key"), std::string("\1"));
}

void QTreeNodeTest::recordKeepsStateInStore()
{
    IBaseChunk record;
    record.SetTitle("title");
    record.SetID(7);
    record.setDate("today");
    record.SetCheck(2);
    QCOMPARE(record.getIntValue("Item_check_key"), 2);
    record.setIntValue("Item_check_key", 1);
    QCOMPARE(record.GetCheck(), 1);

    record.Reset();
    QCOMPARE(record.GetTitle(), std::string());
    QCOMPARE(record.GetID(), 0);
    QCOMPARE(record.GetCheck(), 1);
    QCOMPARE(record.getStringValue("CHUNK_DATE_KEY"), std::string("today"));

    record.setColumnEnable(31, false);
    record.setColumnEnable(32, false);
    QVERIFY(!record.getColumnEnable(31));
    QVERIFY(record.getColumnEnable(30));
    QVERIFY(record.getColumnEnable(32));
}

void QTreeNodeTest::controlsStartAgainWhenRegisteredTwice()
{
    IBaseChunk record;
    QChunkControl *controls = record.getChunkControl();
    auto *widget = reinterpret_cast<QWidget *>(&record);  // only a key
    QVERIFY(!controls->getControlAttribute(widget));
    controls->addControl(widget, PushButtonControl);
    controls->getControlAttribute(widget)->hidden = true;
    controls->addControl(widget, ProgressBarControl);
    QVERIFY(!record.getChunkControl()->getControlAttribute(widget)->hidden);
    QCOMPARE(controls->getControlAttribute(widget)->type, ProgressBarControl);
}

/// Random changes of a root, its groups and their files: after each, the counters of all levels
/// must equal what the tree contains.
void QTreeNodeTest::countersFollowEveryChange()
{
    std::mt19937 random(1);
    const auto below = [&random](int limit) {
        return int(random() % unsigned(limit));
    };

    QTreeNode root;
    std::vector<std::unique_ptr<QTreeNode>> groups;
    for (int i = 0; i < 4; ++i) {
        groups.push_back(std::make_unique<QTreeNode>());
        root.addChildren(groups.back().get());
    }
    std::vector<std::unique_ptr<QTreeNode>> files;
    for (int i = 0; i < 40; ++i) {
        files.push_back(std::make_unique<QTreeNode>());
        files.back()->setIsFile(true);
        files.back()->setIsDeleted(i % 5 == 0);
        files.back()->setSortValue(i);
    }
    for (int step = 0; step < 5000; ++step) {
        QTreeNode *group = groups[size_t(below(4))].get();
        QTreeNode *file = files[size_t(below(40))].get();
        switch (below(7)) {
        case 0:
        case 1:
            file->SetCheck(below(3));
            break;
        case 2:
            if (QTreeNode *parent = file->getParent())
                QVERIFY(parent->removeChildNote(file));
            break;
        case 3:
            if (file->getParent())
                break;
            if (below(2))
                group->addChildren(file);
            else
                group->insertChildren(file, below(5) - 1);
            break;
        case 4:
            group->setCheckAllItem(below(2));
            break;
        case 5:  // a whole group leaves and returns
            QVERIFY(root.removeChildNote(group));
            QCOMPARE(counters(*group), countBelow(*group));
            root.insertChildren(group, below(4));
            break;
        case 6:
            if (below(20) == 0)
                group->removeAllchildren();
            break;
        }
        QCOMPARE(counters(root), countBelow(root));
        for (const auto &each : groups)
            QCOMPARE(counters(*each), countBelow(*each));
    }
}

void QTreeNodeTest::sortedInsertionPlacesEqualValues_data()
{
    QTest::addColumn<bool>("ascending");
    QTest::addColumn<int>("index");
    QTest::newRow("ascending: behind its equals") << true << 3;
    QTest::newRow("descending: before its equals") << false << 1;
}

void QTreeNodeTest::sortedInsertionPlacesEqualValues()
{
    QFETCH(bool, ascending);
    QFETCH(int, index);
    QTreeNode root;
    QTreeNode nodes[5];
    const double values[] = {2, 1, 3, 2, 2};
    for (int i = 0; i < 5; ++i) {
        nodes[i].setSortValue(values[i]);
        root.addChildrenSort(&nodes[i], ascending);
    }
    std::vector<double> expected = {1, 2, 2, 2, 3};
    if (!ascending)
        std::reverse(expected.begin(), expected.end());
    QCOMPARE(sortValues(root), expected);
    QCOMPARE(root.indexOf(&nodes[4]), index);
    QCOMPARE(root.indexOfValid(&nodes[4]), index);
}

void QTreeNodeTest::childrenAreFoundByPlace()
{
    QTreeNode root(std::string(), 3);
    QTreeNode nodes[6];
    nodes[0].setIsValid(false);
    for (QTreeNode &node : nodes)
        root.addChildren(&node);
    QCOMPARE(root.getChildren(1, 2), &nodes[5]);
    QCOMPARE(root.getChildren(6), nullptr);
    QCOMPARE(root.getChildren(unsigned(-1)), nullptr);
    QCOMPARE(root.getValidChildren(0), &nodes[1]);

    QTreeNode other;
    QCOMPARE(root.indexOf(&other), -1);
    QVERIFY(!root.removeChildNote(&other));
    QVERIFY(!root.removeChildNote(nullptr));
    root.insertChildren(&other, 99);
    QCOMPARE(root.indexOf(&other), 6);
}

void QTreeNodeTest::combinedCheckState_data()
{
    QTest::addColumn<QList<int>>("states");
    QTest::addColumn<int>("combined");
    QTest::newRow("no children") << QList<int>{} << 2;
    QTest::newRow("all") << QList<int>{2, 2} << 2;
    QTest::newRow("some") << QList<int>{2, 0} << 1;
    QTest::newRow("one partly") << QList<int>{0, 1, 0} << 1;
    QTest::newRow("none") << QList<int>{0, 0} << 0;
}

void QTreeNodeTest::combinedCheckState()
{
    QFETCH(QList<int>, states);
    QTreeNode root;
    std::vector<std::unique_ptr<QTreeNode>> nodes;
    for (const int state : qAsConst(states)) {
        nodes.push_back(std::make_unique<QTreeNode>());
        nodes.back()->SetCheck(state);
        root.addChildren(nodes.back().get());
    }
    QTEST(root.getCheckStateForChild(), "combined");
    QTEST(root.getValidCheckStateForChild(), "combined");
}

static const RegisterTest<QTreeNodeTest> s_registered("asan");

#include "QTreeNodeTest.moc"
