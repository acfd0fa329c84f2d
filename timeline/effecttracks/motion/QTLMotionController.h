#pragma once

#include "PolicySupport.h"
#include "QTLEffectAcceptTypeMgr.h"

#include <memory>

class QMotionBlockChunk;
class QTLMediaChunk;
class QTreeNode;

/// The motions of one block, in order. The list is the controller's; the motions in it are deleted
/// by the motion manager.
class QTLMotionController
{
public:
    /// State of the button that the painter draws on the block.
    enum ButtonState {
        ButtonNormal = 0,
        ButtonHovered = 1,
        ButtonPressed = 2,
    };

    explicit QTLMotionController(QTLMediaChunk *parent);
    virtual ~QTLMotionController();

    /// Copies nothing: policy, accepted types and motions are copied by those who copy the block.
    virtual void copyMotionCtrlData(QTLMotionController &source);

    void setSupportMotion(TL::PolicySupport policy);
    TL::PolicySupport getSupportMotion() const;
    bool isSupportMotion() const;

    void addMotion(QMotionBlockChunk *motion);
    /// Appends when `index` lies outside the list.
    void insertMotion(QMotionBlockChunk *motion, int index);
    void removeMotion(QMotionBlockChunk *motion);
    QMotionBlockChunk *indexAt(int index) const;
    int indexOf(QMotionBlockChunk *motion) const;
    int count() const;
    void clear();

    /// The block has motions that are not built in.
    bool isShowEditBtn() const;
    /// Null until the first motion is added.
    QTreeNode *motionNotes() const;
    QTLEffectAcceptTypeMgr *effectAccepteTypeMgr();
    void setBtnState(int state);
    int getBtnState() const;

private:
    Q_DISABLE_COPY(QTLMotionController)

    QTLMediaChunk *m_parent;
    std::unique_ptr<QTreeNode> m_motions;
    int m_buttonState = ButtonNormal;
    TL::PolicySupport m_support = TL::SupportByMediaType;
    QTLEffectAcceptTypeMgr m_acceptTypes;
};
