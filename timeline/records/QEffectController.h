#pragma once

#include <QtGlobal>

#include <memory>
#include <vector>

class QEffectHeadTailChunk;
class QMediaBlockChunk;
class QTreeNode;

/// The head and tail effects of one block. Owns every effect below its root; an effect taken out
/// again belongs to the caller.
class QEffectController
{
public:
    QEffectController();
    virtual ~QEffectController();

    /// Takes copies of the other block's head and tail.
    virtual void copyEffectCtrlData(QEffectController &source);

    void setMediaChunk(QMediaBlockChunk *chunk);
    QMediaBlockChunk *getMediaChunk() const;

    /// False for blocks of pure audio and without a block.
    bool isSupportHeadTail() const;

    /// While set, the effects do not count towards the block's minimum duration.
    void setRatioChangeEnable(bool on);
    bool getRatioChangeEnable() const;

    bool isEmpty() const;
    /// Null until the first effect is added.
    QTreeNode *getEffectChunks() const;
    void addEffestItem(QTreeNode *item);
    void removeEffectItem(QTreeNode *item);

    /// Sets the duration of the head or tail, in microseconds, and makes it when there is none.
    /// Null when the block takes none.
    QEffectHeadTailChunk *addHeadTailHead(qint64 duration);
    QEffectHeadTailChunk *addHeadTailLast(qint64 duration);
    /// Takes over `chunk` as head or tail, by its own flag; the one before it goes to the caller.
    void addHeadTailChunk(QEffectHeadTailChunk *chunk);
    /// These two take the item out but still answer with it in `getHeadTail`.
    void removeHeadTailHead();
    void removeHeadTailLast();
    void removeHeadTailChunk(QEffectHeadTailChunk *chunk);

    QEffectHeadTailChunk *getHeadTail(bool head) const;
    void getHeadTailList(std::vector<QEffectHeadTailChunk *> &list) const;

    /// Durations from the percentages of the block's length, and the other way round.
    bool syncEffectRatioToTime();
    bool syncEffectTimeToRatio();

    /// The preview shown while an effect is dragged over the block; not owned.
    void setDragHeadTailChunk(QEffectHeadTailChunk *chunk, bool head);
    QEffectHeadTailChunk *getDragHeadTailChunk(bool head) const;

    void releaseDatas();

private:
    Q_DISABLE_COPY(QEffectController)

    QEffectHeadTailChunk *&slot(bool head);
    QEffectHeadTailChunk *addHeadTail(bool head, qint64 duration);

    QMediaBlockChunk *m_mediaChunk = nullptr;
    QEffectHeadTailChunk *m_head = nullptr;
    QEffectHeadTailChunk *m_tail = nullptr;
    std::unique_ptr<QTreeNode> m_effectRoot;
    QEffectHeadTailChunk *m_dragHead = nullptr;
    QEffectHeadTailChunk *m_dragTail = nullptr;
    bool m_ratioChangeEnable = false;
};
