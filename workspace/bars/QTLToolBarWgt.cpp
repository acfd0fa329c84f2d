#include "QTLToolBarWgt.h"

#include "ProductColors.h"
#include "QVXBaseButton.h"
#include "QVXBaseSlider.h"
#include "QVXProjectPath.h"

#include <QPainter>

QTLToolBarWgt::QTLToolBarWgt(QWidget *parent)
    : QVXWidget(parent)
    , m_fit(new QVXBaseButton(this))
    , m_scale(new QVXBaseSlider(this))
    , m_zoomIn(new QVXBaseButton(this))
    , m_zoomOut(new QVXBaseButton(this))
    , m_split(new QVXBaseButton(this))
    , m_newSubtitle(new QVXBaseButton(this))
    , m_delete(new QVXBaseButton(this))
    , m_undo(new QVXBaseButton(this))
    , m_redo(new QVXBaseButton(this))
{
    InitBtn();
    InitCtrl();
    setBackgrounColor(ProductColors::kBar);
}

void QTLToolBarWgt::InitBtn()
{
    m_undo->setEnabled(false);
    m_redo->setEnabled(false);

    const QString folder = QVXProjectPath::getResourcePath("image/Toolbar/");
    m_fit->setButtonImage(folder + "btn_zoomFit.png", true);
    m_zoomIn->setButtonImage(folder + "btn_add.png", true);
    m_zoomOut->setButtonImage(folder + "btn_reduce.png", true);
    m_split->setButtonImage(folder + "btn_split.png", true);
    m_newSubtitle->setButtonImage(folder + "btn_newBlock.png", true);
    m_delete->setButtonImage(folder + "btn_delete.png", true);
    m_undo->setButtonImage(folder + "btn_undo.png", true);
    m_redo->setButtonImage(folder + "btn_redo.png", true);

    m_scale->setProgressPolicy(1);
    m_scale->setTopImage(folder + "slider_fit_top.png");
    m_scale->setBottomImage(folder + "slider_fit_bottom.png");
    m_scale->setBtnImage(folder + "slider_fit_btn.png");
    m_scale->setOffset(5, 10);
    m_scale->setFormat(QString());
    m_scale->setRange(0, 745);
    m_scale->setValue(0);
    m_scale->resize(70, 20);
    retranslateUi();
}

void QTLToolBarWgt::InitCtrl()
{
    const auto forward = [this](QVXBaseButton *button, void (QTLToolBarWgt::*signal)()) {
        connect(button, &QVXBaseButton::clicked, this, signal);
    };
    forward(m_fit, &QTLToolBarWgt::emitOnBtnFitTL);
    forward(m_zoomIn, &QTLToolBarWgt::emitOnBtnAddScale);
    forward(m_zoomOut, &QTLToolBarWgt::emitOnBtnSubScale);
    forward(m_split, &QTLToolBarWgt::emitOnBtnCutAPart);
    forward(m_newSubtitle, &QTLToolBarWgt::emitOnBtnNewBlock);
    forward(m_delete, &QTLToolBarWgt::emitOnBtnDeleteBlock);
    forward(m_undo, &QTLToolBarWgt::emitOnBtnUndo);
    forward(m_redo, &QTLToolBarWgt::emitOnBtnRedo);
    connect(m_scale, &QVXBaseSlider::valueChanged, this, &QTLToolBarWgt::emitSliderChangeScale);
}

void QTLToolBarWgt::retranslateUi()
{
    m_fit->setToolTip(tr("Zoom To Fit"));
    m_zoomIn->setToolTip(tr("Zoom In"));
    m_zoomOut->setToolTip(tr("Zoom Out"));
    m_split->setToolTip(tr("Split"));
    m_newSubtitle->setToolTip(tr("Create New Subtitle"));
    m_delete->setToolTip(tr("Delete"));
    m_undo->setToolTip(tr("Undo"));
    m_redo->setToolTip(tr("Redo"));
}

void QTLToolBarWgt::setUndoEnable(bool enable)
{
    m_undo->setEnabled(enable);
}

void QTLToolBarWgt::setRedoEnable(bool enable)
{
    m_redo->setEnabled(enable);
}

void QTLToolBarWgt::setOpareteEnabled(bool enable)
{
    for (QWidget *control :
         std::initializer_list<QWidget *>{m_fit, m_scale, m_zoomIn, m_zoomOut, m_split, m_delete})
        control->setEnabled(enable);
    if (!enable) {
        setUndoEnable(false);
        setRedoEnable(false);
    }
}

void QTLToolBarWgt::resetControlLocation()
{
    const auto place = [this](QWidget *control, int left) {
        control->move(left, height() / 2 - control->height() / 2);
    };
    const auto after = [](const QWidget *control, int gap) {
        return control->x() + control->width() + gap;
    };
    place(m_undo, 20);
    place(m_redo, after(m_undo, 19));
    place(m_delete, after(m_redo, 40));
    place(m_newSubtitle, after(m_delete, 19));
    place(m_split, after(m_newSubtitle, 19));

    place(m_zoomIn, width() - 20 - m_zoomIn->width());
    place(m_scale, m_zoomIn->x() - 3 - m_scale->width());
    place(m_zoomOut, m_scale->x() - 5 - m_zoomOut->width());
    place(m_fit, m_zoomOut->x() - 25 - m_fit->width());
}

void QTLToolBarWgt::paintEvent(QPaintEvent *event)
{
    QVXWidget::paintEvent(event);
    constexpr int kRuleHeight = 22;
    const QRect redo = m_redo->geometry();
    QPainter painter(this);
    painter.fillRect(redo.x() + redo.width() + 19, redo.y() + (redo.height() - kRuleHeight) / 2, 1,
                     kRuleHeight, ProductColors::kRule);
    painter.fillRect(0, height() - 1, width(), 1, ProductColors::kRule);
}
