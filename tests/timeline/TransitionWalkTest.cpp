#include "MediaWalk.h"
#include "QTrackItemChunk.h"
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

    if (seed % 4 == 0) {
        host.track(1)->setIsMainTrack(true);
        host.track(1)->setMainTrackAttribute(2);  // kept packed
    }

    int withBridges = 0;
    const auto edit = [&](EffectTimeline &, std::mt19937 &random) {
        const int place = host.stack.index();
        const int kind = MediaWalk::below(random, 20);
        if (kind < 11)
            edits.editTransitions(random);
        else if (kind < 17)
            edits.editBlocks(random);
        else if (kind == 17)
            MediaWalk::dropVideo(host, random);
        else if (kind == 18)
            MediaWalk::editTracks(host, random);
        else
            MediaWalk::changePolicy(host, random);
        withBridges += host.stack.index() != place && !edits.bridges().empty();
    };
    QCOMPARE(MediaWalk::walk(host, seed, edit), QString());
    QVERIFY(withBridges > 50);
}

static const RegisterTest<TransitionWalkTest> s_registered("asan");

#include "TransitionWalkTest.moc"
