#include "QVXControlStyleDelegate.h"

#include "IBaseChunk.h"
#include "QBaseDetailsModel.h"
#include "QChunkControl.h"
#include "QVXStyleButton.h"

#include <QMouseEvent>
#include <QPainter>
#include <QProgressBar>
#include <QStyleOptionProgressBar>

std::vector<QVXControlStyleDelegate::ShownWidget>
QVXControlStyleDelegate::shownWidgets(const QDelegateControl &control, IBaseChunk *chunk,
                                      const QRect &cell, int row) const
{
    // A widget that shows on hover only counts for the alignment but leaves no gap.
    QList<QWidget *> widgets;
    std::vector<ShownWidget> shown;
    int span = -1;
    int count = 0;
    for (QWidget *widget : control.getDrawWidgetList()) {
        const QChunkControlAttribute *attribute =
            chunk->getChunkControl()->getControlAttribute(widget);
        if (!attribute || attribute->hidden)
            continue;
        span += widget->width();
        ++count;
        if (attribute->hoverOnly && row != hoverRow())
            continue;
        widgets.append(widget);
        shown.push_back({{widget, {}}, attribute});
    }
    span += (count - 1) * control.drawSpacing();

    const auto placed = control.placeWidgets(cell, widgets, span);
    for (size_t i = 0; i < shown.size(); ++i)
        shown[i].placed = placed[i];
    return shown;
}

void QVXControlStyleDelegate::drawControl(QPainter *painter, const QStyleOptionViewItem &option,
                                          const QModelIndex &index) const
{
    IBaseChunk *chunk = QBaseDetailsModel::chunkOf(index);
    const QDelegateControl *widgets = chunk ? drawnControl(index) : nullptr;
    if (!widgets)
        return;
    const bool selected = option.state & QStyle::State_Selected;
    const bool columnEnabled = index.data(Qt::EditRole).toBool();
    for (const ShownWidget &shown : shownWidgets(*widgets, chunk, option.rect, index.row())) {
        const QRect rect = shown.placed.rect;
        if (shown.attribute->type == PushButtonControl) {
            if (auto *button = qobject_cast<QVXStyleButton *>(shown.placed.widget))
                button->paintInCell(painter, rect, selected,
                                    columnEnabled && shown.attribute->enabled, getMousePoint());
        } else if (shown.attribute->type == ProgressBarControl) {
            const auto *bar = qobject_cast<const QProgressBar *>(shown.placed.widget);
            if (!bar)
                continue;
            QStyleOptionProgressBar progress;
            progress.rect = rect;
            progress.minimum = bar->minimum();
            progress.maximum = bar->maximum();
            progress.progress = int(shown.attribute->value);
            progress.text = QStringLiteral("%50");
            progress.textVisible = true;
            progress.state = QStyle::State_Enabled | (option.state & QStyle::State_Selected);
            bar->style()->drawControl(QStyle::CE_ProgressBar, &progress, painter, bar);
        }
    }
}

bool QVXControlStyleDelegate::editorControlEvent(QEvent *event, QAbstractItemModel *model,
                                                 const QStyleOptionViewItem &option,
                                                 const QModelIndex &index)
{
    if (!index.isValid())
        return false;
    const QMouseEvent *mouse = QDelegateControl::mouseEvent(event);
    IBaseChunk *chunk = QBaseDetailsModel::chunkOf(index);
    const QDelegateControl *widgets = control(index.column());
    if (!mouse || !chunk || !widgets) {
        if (mouse && chunk)
            setMouseInCtrlRect(false);
        return QStyledItemDelegate::editorEvent(event, model, option, index);
    }

    setMousePoint(mouse->pos());
    const std::vector<ShownWidget> shown = shownWidgets(*widgets, chunk, option.rect, index.row());
    if (shown.empty())
        return QStyledItemDelegate::editorEvent(event, model, option, index);

    bool onButton = false;
    for (const ShownWidget &widget : shown) {
        auto *button = qobject_cast<QVXStyleButton *>(widget.placed.widget);
        if (!button || widget.attribute->type != PushButtonControl)
            continue;
        if (!widget.placed.rect.contains(mouse->pos())) {
            setButtonState(button, QVXStyleButton::Normal);
        } else if (button->isShow()) {
            const QString ownTip = widget.attribute->toolTipText;
            onButton = true;
            mouseOnButton(button, mouse, index,
                          index.data(Qt::EditRole).toBool() && widget.attribute->enabled,
                          ownTip.isEmpty() ? button->toolTip() : ownTip);
            break;
        }
    }
    setMouseInCtrlRect(onButton);
    return onButton;
}
