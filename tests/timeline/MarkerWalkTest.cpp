#include "MarkerEdits.h"
#include "MediaWalk.h"
#include "QTrackView.h"
#include "RegisterTest.h"
#include "Seeds.h"

#include <QTest>

/// Random edits of markers, key frames and their blocks, undone and redone in full.
class MarkerWalkTest : public QObject
{
    Q_OBJECT

private slots:
    void walk_data();
    void walk();
};

void MarkerWalkTest::walk_data()
{
    addSeeds(24);
}

void MarkerWalkTest::walk()
{
    QFETCH(unsigned int, seed);
    EffectTimeline host;
    host.view()->setBlockMagnetEable(seed % 2 == 0);
    const auto edit = [](EffectTimeline &timeline, std::mt19937 &random) {
        MediaWalk::below(random, 5) < 2 ? MarkerEdits::editMarkers(timeline, random)
                                        : MarkerEdits::editKeyframes(timeline, random);
    };
    QCOMPARE(MediaWalk::run(host, seed, edit), QString());
}

static const RegisterTest<MarkerWalkTest> s_registered("asan");

#include "MarkerWalkTest.moc"
