#pragma once

#include "QTrackItemChunk.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"
#include "VXTLBaseUndoCommand.h"

#include <QPointer>

/// Base of the commands that change one value of a track. They are made before the change and find
/// the track again by its source row; without a track they do nothing.
template <class Value>
class TrackValueCommand : public VXTLBaseUndoCommand
{
public:
    TrackValueCommand(QVXTimeLineWgt *timeline, const QTrackItemChunk *track, Value before,
                      Value after, QUndoCommand *parent)
        : VXTLBaseUndoCommand(parent)
        , m_timeline(track ? timeline : nullptr)
        , m_row(TimelineAccess::rowOf(m_timeline, track))
        , m_before(std::move(before))
        , m_after(std::move(after))
    {
    }

    void undo() override { applyTo(m_before); }
    void redo() override
    {
        if (canRedo())
            applyTo(m_after);
    }

protected:
    virtual void apply(QVXTimeLineWgt &timeline, QTrackItemChunk &track, const Value &value) = 0;

    int row() const { return m_row; }
    const Value &before() const { return m_before; }

private:
    void applyTo(const Value &value)
    {
        if (QTrackItemChunk *track = TimelineAccess::trackAt(m_timeline, m_row))
            apply(*m_timeline, *track, value);
    }

    QPointer<QVXTimeLineWgt> m_timeline;
    int m_row;
    Value m_before;
    Value m_after;
};
