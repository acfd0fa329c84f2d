#pragma once

#include "VXTLBaseMediaSignCommand.h"

/// A key frame was moved from one media time to another.
class VXTLKeyframeTimeChangeCommand : public VXTLBaseMediaSignCommand
{
public:
    VXTLKeyframeTimeChangeCommand(QVXTimeLineWgt *timeline, const QMediaBlockChunk *block,
                                  qint64 from, qint64 to, QUndoCommand *parent);

    void undo() override;
    void redo() override;

private:
    void move(qint64 from, qint64 to) const;

    qint64 m_from;
    qint64 m_to;
};
