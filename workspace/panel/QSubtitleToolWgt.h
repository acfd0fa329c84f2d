#pragma once

#include "QVXWidget.h"

class QSubtitleProEditorCtrl;
class QVXBaseButton;

/// The strip below the property editor. Its buttons only tell the controller of their clicks.
class QSubtitleToolWgt : public QVXWidget
{
    Q_OBJECT

public:
    explicit QSubtitleToolWgt(QWidget *parent = nullptr);

    void setSubtitleProEditorCtrl(QSubtitleProEditorCtrl *ctrl);

public slots:
    /// The range of the editor's scroll bar: a line separates the strip while there is one.
    void OnSliderChanged(int min, int max);

protected:
    void paintEvent(QPaintEvent *event) override;
    void resetControlLocation() override;

private:
    void InitButtons();
    void retranslateUi();

    QVXBaseButton *m_btnPrevious;
    QVXBaseButton *m_btnNext;
    QVXBaseButton *m_btnApplyAll;
    QVXBaseButton *m_btnReset;
    bool m_bShowLine = false;
};
