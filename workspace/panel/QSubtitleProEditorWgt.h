#pragma once

#include "QVXWidget.h"

class QSubtitleProEditorCtrl;
class QSubtitleProEditorView;
class QSubtitleToolWgt;
class QVXScrollAreaWgt;

/// The property panel at the right of the workspace: the scrolling editor and a strip of buttons.
class QSubtitleProEditorWgt : public QVXWidget
{
    Q_OBJECT

public:
    explicit QSubtitleProEditorWgt(QWidget *parent = nullptr);
    ~QSubtitleProEditorWgt() override;

    void setSubtitleProEditorCtrl(QSubtitleProEditorCtrl *ctrl);
    QSubtitleProEditorView *SubtitleProView() const { return m_proView; }
    QSubtitleToolWgt *SubtitleToolWgt() const { return m_toolWgt; }

private:
    QVXScrollAreaWgt *m_scrollArea;
    QSubtitleProEditorView *m_proView;
    QSubtitleToolWgt *m_toolWgt;
};
