#pragma once

#include "EffectTimeline.h"
#include "QTransitionBridgeChunk.h"

#include <random>

class QTLTransitionEventFilter;
class QTLTransitionManager;

/// Makes, finds and describes the transitions of a timeline, and edits them at random. Seconds.
class TransitionEdits
{
public:
    explicit TransitionEdits(EffectTimeline &host);

    /// One step. `duration` is that of each side; a `shared` bridge reaches into the neighbour.
    QTransitionBridgeChunk *add(QMediaBlockChunk *block, bool head, double duration, bool shared,
                                const QString &name = "bridge");
    std::vector<QTransitionBridgeChunk *> bridges() const;
    /// The bridges by their places, as "a 0.5|0.5 b, b 1|, |2 c".
    QString layout() const;
    /// What is wrong with the links between blocks, transitions and bridges, or left of a gesture.
    QString faults() const;

    /// One edit of transitions, by mouse, drop, key or call. It is one step, or changes nothing.
    void editTransitions(std::mt19937 &random);
    /// The same for the moves, trims, splits, pastes and deletes of blocks.
    void editBlocks(std::mt19937 &random);

    QTLTransitionEventFilter &filter;
    QTLTransitionManager &manager;

private:
    void dragTransition(QTransitionBridgeChunk *bridge, std::mt19937 &random);
    void dragBlocks(QMediaBlockChunk *block, std::mt19937 &random);

    EffectTimeline &m_host;
    int m_dropped = 0;
};
