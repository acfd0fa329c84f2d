#pragma once

#include <QtGlobal>

#include <vector>

class QMediaBlockChunk;
class QTLTransitionEventFilter;
class QTLTransitionManager;
class QTransitionBlockChunk;
class QTransitionBridgeChunk;
class QVXTLUndoManager;
class QVXTimeLineWgt;
struct TLMediaTransInfo;

/// Takes the transitions of blocks along when these are pasted or split. Durations in microseconds.
class BlockTransitions
{
public:
    explicit BlockTransitions(QVXTimeLineWgt &timeline);

    /// Notes the transitions of `copy`, from which `block` was pasted.
    void addPasted(QMediaBlockChunk *block, const QMediaBlockChunk *copy);
    /// Once all blocks are in place, joins those that had a transition between them.
    void joinPasted();

    /// `right` was cut off `left`. `moving` is the copy of a dragged block that caused it, or null.
    void divide(QMediaBlockChunk *left, QMediaBlockChunk *right, const QMediaBlockChunk *moving);

private:
    struct Pasted
    {
        QMediaBlockChunk *block;
        const QMediaBlockChunk *copy;
    };

    void joinToNothing(QMediaBlockChunk *block, const TLMediaTransInfo &info,
                       QTransitionBridgeChunk *source);
    void joinToPrevious(QMediaBlockChunk *block, const TLMediaTransInfo &info,
                        QTransitionBridgeChunk *source);
    void changeDuration(QTransitionBlockChunk *transition, qint64 duration);
    void moveTail(QTransitionBlockChunk *tail, QMediaBlockChunk *right);

    QVXTimeLineWgt &m_timeline;
    QTLTransitionEventFilter &m_filter;
    QTLTransitionManager &m_manager;
    QVXTLUndoManager *m_undoManager;
    std::vector<Pasted> m_pasted;
};
