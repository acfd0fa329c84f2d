#pragma once

#include "QBaseSubtitleInfo.h"
#include "QBaseUndoCommands.h"
#include "SubtitlePro.h"

#include <QPointer>

class QSubtitleProEditorView;

/// One finished edit in the property panel.
class QSubtitleProCommands : public QBaseUndoCommands
{
public:
    /// A step that changes nothing.
    explicit QSubtitleProCommands(QUndoCommand *parent)
        : QBaseUndoCommands(parent)
    {
    }
    /// The old line is kept whole: `SubtitlePro` has one opacity for text, outline and shadow and
    /// no place on the picture, and undo gives back exactly what was there.
    QSubtitleProCommands(QSubtitleProEditorView *view, QVXTimeLineWgt *timeline,
                         QMediaBlockChunk *block, const QBaseSubtitleInfo &oldLine,
                         const SubtitlePro &newPro, QUndoCommand *parent = nullptr);

    void redo() override;
    void undo() override;

private:
    QPointer<QSubtitleProEditorView> m_editorView;
    QPointer<QVXTimeLineWgt> m_timeLineWgt;
    VXTLMediaChunkInfo m_place;
    QBaseSubtitleInfo m_oldLine;
    SubtitlePro m_newPro;
};
