#pragma once

#include "QBaseSubtitleInfo.h"
#include "QBaseUndoCommands.h"

#include <QPointer>

#include <vector>

/// Lines take over one style. The old lines are kept whole: the places and sizes of their texts
/// need not be measured again.
class LineStyleCommand : public QBaseUndoCommands
{
public:
    LineStyleCommand(QVXTimeLineWgt *timeline, const std::vector<QMediaBlockChunk *> &blocks,
                     const QBaseSubtitleInfo &style);

    /// To be called before the push. False when all lines look as they did.
    bool apply() const;

    void undo() override;
    void redo() override;

private:
    struct Line
    {
        VXTLMediaChunkInfo place;
        QBaseSubtitleInfo before;
    };

    QPointer<QVXTimeLineWgt> m_timeline;
    std::vector<Line> m_lines;
    QBaseSubtitleInfo m_style;
};
