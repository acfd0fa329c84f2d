#include "MediaWalk.h"
#include "RegisterTest.h"
#include "Seeds.h"
#include "TransitionEdits.h"

#include <QLoggingCategory>
#include <QTest>

/// Random edits of transitions and of their blocks, undone and redone in full.
class TransitionWalkTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { QLoggingCategory::setFilterRules("default.debug=false"); }
    void walk_data();
    void walk();
};

void TransitionWalkTest::walk_data()
{
    addSeeds(24);
}

void TransitionWalkTest::walk()
{
    QFETCH(unsigned int, seed);
    EffectTimeline host;
    TransitionEdits edits(host);
    for (int i = 0; i < 8; ++i)
        host.addBlock(i % 3 ? MediaVideo : MediaPhoto, 1 + i / 4, 2 * (i % 4), 2,
                      QString::number(i));

    int withBridges = 0;
    const auto edit = [&](EffectTimeline &, std::mt19937 &random) {
        const int place = host.stack.index();
        random() % 5 < 3 ? edits.editTransitions(random) : edits.editBlocks(random);
        withBridges += host.stack.index() != place && !edits.bridges().empty();
    };
    QCOMPARE(MediaWalk::walk(host, seed, edit), QString());
    QVERIFY(withBridges > 50);
}

static const RegisterTest<TransitionWalkTest> s_registered("asan");

#include "TransitionWalkTest.moc"
