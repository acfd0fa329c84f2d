#include "QSubtitleProCommands.h"

#include "QSubtitleProEditorView.h"
#include "QVXTimeLineWgt.h"

QSubtitleProCommands::QSubtitleProCommands(QSubtitleProEditorView *view, QVXTimeLineWgt *timeline,
                                           QMediaBlockChunk *block,
                                           const QBaseSubtitleInfo &oldLine,
                                           const SubtitlePro &newPro, QUndoCommand *parent)
    : QBaseUndoCommands(parent)
    , m_editorView(view)
    , m_timeLineWgt(timeline)
    , m_place(mediaInfo(timeline, block))
    , m_oldLine(oldLine)
    , m_newPro(newPro)
{
}

void QSubtitleProCommands::redo()
{
    if (m_editorView && canRedo())
        m_editorView->setCurSubtitlePro(findMedia(m_timeLineWgt, m_place), m_newPro);
}

void QSubtitleProCommands::undo()
{
    if (m_editorView)
        m_editorView->restoreSubtitleLine(findMedia(m_timeLineWgt, m_place), m_oldLine);
}
