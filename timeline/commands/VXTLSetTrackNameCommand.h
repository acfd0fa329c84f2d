#pragma once

#include "VXTLBaseUndoCommand.h"

#include <QPointer>

#include <string>

class QTrackItemChunk;
class QVXTimeLineWgt;

/// A track is about to get another name.
class VXTLSetTrackNameCommand : public VXTLBaseUndoCommand
{
public:
    VXTLSetTrackNameCommand(QVXTimeLineWgt *timeline, QTrackItemChunk *track, const QString &name,
                            QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    void apply(const std::string &name) const;

    QPointer<QVXTimeLineWgt> m_timeline;
    int m_row = -1;
    std::string m_before;
    std::string m_after;
};
