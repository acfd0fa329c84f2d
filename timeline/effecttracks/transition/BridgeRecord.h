#pragma once

#include "TransitionRecord.h"

#include <QPointer>

#include <initializer_list>
#include <memory>

class QTransitionBridgeChunk;

/// A copy of a bridge and records of its sides, from which it can be made again and by which it is
/// found, as a whole or side by side. Nothing that it does is recorded, and it leaves no bridge
/// without sides. Without a timeline or a bridge it does nothing.
class BridgeRecord
{
public:
    /// `newSide` is about to be linked to the bridge and counts as a part of it.
    BridgeRecord(QVXTimeLineWgt *timeline, QTransitionBridgeChunk *bridge,
                 const QTransitionBlockChunk *newSide = nullptr);
    ~BridgeRecord();

    /// The blocks of the bridge came apart: expects the one that moved where it touched the other.
    void expectBlocksTogether(const QTransitionBridgeChunk &bridge);

    void rebuild() const;
    void tearDown() const;

    // One side. With `select` the bridge becomes all that is selected, else it is deselected.
    /// Joins the bridge of the other side; without one it gets a new bridge.
    void putOn(bool head, bool select) const;
    /// The bridge goes with its only side.
    void takeOff(bool head, bool select) const;
    /// Gives a side its recorded duration.
    void restoreDuration(bool head) const;

private:
    Q_DISABLE_COPY(BridgeRecord)

    const TransitionRecord &side(bool head) const { return head ? m_right : m_left; }
    QTransitionBridgeChunk *listBridge(std::initializer_list<QTransitionBlockChunk *> sides) const;
    void setSelected(QTransitionBridgeChunk *bridge, bool select) const;

    QPointer<QVXTimeLineWgt> m_timeline;
    TransitionRecord m_left;
    TransitionRecord m_right;
    std::unique_ptr<QTransitionBridgeChunk> m_copy;
};
