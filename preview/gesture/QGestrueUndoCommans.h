#pragma once

#include "GestureItem.h"
#include "QBaseGestrueUndoCommans.h"

#include <QPointer>

class QGestureSubject;

/// One gesture on the box of a line. Every step of it makes a command, and they merge.
class QGestrueUndoCommans : public QBaseGestrueUndoCommans
{
public:
    /// Both items are of one block, else the command does nothing. `bUseAlign`: before the gesture
    /// the line was placed by its alignment.
    QGestrueUndoCommans(QGestureSubject *subject, const GestureItem &newItem,
                        const GestureItem &oldItem, bool bUseAlign, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;
    int id() const override;
    bool mergeWith(const QUndoCommand *other) override;

private:
    void apply(GestureItem item, bool useAlign) const;

    QPointer<QGestureSubject> m_subject;
    VXTLMediaChunkInfo m_place;
    GestureItem m_newItem;  // their blocks may be gone
    GestureItem m_oldItem;
    bool m_bUseAlign = false;
};
