#include "QGestrueUndoCommans.h"

#include "QGestureSubject.h"

QGestrueUndoCommans::QGestrueUndoCommans(QGestureSubject *subject, const GestureItem &newItem,
                                         const GestureItem &oldItem, bool bUseAlign,
                                         QUndoCommand *parent)
    : QBaseGestrueUndoCommans(parent)
{
    if (!subject || !newItem.block || newItem.block != oldItem.block)
        return;
    m_subject = subject;
    m_place = mediaInfo(subject->timelineWgt(), newItem.block);
    m_newItem = newItem;
    m_oldItem = oldItem;
    m_bUseAlign = bUseAlign;
    setMergeWithType(QStringLiteral("QGestrueUndoCommans"));
    setText(oldItem.keyframe ? QStringLiteral("QGestrue Undo Commans keyframe")
                             : QStringLiteral("QGestrue Undo Commans"));
}

void QGestrueUndoCommans::undo()
{
    apply(m_oldItem, m_bUseAlign);
}

void QGestrueUndoCommans::redo()
{
    if (canRedo())
        apply(m_newItem, false);
}

void QGestrueUndoCommans::apply(GestureItem item, bool useAlign) const
{
    if (!m_subject)
        return;
    item.block = findMedia(m_subject->timelineWgt(), m_place);
    if (item.block)
        m_subject->updateSubject(item, useAlign);
}

int QGestrueUndoCommans::id() const
{
    return 1;
}

bool QGestrueUndoCommans::mergeWith(const QUndoCommand *other)
{
    const auto *newer = dynamic_cast<const QGestrueUndoCommans *>(other);
    if (!newer || getTimeMsecId() < 0 || newer->getTimeMsecId() != getTimeMsecId() ||
        newer->mergeWithType() != mergeWithType() || newer->m_place.identity != m_place.identity)
        return false;
    m_newItem = newer->m_newItem;
    return true;
}
