#include "QSubtitleToolWgt.h"

#include "PlaceBeside.h"
#include "QInitCtrlStyle.h"
#include "QSubtitleProEditorCtrl.h"
#include "QVXBaseButton.h"
#include "QVXProjectPath.h"

#include <QPainter>

QSubtitleToolWgt::QSubtitleToolWgt(QWidget *parent)
    : QVXWidget(parent)
    , m_btnPrevious(new QVXBaseButton(this))
    , m_btnNext(new QVXBaseButton(this))
    , m_btnApplyAll(new QVXBaseButton(this))
    , m_btnReset(new QVXBaseButton(this))
{
    setBackgrounColor(Qt::white);
    InitButtons();
    retranslateUi();
}

void QSubtitleToolWgt::InitButtons()
{
    const QString folder = QVXProjectPath::getResourcePath(QStringLiteral("/image/Editor/"));
    m_btnPrevious->setButtonImage(folder + QLatin1String("btn_previous.png"), true);
    m_btnNext->setButtonImage(folder + QLatin1String("btn_next.png"), true);
    QInitCtrlStyle::InitVXButton1(m_btnApplyAll, 90, 25);
    m_btnApplyAll->setCheckable(true);
    QInitCtrlStyle::InitVXButton(m_btnReset, 56, 25);
}

void QSubtitleToolWgt::retranslateUi()
{
    m_btnApplyAll->setText(tr("Apply to All"));
    m_btnReset->setText(tr("Reset"));
    m_btnPrevious->setToolTip(tr("Previous Subtitle (Ctrl+Left)"));
    m_btnNext->setToolTip(tr("Next Subtitle (Ctrl+Right)"));
}

void QSubtitleToolWgt::setSubtitleProEditorCtrl(QSubtitleProEditorCtrl *ctrl)
{
    if (!ctrl)
        return;
    const auto forward = [ctrl](const QVXBaseButton *button,
                                void (QSubtitleProEditorCtrl::*signal)()) {
        connect(button, &QVXBaseButton::clicked, ctrl, signal);
    };
    forward(m_btnApplyAll, &QSubtitleProEditorCtrl::emitOnBtnApplyALL);
    forward(m_btnReset, &QSubtitleProEditorCtrl::emitOnBtnReset);
    forward(m_btnNext, &QSubtitleProEditorCtrl::emitOnBtnNextChunk);
    forward(m_btnPrevious, &QSubtitleProEditorCtrl::emitOnBtnPreviousChunk);
}

void QSubtitleToolWgt::OnSliderChanged(int, int max)
{
    m_bShowLine = max > 0;
    update();
}

void QSubtitleToolWgt::paintEvent(QPaintEvent *event)
{
    QVXWidget::paintEvent(event);
    if (m_bShowLine)
        QPainter(this).fillRect(0, 0, width(), 1, QColor(224, 224, 224));
}

void QSubtitleToolWgt::resetControlLocation()
{
    m_btnPrevious->move(20, height() - 14 - m_btnPrevious->height());
    m_btnNext->move(m_btnPrevious->x() + m_btnPrevious->width() + 5, m_btnPrevious->y());
    placeBeside(m_btnPrevious, m_btnReset, width() - 20 - m_btnReset->width());
    placeBeside(m_btnPrevious, m_btnApplyAll, m_btnReset->x() - 15 - m_btnApplyAll->width());
}
