#pragma once

#include "HeadTailPlace.h"
#include "VXTLBaseMediaCommand.h"

/// A head or tail effect was selected or deselected. Undo and redo deselect everything else.
class VXTLSetHeadTailCheckCommand : public VXTLBaseMediaCommand
{
public:
    VXTLSetHeadTailCheckCommand(QVXTimeLineWgt *timeline, QEffectHeadTailChunk *effect,
                                bool selected, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    void select(bool selected) const;

    HeadTailPlace m_place;
    bool m_selected;
};
