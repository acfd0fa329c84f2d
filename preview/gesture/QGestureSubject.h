#pragma once

#include "HeldGesture.h"
#include "QBaseGestureSubject.h"

#include <QPointer>
#include <QTimer>

class QTLPlayManager;
class QVXTLUndoManager;
class QVXTimeLineWgt;

/// The subtitle blocks of the timeline as boxes on the picture. A box stands around the text of its
/// line as it is drawn; moving it moves the line, resizing it changes the size of the font. Each
/// gesture becomes one undo step, and so do arrow keys that follow each other on one line.
///
/// Blocks are only touched while they lie on the timeline. GUI thread only.
class QGestureSubject : public QBaseGestureSubject
{
    Q_OBJECT

public:
    explicit QGestureSubject(QObject *parent = nullptr);

    // None is owned; each is set once.
    void setPlayManager(QTLPlayManager *manager);
    void setTimeline(QVXTimeLineWgt *timeline);
    void setUndoManager(QVXTLUndoManager *manager);
    QVXTimeLineWgt *timelineWgt() const;

    /// Fills in the box of the block's subtitle line. False, and nothing changed, for null and for
    /// a block without a line. Fields that a line does not have keep their values.
    static bool getGestureInfo(GestureItem &item, QMediaBlockChunk *block);

    int getVideoWidth() override;
    int getVideoHeight() override;
    bool getPlayTimeItem(QList<GestureItem> &list) override;
    bool getAllItem(QList<GestureItem> &list) override;
    bool setSelectItem(GestureItem item) override;
    bool setAllItemUnselect() override;
    bool updateItem(GestureItem item) override;
    bool deleteSelected() override;
    bool endUpdataItem() override;

    /// Gives the line place and size of its box. It stands there from now on, or, with `useAlign`,
    /// where its alignment puts it.
    bool refreshGestureItem(GestureItem &item, bool useAlign = false);
    /// Records the edit that led to `item`.
    void updataCommands(GestureItem item);
    /// For undo and redo: the same as `refreshGestureItem`, and shows it.
    void updateSubject(GestureItem &item, bool bUseAlign);

public slots:
    void blockSelectChange();

signals:
    /// The user has moved the selected line or, with `bscale`, changed its size.
    void emitGestureChange(bool bscale);
    /// Such an edit was undone or redone, in whatever line. `bUseAlign`: the line is placed by its
    /// alignment again.
    void emitRefreshOpsitionUi(bool bUseAlign);

private:
    template <class Wanted>
    bool collectItems(QList<GestureItem> &list, Wanted isWanted) const;
    QList<QMediaBlockChunk *> selectedBlocks() const;
    bool isEditable(const QMediaBlockChunk *block) const;
    void beginGesture(const GestureItem &item, qint64 operateId);
    bool beginNudge(QMediaBlockChunk *block);
    void fitToText(GestureItem &item) const;
    void blockDeleted(QMediaBlockChunk *block, bool forGood);
    void forgetBlocks();
    void refreshShownBoxes();

    QPointer<QTLPlayManager> m_playManager;
    QPointer<QVXTimeLineWgt> m_timeline;
    QPointer<QVXTLUndoManager> m_undoManager;

    // The gesture in progress; without a block there is none.
    GestureItem m_pressItem;  // as it was before
    bool m_pressUseAlign = false;
    qint64 m_operateId = -1;
    HeldGesture m_held;  // only that of the mouse

    // Arrow keys are gestures without a press. Those on one line share their id and merge.
    quint64 m_nudgedBlock = 0;  // identity
    qint64 m_nudgeId = -1;

    /// Lines make way for each other: selected boxes follow what happens to others, a moment later
    /// and once for many changes.
    QTimer m_refreshTimer;
};
