#include "QTrackView.h"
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
    std::mt19937 random(seed);
    EffectTimeline host;
    TransitionEdits edits(host);
    if (seed % 3 == 0)
        host.view()->setBlockOperateMode(QTrackView::OperateCopies);
    for (int i = 0; i < 8; ++i)
        host.addBlock(i % 3 ? MediaVideo : MediaPhoto, 1 + i / 4, 2 * (i % 4), 2,
                      QString::number(i));

    std::vector<QStringList> states{host.state()};  // by the place of the stack
    const auto fault = [&] {
        const QStringList &expected = states[size_t(host.stack.index())];
        if (host.state() == expected)
            return edits.faults();
        qWarning().noquote() << host.state().join('\n') << "\ninstead of\n" << expected.join('\n');
        return QString("another state at step %1").arg(host.stack.index());
    };
    int withBridges = 0;
    for (int i = 0; i < 120; ++i) {
        const int place = host.stack.index();
        random() % 5 < 3 ? edits.editTransitions(random) : edits.editBlocks(random);
        if (host.stack.index() != place) {
            QCOMPARE(host.stack.index(), place + 1);
            states.resize(size_t(place) + 1);
            states.push_back(host.state());
            withBridges += !edits.bridges().empty();
        }
        QCOMPARE(fault(), QString());
        // Now and then back a few steps, to go on from there.
        for (auto back = random() % 10 ? 0 : random() % 5; back > 0; --back) {
            host.stack.undo();
            QCOMPARE(fault(), QString());
        }
    }
    QVERIFY(withBridges > 50);
    for (const bool back : {true, false, true, false}) {
        while (back ? host.stack.canUndo() : host.stack.canRedo()) {
            back ? host.stack.undo() : host.stack.redo();
            QCOMPARE(fault(), QString());
        }
    }
}

static const RegisterTest<TransitionWalkTest> s_registered("asan");

#include "TransitionWalkTest.moc"
