#include "QTLMotionController.h"

#include "QMotionBlockChunk.h"

QTLMotionController::QTLMotionController(QTLMediaChunk *parent)
    : m_parent(parent)
{
}

QTLMotionController::~QTLMotionController() = default;

void QTLMotionController::copyMotionCtrlData(QTLMotionController &) {}

void QTLMotionController::setSupportMotion(TL::PolicySupport policy)
{
    m_support = policy;
}

TL::PolicySupport QTLMotionController::getSupportMotion() const
{
    return m_support;
}

bool QTLMotionController::isSupportMotion() const
{
    return TL::isEffectSupported(m_support, m_parent);
}

void QTLMotionController::addMotion(QMotionBlockChunk *motion)
{
    insertMotion(motion, -1);
}

void QTLMotionController::insertMotion(QMotionBlockChunk *motion, int index)
{
    if (!motion)
        return;
    motion->setParentMediaChunk(m_parent);
    if (!m_motions)
        m_motions = std::make_unique<QTreeNode>();
    m_motions->insertChildren(motion, index);
}

void QTLMotionController::removeMotion(QMotionBlockChunk *motion)
{
    if (motion && m_motions)
        m_motions->removeChildNote(motion);
}

QMotionBlockChunk *QTLMotionController::indexAt(int index) const
{
    return m_motions && index >= 0
               ? static_cast<QMotionBlockChunk *>(m_motions->getChildren(unsigned(index)))
               : nullptr;
}

int QTLMotionController::indexOf(QMotionBlockChunk *motion) const
{
    return m_motions ? m_motions->indexOf(motion) : 0;
}

int QTLMotionController::count() const
{
    return m_motions ? m_motions->getChildrenCount() : 0;
}

void QTLMotionController::clear()
{
    if (m_motions)
        m_motions->removeAllchildren();
}

bool QTLMotionController::isShowEditBtn() const
{
    for (int i = 0; i < count(); ++i) {
        if (!indexAt(i)->getIsBuiltIn())
            return true;
    }
    return false;
}

QTreeNode *QTLMotionController::motionNotes() const
{
    return m_motions.get();
}

QTLEffectAcceptTypeMgr *QTLMotionController::effectAccepteTypeMgr()
{
    return &m_acceptTypes;
}

void QTLMotionController::setBtnState(int state)
{
    m_buttonState = state;
}

int QTLMotionController::getBtnState() const
{
    return m_buttonState;
}
