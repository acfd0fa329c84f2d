#pragma once

#include "PolicySupport.h"
#include "TLMediaTransInfo.h"

#include <QList>

class QTLMediaChunk;
class QTransitionBlockChunk;
class QTreeNode;

/// The transitions at the head and the tail of one block. They belong to the transition manager.
class QTLTransitionController
{
public:
    explicit QTLTransitionController(QTLMediaChunk *parent);

    void setSupportTransition(TL::PolicySupport policy);
    TL::PolicySupport getSupportTransition() const;
    bool isSupportTransition() const;

    /// Ignored when the block takes no transitions.
    void setTransition(QTransitionBlockChunk *transition, bool head);
    /// For one that the block had before, whatever it takes now.
    void restoreTransition(QTransitionBlockChunk *transition, bool head);
    QTransitionBlockChunk *getTransition(bool head) const;
    void removeTransition(bool head);
    void getTransitionList(QList<QTransitionBlockChunk *> &list) const;

    /// Previews of a transition dragged over the block; not owned.
    void setDragTransition(QTransitionBlockChunk *transition, bool head);
    QTransitionBlockChunk *getDragTransition(bool head) const;

    /// Transitions hang in the two slots, not in a node of their own: always null.
    QTreeNode *getTransitionChunks() const;
    void addTsItem(QTreeNode *) {}
    void removeItem(QTreeNode *) {}
    void releaseDatas() {}

    int tempTransInfoCount() const;
    /// Keeps one record for each side; ignores transitions of a millisecond or less.
    void addTempTransInfo(const TLMediaTransInfo &info);
    void getTempTransInfoList(QList<TLMediaTransInfo> &list) const;
    bool getTempTransInfo(TLMediaTransInfo &info, bool head) const;
    bool removeTempTransInfo(bool head);
    void clearTempTransInfo();

private:
    Q_DISABLE_COPY(QTLTransitionController)

    QTLMediaChunk *m_parent;
    QTransitionBlockChunk *m_head = nullptr;
    QTransitionBlockChunk *m_tail = nullptr;
    QTransitionBlockChunk *m_dragHead = nullptr;
    QTransitionBlockChunk *m_dragTail = nullptr;
    QList<TLMediaTransInfo> m_tempInfos;
    TL::PolicySupport m_support = TL::SupportByMediaType;
};
