#include "QSubtitleListManager.h"
#include "RegisterTest.h"
#include "SubtitleTestTools.h"

#include <QSignalSpy>
#include <QTest>

#include <thread>

using SubtitleTestTools::line;

/// The registry of subtitle lists.
class SubtitleListTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void listsAndSignals();
    void namesAndScripts();
    void fillingFromAnotherThread();

private:
    /// The signals since the last call, as "have 1" and "select 0".
    QStringList heard();

    QSubtitleListManager *m_registry = nullptr;
    QStringList m_heard;
};

void SubtitleListTest::init()
{
    if (!m_registry) {
        m_registry = QSubtitleListManager::getSubtitleListManagerObject(this);
        connect(m_registry, &QSubtitleListManager::emitHaveSubtitleList, this,
                [this](bool have) { m_heard += QString("have %1").arg(have); });
        connect(m_registry, &QSubtitleListManager::emitSelectSubtitleList, this,
                [this](bool selected) { m_heard += QString("select %1").arg(selected); });
    }
    m_registry->ClearItems();
    heard();
}

QStringList SubtitleListTest::heard()
{
    return std::exchange(m_heard, QStringList());
}

void SubtitleListTest::listsAndSignals()
{
    QCOMPARE(QSubtitleListManager::getSubtitleListManagerObject(nullptr), m_registry);
    QCOMPARE(m_registry->AddSubtitleList({line("a", 0, 1)}, -1, ""), 0);
    QCOMPARE(m_registry->AddSubtitleList({}, 99, ""), 1);
    QCOMPARE(heard(), QStringList({"have 1", "have 1"}));

    m_registry->setCurItem(0);
    QSubtitleInfoList *current = m_registry->getCurItem();
    m_registry->setCurItem(current);
    m_registry->setCurItem(nullptr);
    QCOMPARE(heard(), QStringList("select 1"));

    // A list in front leaves the current one current, one place further.
    m_registry->AddSubtitleList({}, 0, "new");
    QCOMPARE(m_registry->getCurItem(), current);
    QCOMPARE(current->getIndex(), 1);
    QCOMPARE(m_registry->GetItemIndex(current), 1);
    heard();

    m_registry->DeleteItemAt(7);
    QCOMPARE(heard(), QStringList());
    m_registry->DeleteItemAt(1);
    QCOMPARE(heard(), QStringList({"have 1", "select 0"}));
    QVERIFY(!m_registry->getCurItem());
    QCOMPARE(m_registry->GetItem(1)->getIndex(), 1);
    QVERIFY(!m_registry->GetItem(2));

    m_registry->setKeepAllSubtitleList(true);
    QVERIFY(QSubtitleListManager::IsKeepAllSubtitle);
    QCOMPARE(heard(), QStringList("select 0"));
    m_registry->setKeepAllSubtitleList(false);

    m_registry->setCurItem(1);
    m_registry->setCurItem(-1);
    QCOMPARE(heard(), QStringList({"select 0", "select 1", "select 0"}));
    m_registry->ClearItems();
    QCOMPARE(heard(), QStringList({"have 0", "select 0"}));
    QCOMPARE(m_registry->GetItemCount(), 0);
}

void SubtitleListTest::namesAndScripts()
{
    AssFileScriptInfo script;
    script.playResX = 1920;
    script.playResY = 1080;
    m_registry->AddSubtitleList({line("a", 0, 1)}, -1, "");
    m_registry->AddSubtitleList({}, -1, script, "");
    m_registry->AddSubtitleList({}, -1, "Custom Subtitle_1");
    QStringList names;
    for (int i = 0; i < m_registry->GetItemCount(); ++i)
        names += m_registry->GetItem(i)->getName();
    QCOMPARE(names, QStringList({"Custom Subtitle", "Custom Subtitle_1", "Custom Subtitle_1_1"}));

    int x = 0;
    int y = 0;
    m_registry->getCurItemResXResY(x, y);
    QCOMPARE(QSize(x, y), QSize(768, 576));
    m_registry->setCurItem(1);
    m_registry->getCurItemResXResY(x, y);
    QCOMPARE(QSize(x, y), QSize(1920, 1080));
    QVERIFY(!m_registry->GetItem(0)->getASSFileScriptInfo());

    QSubtitleInfoList *list = m_registry->GetItem(0);
    std::vector<QBaseSubtitleInfo> lines;
    list->getShowData(lines);
    QCOMPARE(lines.size(), std::size_t(1));
    list->setShowData({});
    list->getData(lines);
    QCOMPARE(lines.size(), std::size_t(1));
    list->setHideTrackRow({-1, 4});
    QVERIFY(list->isHideTrackRow(-1) && list->isHideTrackRow(4) && !list->isHideTrackRow(0));
}

void SubtitleListTest::fillingFromAnotherThread()
{
    // As while a video is opened: the toolbars answer the signals and read names and counts.
    int answers = 0;
    QObject context;
    const auto look = [&] {
        ++answers;
        for (int i = 0; i < m_registry->GetItemCount(); ++i) {
            if (QSubtitleInfoList *list = m_registry->GetItem(i))
                answers += list->getName().isEmpty() + (list->getIndex() < 0);
        }
        if (QSubtitleInfoList *current = m_registry->getCurItem())
            answers += current->getName().isEmpty();
    };
    connect(m_registry, &QSubtitleListManager::emitHaveSubtitleList, &context, look);
    connect(m_registry, &QSubtitleListManager::emitSelectSubtitleList, &context, look);

    constexpr int kRounds = 300;
    std::thread filler([this] {
        for (int round = 0; round < kRounds; ++round) {
            m_registry->ClearItems();
            m_registry->AddSubtitleList({line("a", 0, 1)}, -1, "");
            m_registry->AddSubtitleList({line("b", 0, 1)}, 0, "");
            m_registry->setCurItem(0);
            m_registry->DeleteItemAt(1);
        }
    });
    QTRY_COMPARE_WITH_TIMEOUT(answers, kRounds * 7, 60000);
    filler.join();
    QCOMPARE(m_registry->GetItemCount(), 1);
}

static const RegisterTest<SubtitleListTest> s_registered("asan tsan");

#include "SubtitleListTest.moc"
