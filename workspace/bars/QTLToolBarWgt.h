#pragma once

#include "QVXWidget.h"

class QVXBaseButton;
class QVXBaseSlider;

/// Tools above the timeline. It only reports; the workspace acts and tells it what is possible.
class QTLToolBarWgt : public QVXWidget
{
    Q_OBJECT

public:
    explicit QTLToolBarWgt(QWidget *parent = nullptr);

    /// Zoom from 0, the widest view, to 745.
    QVXBaseSlider *SliderScale() const { return m_scale; }
    QVXBaseButton *BtnCutAPart() const { return m_split; }
    QVXBaseButton *BtnDeleteBlock() const { return m_delete; }
    QVXBaseButton *BtnNewSubtitle() const { return m_newSubtitle; }

    void setUndoEnable(bool enable);
    void setRedoEnable(bool enable);
    /// All but the button for a new subtitle. Undo and redo are only ever switched off here.
    void setOpareteEnabled(bool enable);

    void retranslateUi();
    void resetControlLocation() override;

signals:
    void emitOnBtnFitTL();
    /// Also after changes by code.
    void emitSliderChangeScale(double value);
    void emitOnBtnAddScale();
    void emitOnBtnSubScale();
    void emitOnBtnCutAPart();
    void emitOnBtnNewBlock();
    void emitOnBtnDeleteBlock();
    void emitOnBtnUndo();
    void emitOnBtnRedo();

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    void InitBtn();
    void InitCtrl();

    QVXBaseButton *m_fit;
    QVXBaseSlider *m_scale;
    QVXBaseButton *m_zoomIn;
    QVXBaseButton *m_zoomOut;
    QVXBaseButton *m_split;
    QVXBaseButton *m_newSubtitle;
    QVXBaseButton *m_delete;
    QVXBaseButton *m_undo;
    QVXBaseButton *m_redo;
};
