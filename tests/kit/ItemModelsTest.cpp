#include "RegisterTest.h"

#include "IBaseChunk.h"
#include "QBaseDetailsModel.h"
#include "QVXBaseSortModel.h"

#include <QAbstractItemModelTester>
#include <QSignalSpy>
#include <QTest>

#include <memory>

namespace {

/// Rows whose titles are shown in the one column.
class TitleModel : public QBaseDetailsModel
{
public:
    TitleModel() { setHeaderList({"Title"}); }

    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override
    {
        if (index.isValid() && role == Qt::DisplayRole)
            return QString::fromStdString(chunkOf(index)->GetTitle());
        return QBaseDetailsModel::data(index, role);
    }
};

}  // namespace

/// The details model and the sort model over it, as a view reads them.
class ItemModelsTest : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        m_chunks.clear();
        m_rows.clear();
        m_model = std::make_unique<TitleModel>();
        m_sorted = std::make_unique<QVXBaseSortModel>();
    }

    // Each change is announced as Qt's own checker expects it, in both models. Nobody reads the
    // sort model before the row is added: that once made it show the row twice.
    void changesAreAnnounced()
    {
        const auto mode = QAbstractItemModelTester::FailureReportingMode::QtTest;
        fill({"b", "a"});
        const QAbstractItemModelTester source(m_model.get(), mode);
        m_sorted->setSourceModel(m_model.get());
        m_sorted->sort(0);
        append("c");
        m_model->insertRefeshLastRow();
        QCOMPARE(titles(), QStringList({"a", "b", "c"}));

        const QAbstractItemModelTester sorted(m_sorted.get(), mode);
        append("aa");
        m_model->insertRefeshLastRow();
        QCOMPARE(titles(), QStringList({"a", "aa", "b", "c"}));
        m_sorted->setCustomFilterFixedString("a");
        QCOMPARE(titles(), QStringList({"a", "aa"}));
        m_chunks[1]->setIsDeleted(true);
        m_sorted->setDeleteFilter(FilterDeleteExclude);
        QCOMPARE(titles(), QStringList({"aa"}));
        m_sorted->setFilterRegExp(QRegExp());
        m_rows.pop_back();
        m_model->refresh();
        QCOMPARE(titles(), QStringList({"b", "c"}));
        m_model->setDatas(nullptr);
        QCOMPARE(m_sorted->rowCount(), 0);
    }

    void modelWithoutRowsIsEmpty()
    {
        QCOMPARE(m_model->rowCount(), 0);
        QVERIFY(!m_model->index(0, 0).isValid());
        QSignalSpy spy(m_model.get(), &QBaseDetailsModel::itemCheckChange);
        m_model->refreshCheckState();
        m_model->insertRefeshLastRow();
        QCOMPARE(spy.count(), 0);
    }

    void rowsAreColoured()
    {
        fill({"2", "1", "0"});
        m_sorted->setSourceModel(m_model.get());
        m_sorted->sort(0);
        for (QVXViewModelDrawAttribute *look :
             {static_cast<QVXViewModelDrawAttribute *>(m_model.get()),
              static_cast<QVXViewModelDrawAttribute *>(m_sorted.get())}) {
            look->setItemBgColor(Qt::red, Qt::green);
            look->setItemTextColor(Qt::cyan, Qt::magenta);
            look->setHoverBgColor(Qt::blue, Qt::white);
            look->setItemDeleteTextColor(Qt::yellow);
            look->setHoverRow(2);
        }
        m_chunks[0]->setIsDeleted(true);  // first here, last and under the mouse when sorted

        const auto colors = [](const QAbstractItemModel &model, int role) {
            QStringList names;
            for (int row = 0; row < model.rowCount(); ++row)
                names << model.index(row, 0).data(role).value<QBrush>().color().name();
            return names.join(' ');
        };
        QCOMPARE(colors(*m_model, Qt::BackgroundRole), QString("#ff0000 #00ff00 #0000ff"));
        QCOMPARE(colors(*m_model, Qt::ForegroundRole), QString("#ffff00 #00ffff #ffffff"));
        QCOMPARE(colors(*m_sorted, Qt::BackgroundRole), QString("#ff0000 #00ff00 #0000ff"));
        QCOMPARE(colors(*m_sorted, Qt::ForegroundRole), QString("#ff00ff #00ffff #ffff00"));
    }

    void numbersSortAsText()
    {
        fill({"2", "10", "9"});
        m_sorted->setSourceModel(m_model.get());
        qRegisterMetaType<Qt::SortOrder>();
        QSignalSpy spy(m_sorted.get(), &QVXBaseSortModel::emitSort);
        m_sorted->sort(0);
        QCOMPARE(titles(), QStringList({"10", "2", "9"}));
        QCOMPARE(spy.count(), 1);
    }

    void filtersHideRows_data()
    {
        QTest::addColumn<QString>("ids");
        QTest::addColumn<int>("mode");
        QTest::addColumn<QString>("pattern");
        QTest::addColumn<QStringList>("shown");
        // "b" and "b2" carry their title as filter id, "b" and "none" are deleted.
        const QStringList all{"b", "b2", "c3", "none"};
        QTest::newRow("no filter") << "" << int(FilterDeleteNone) << "" << all;
        QTest::newRow("ids, also parts of one")
            << "a1;b2;" << int(FilterDeleteNone) << "" << QStringList({"c3", "none"});
        QTest::newRow("only deleted")
            << "" << int(FilterDeleteOnly) << "" << QStringList({"b", "none"});
        QTest::newRow("not deleted")
            << "" << int(FilterDeleteExclude) << "" << QStringList({"b2", "c3"});
        QTest::newRow("all three")
            << "b2" << int(FilterDeleteExclude) << "3" << QStringList({"c3"});
    }
    void filtersHideRows()
    {
        QFETCH(QString, ids);
        QFETCH(int, mode);
        QFETCH(QString, pattern);
        fill({"b", "b2", "c3", "none"});
        for (int row = 0; row < 3; ++row)
            m_chunks[row]->SetFilterId(m_chunks[row]->GetTitle());
        m_chunks[0]->setIsDeleted(true);
        m_chunks[3]->setIsDeleted(true);
        m_sorted->setSourceModel(m_model.get());
        m_sorted->setCustomFilterFixedString(pattern);
        titles();  // the filters must also reach rows that were shown

        m_sorted->setFilterIdSet(ids);
        m_sorted->setDeleteFilter(FilterDeleteMode(mode));
        QTEST(titles(), "shown");
    }

    void combinedCheckState_data()
    {
        QTest::addColumn<QList<int>>("checks");
        QTest::addColumn<int>("model");
        QTest::addColumn<int>("sorted");
        QTest::newRow("none") << QList<int>{0, 0} << 0 << 0;
        QTest::newRow("one of three") << QList<int>{0, 1, 0} << 1 << 1;
        QTest::newRow("all, one partially") << QList<int>{2, 1} << 2 << 2;
        QTest::newRow("no rows") << QList<int>{} << 2 << 0;
    }
    void combinedCheckState()
    {
        QFETCH(QList<int>, checks);
        fill({});
        for (int check : checks) {
            append("x");
            m_chunks.back()->SetCheck(check);
        }
        m_sorted->setSourceModel(m_model.get());
        QSignalSpy spy(m_model.get(), &QBaseDetailsModel::itemCheckChange);
        m_model->refreshCheckState();
        QCOMPARE(spy.count(), 1);
        QTEST(spy.last().first().toInt(), "model");
        QTEST(m_sorted->getItemChangeState(), "sorted");
        QSignalSpy sortedSpy(m_sorted.get(), &QVXBaseSortModel::itemCheckChange);
        m_sorted->refreshCheckState();
        QCOMPARE(sortedSpy.count(), checks.isEmpty() ? 0 : 1);
    }

    void checkingRespectsRecordsAndFilter()
    {
        fill({"a", "fixed", "b"});
        m_chunks[1]->setCheckEnable(false);
        QSignalSpy changed(m_model.get(), &QBaseDetailsModel::dataChanged);
        QSignalSpy combined(m_model.get(), &QBaseDetailsModel::itemCheckChange);
        m_model->OnStateChanged(true);
        QCOMPARE(checks(), QList<int>({2, 0, 2}));
        QCOMPARE(changed.count(), 2);
        QCOMPARE(combined.last().first().toInt(), 1);
        QVERIFY(!m_model->setData(m_model->index(0, 1), 0, Qt::CheckStateRole));

        m_sorted->setSourceModel(m_model.get());
        m_sorted->setCustomFilterFixedString("a");
        m_sorted->setAllItemCheck(false);
        QCOMPARE(checks(), QList<int>({0, 0, 2}));
        m_sorted->setCustomFilterFixedString("");
        QSignalSpy sorted(m_sorted.get(), &QVXBaseSortModel::itemCheckChange);
        m_sorted->itemCheckStateChanged(m_sorted->index(2, 0), 0);
        QCOMPARE(checks(), QList<int>({0, 0, 0}));
        QCOMPARE(sorted.last().first().toInt(), 0);
    }

private:
    void append(const char *title)
    {
        m_chunks.push_back(std::make_unique<IBaseChunk>());
        m_chunks.back()->SetTitle(title);
        m_rows.push_back(m_chunks.back().get());
    }
    void fill(std::initializer_list<const char *> titles)
    {
        for (const char *title : titles)
            append(title);
        m_model->setDatas(&m_rows);
    }
    QStringList titles() const
    {
        QStringList texts;
        for (int row = 0; row < m_sorted->rowCount(); ++row)
            texts << m_sorted->index(row, 0).data().toString();
        return texts;
    }
    QList<int> checks() const
    {
        QList<int> states;
        for (const auto &chunk : m_chunks)
            states << chunk->GetCheck();
        return states;
    }

    std::vector<std::unique_ptr<IBaseChunk>> m_chunks;
    std::vector<IBaseChunk *> m_rows;
    std::unique_ptr<TitleModel> m_model;
    std::unique_ptr<QVXBaseSortModel> m_sorted;
};

static const RegisterTest<ItemModelsTest> s_registered;
#include "ItemModelsTest.moc"
