#include "BlockEffects.h"
#include "MarkerEdits.h"
#include "MediaWalk.h"
#include "QMediaBlockChunk.h"
#include "QTLPlayControl.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RegisterTest.h"
#include "Seeds.h"
#include "TransitionEdits.h"
#include "UndoPause.h"

#include <QLoggingCategory>
#include <QTest>

namespace {

using MediaWalk::below;

constexpr int kFewestBlocks = 4;

/// Touching blocks, so that there is room for bridges, of every kind that takes effects.
void addBlocks(EffectTimeline &host)
{
    for (int i = 0; i < 3; ++i)
        host.addBlock(MediaVideo, 1, 3 * i, 3, QString("video %1").arg(i), i % 2, i);
    host.addBlock(MediaPhoto, 2, 1, 2, "photo");
    host.addBlock(MediaAudio, 3, 2, 4, "audio", 1, 1);
}

/// Edits that take several blocks at once, from all tracks.
void editSeveral(EffectTimeline &host, std::mt19937 &random)
{
    QMediaBlockChunk *held = MediaWalk::anyBlock(host, random);
    if (!held)
        return;
    std::vector<QMediaBlockChunk *> chosen;
    for (QMediaBlockChunk *block : host.blocks()) {
        if (block == held || below(random, 2))
            chosen.push_back(block);
    }
    host.select(chosen);
    host.timeline.playControl()->setCurrentTime(MediaWalk::timeIn(*held, random), false);
    const QPoint grip(host.rectOf(held).center().x(), host.rectOf(held).top() + 22);
    const int kind = below(random, 6);
    if (kind < 2) {
        const int rows = below(random, 3) - 1;
        host.dragMouse(grip,
                       grip + QPoint(below(random, 400) - 200, rows * host.rectOf(held).height()));
    } else if (kind == 2) {
        host.view()->trimBlockChunkToPlayhead(below(random, 2));
    } else if (kind == 3) {
        host.view()->cutApartSelectChunk();
    } else if (host.blocks().size() < chosen.size() + kFewestBlocks) {
        host.view()->copyBlockChunk();
        host.view()->pasteBlockChunk();
    } else {
        kind == 4 ? host.deleteSelected() : host.rippleDeleteSelected();
    }
}

}  // namespace

/// Random edits of all effects at once among those of their blocks, undone and redone in full.
class AllEffectsWalkTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { QLoggingCategory::setFilterRules("default.debug=false"); }
    void walk_data();
    void walk();
};

void AllEffectsWalkTest::walk_data()
{
    addSeeds(80);
}

void AllEffectsWalkTest::walk()
{
    QFETCH(unsigned int, seed);
    EffectTimeline host;
    host.view()->setBlockMagnetEable(seed % 2 == 0);
    QMediaBlockChunk *combined = BlockEffects::addCombined(host, 2, 3, 9, "combined");
    if (seed % 7 == 0) {
        QVERIFY(host.timeline.setCombinedMediaEdit(combined));
    } else if (seed % 5 == 0) {
        QTrackItemChunk *track = host.track(1 + int(seed) / 5 % 3);
        track->setIsMainTrack(true);
        track->setMainTrackAttribute(2);  // kept packed
    } else if (seed % 3 == 0) {
        host.timeline.setFixedTimeLeght(host.us(14));
    }
    addBlocks(host);
    {
        const UndoPause pause(host.undo);
        host.view()->allMainTrackSort();
    }

    TransitionEdits transitions(host);
    const MediaWalk::Edit editTransitions = [&](EffectTimeline &, std::mt19937 &random) {
        transitions.editTransitions(random);
    };
    const MediaWalk::Edit editNeighbours = [&](EffectTimeline &, std::mt19937 &random) {
        transitions.editBlocks(random);
    };
    const std::vector<std::pair<int, MediaWalk::Edit>> shares{{8, editTransitions},
                                                              {8, MediaWalk::editSpeed},
                                                              {6, MediaWalk::editSound},
                                                              {3, MarkerEdits::editMarkers},
                                                              {3, MarkerEdits::editKeyframes},
                                                              {3, BlockEffects::editMotions},
                                                              {4, BlockEffects::editHeadTails},
                                                              {1, BlockEffects::editCombined},
                                                              {1, MediaWalk::useSplitButton},
                                                              {5, MediaWalk::editBlocks},
                                                              {5, editNeighbours},
                                                              {4, editSeveral},
                                                              {1, MediaWalk::editTracks},
                                                              {1, MediaWalk::dropVideo},
                                                              {2, MediaWalk::dropBlocks},
                                                              {1, MediaWalk::insertAtSpeed},
                                                              {1, MediaWalk::changePolicy}};
    std::vector<MediaWalk::Edit> edits;
    for (const auto &[share, edit] : shares)
        edits.insert(edits.end(), size_t(share), edit);
    const auto anyEdit = [&edits](EffectTimeline &timeline, std::mt19937 &random) {
        edits[random() % edits.size()](timeline, random);
    };
    QCOMPARE(MediaWalk::walk(host, seed, anyEdit), QString());
}

static const RegisterTest<AllEffectsWalkTest> s_registered("asan");

#include "AllEffectsWalkTest.moc"
