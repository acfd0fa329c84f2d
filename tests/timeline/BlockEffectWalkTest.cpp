#include "BlockEffects.h"
#include "MediaWalk.h"
#include "RegisterTest.h"
#include "Seeds.h"

#include <QTest>

/// Random edits of motions, head and tail effects and combined media among those of their blocks,
/// undone and redone in full.
class BlockEffectWalkTest : public QObject
{
    Q_OBJECT

private slots:
    void walk_data();
    void walk();
};

void BlockEffectWalkTest::walk_data()
{
    addSeeds(12);
}

void BlockEffectWalkTest::walk()
{
    QFETCH(unsigned int, seed);
    const bool inside = seed % 3 == 0;
    EffectTimeline host;
    QMediaBlockChunk *combined = BlockEffects::addCombined(host, 1, 7, 4, "combined");
    if (inside)
        QVERIFY(host.timeline.setCombinedMediaEdit(combined));
    const auto edit = [](EffectTimeline &timeline, std::mt19937 &random) {
        const int kind = MediaWalk::below(random, 9);
        if (kind < 4)
            BlockEffects::editMotions(timeline, random);
        else if (kind < 8)
            BlockEffects::editHeadTails(timeline, random);
        else
            BlockEffects::editCombined(timeline, random);
    };
    QCOMPARE(MediaWalk::run(host, seed, edit), QString());
}

static const RegisterTest<BlockEffectWalkTest> s_registered("asan");

#include "BlockEffectWalkTest.moc"
