#pragma once

#include <QObject>
#include <QPointer>
#include <QVariant>

#include <vector>

class IBaseChunk;
class QEffectHeadTailChunk;
class QMediaBlockChunk;
class QVXTLUndoManager;
class QVXTimeLineWgt;

/// Adds, deletes and resizes the head and tail effects of blocks and announces it. Adding and
/// deleting are recorded while an undo bracket is open. The first manager made is known to the
/// whole program as long as it lives. GUI thread.
class QTLHeadTailManager : public QObject
{
    Q_OBJECT

public:
    explicit QTLHeadTailManager(QObject *parent = nullptr);
    ~QTLHeadTailManager() override;

    static QTLHeadTailManager *getHeadTailManger();
    static void setHeadTailManager(QTLHeadTailManager *manager);

    void setUndoManager(QVXTLUndoManager *manager);
    QVXTLUndoManager *undoManager() const;
    void setTimelineWgt(QVXTimeLineWgt *timeline);

    /// A head without a block; belongs to the caller until it is added.
    QEffectHeadTailChunk *createHeadTailChunk();
    /// Replaces the effect on that side. False when the block takes none, and for an effect that
    /// already lies on another block; it stays whose it was then.
    bool addHeadTail(QMediaBlockChunk *block, QEffectHeadTailChunk *effect);
    /// The block whose head or tail the effect is, else null. A drag preview only names one.
    static QMediaBlockChunk *blockOf(const QEffectHeadTailChunk *effect);
    void deleteHeadTail(QEffectHeadTailChunk *effect);
    void deleteSelectTransChunk();
    /// Leaves the percentage as it is.
    void changeHeadTailDuration(QEffectHeadTailChunk *effect, qint64 duration);

    // Over the visible tracks.
    int getHeadTailSelectCount() const;
    void getHeadTailSelectList(std::vector<IBaseChunk *> &list) const;
    void headTailCheckStateChanged();

    /// Lets the application replace the data that a copy will carry.
    void copyEffectChunkData(QEffectHeadTailChunk *effect, QVariant &payload);

public slots:
    void headTailkMoveOperated(QEffectHeadTailChunk *headTailChunk);

signals:
    void emitHeadTailSelectChange();
    void emitAddedHeadTail(QEffectHeadTailChunk *headTailChunk);
    void emitDeleteHeadTail(QEffectHeadTailChunk *headTailChunk);
    void emitHeadTailDurtionChange(QEffectHeadTailChunk *headTailChunk);
    void emitHeadTailCopyData(QEffectHeadTailChunk *headTailChunk, QVariant &va);

private:
    QPointer<QVXTLUndoManager> m_undoManager;
    QPointer<QVXTimeLineWgt> m_timeline;
};
