#include "QDelegateStyleWidget.h"

#include "QBaseImageDraw.h"

#include <QPainter>
#include <QStyleOptionButton>

QDelegateStyleWidget::QDelegateStyleWidget(QWidget *button)
    : FusionProxyStyle(button)
{
}

void QDelegateStyleWidget::drawControl(ControlElement element, const QStyleOption *option,
                                       QPainter *painter, const QWidget *widget) const
{
    if (element == CE_PushButton && !m_cells[0].isNull())
        DrawButton(option, painter, widget);
    else
        FusionProxyStyle::drawControl(element, option, painter, widget);
}

void QDelegateStyleWidget::DrawButton(const QStyleOption *option, QPainter *painter,
                                      const QWidget *widget) const
{
    if (!qstyleoption_cast<const QStyleOptionButton *>(option))
        return;
    DrawBackground(option, painter, widget);
    DrawBottonText(option, painter, widget);
}

void QDelegateStyleWidget::DrawBackground(const QStyleOption *option, QPainter *painter,
                                          const QWidget *) const
{
    size_t cell = 3;
    if (option->state & State_MouseOver)
        cell = 1;
    else if (option->state & State_Sunken)
        cell = 2;
    else if (option->state & State_Enabled)
        cell = 0;
    painter->save();
    QBaseImageDraw::drawBtnImageBg(*painter, option->rect, m_cells[cell], m_nineGrid);
    painter->restore();
}
