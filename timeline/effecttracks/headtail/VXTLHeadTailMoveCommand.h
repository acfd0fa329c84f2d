#pragma once

#include "HeadTailPlace.h"
#include "VXTLBaseMediaCommand.h"

#include <vector>

/// Head and tail effects that a gesture resized. Those with the same gesture id merge into one.
class VXTLHeadTailMoveCommand : public VXTLBaseMediaCommand
{
public:
    VXTLHeadTailMoveCommand(QVXTimeLineWgt *timeline,
                            const std::vector<QEffectHeadTailChunk *> &effects,
                            unsigned int gestureId, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;
    int id() const override;
    bool mergeWith(const QUndoCommand *other) override;

private:
    struct Resize
    {
        HeadTailPlace place;
        int check;
        qint64 pressDuration;
        qint64 duration;
    };

    void resize(bool forward) const;

    std::vector<Resize> m_resizes;
    int m_gestureId;
};
