#include "QDelegateControl.h"

#include "QVXStyleButton.h"
#include "QVXStyleProgress.h"

#include <QMouseEvent>

bool QDelegateControl::addButton(QVXStyleButton *button)
{
    m_widgets.append(button);
    m_allWidgetWidth += button->width();
    return true;
}

bool QDelegateControl::addProgress(QVXStyleProgress *progress)
{
    m_widgets.append(progress);
    m_allWidgetWidth += progress->width();
    return true;
}

void QDelegateControl::refreshAllWidgetWidth()
{
    m_allWidgetWidth = 0;
    for (const QWidget *widget : m_widgets)
        m_allWidgetWidth += widget->width();
}

std::vector<QDelegateControl::PlacedWidget> QDelegateControl::placeWidgets(const QRect &cell) const
{
    return placeWidgets(cell, m_widgets, m_allWidgetWidth + (count() - 1) * m_spacing);
}

std::vector<QDelegateControl::PlacedWidget>
QDelegateControl::placeWidgets(const QRect &cell, const QList<QWidget *> &widgets, int span) const
{
    int x = cell.left();
    if (m_alignment & Qt::AlignCenter)  // any centring, the vertical one included
        x += (cell.width() - span) / 2;
    else if (m_alignment & Qt::AlignRight)
        x += cell.width() - span;

    std::vector<PlacedWidget> placed;
    placed.reserve(size_t(widgets.size()));
    for (QWidget *widget : widgets) {
        QPoint place(x, cell.top() + (cell.height() - widget->height()) / 2);
        const auto *button = qobject_cast<const QVXStyleButton *>(widget);
        if (button && button->getTableViewPosEnable())
            place += button->getPos();
        placed.push_back({widget, QRect(place, widget->size())});
        x += widget->width() + m_spacing;
    }
    return placed;
}

const QMouseEvent *QDelegateControl::mouseEvent(const QEvent *event)
{
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseMove:
    case QEvent::MouseButtonDblClick:
        return static_cast<const QMouseEvent *>(event);
    default:
        return nullptr;
    }
}
