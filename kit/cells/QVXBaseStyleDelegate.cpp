#include "QVXBaseStyleDelegate.h"

#include "IBaseChunk.h"
#include "QBaseDetailsModel.h"
#include "QDelegateControl.h"
#include "QVXStyleButton.h"

#include <QGuiApplication>
#include <QMouseEvent>
#include <QPainter>
#include <QToolTip>

QVXBaseStyleDelegate::QVXBaseStyleDelegate(QObject *parent)
    : ButtonCellDelegate(parent)
{
}

void QVXBaseStyleDelegate::setHoverRow(int row)
{
    ButtonCellDelegate::setHoverRow(row);
    if (row == -1)
        QGuiApplication::restoreOverrideCursor();
}

void QVXBaseStyleDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option,
                                 const QModelIndex &index) const
{
    QStyleOptionViewItem row = option;
    row.state &= ~QStyle::State_HasFocus;
    // A deleted row keeps its colour when it is selected.
    const bool deleted = index.data(QBaseDetailsModel::DeletedRole).toBool();
    row.palette.setBrush(QPalette::Highlight, m_selectedBgColor);
    row.palette.setBrush(QPalette::HighlightedText,
                         deleted ? index.data(Qt::ForegroundRole).value<QBrush>()
                                 : QBrush(m_selectedTextColor));
    QStyledItemDelegate::paint(painter, row, index);
    DrawCheckbox(painter, row, index);
    drawBottomLine(painter, row, index);
    drawControl(painter, row, index);
}

void QVXBaseStyleDelegate::DrawCheckbox(QPainter *painter, const QStyleOptionViewItem &option,
                                        const QModelIndex &index) const
{
    IBaseChunk *chunk =
        index.column() == m_checkColumn ? QBaseDetailsModel::chunkOf(index) : nullptr;
    if (!chunk)
        return;
    const bool selected = option.state & QStyle::State_Selected;
    painter->save();
    painter->fillRect(option.rect, selected ? QBrush(m_selectedBgColor)
                                            : index.data(Qt::BackgroundRole).value<QBrush>());

    QRect textRect = option.rect;
    textRect.setLeft(m_checkBox.rect(option.rect).x() + checkboxWidth() + m_checkTextSpacing);
    textRect.setRight(option.rect.right() - 5);
    const QVariant alignment = index.data(Qt::TextAlignmentRole);
    const QBrush foreground = index.data(Qt::ForegroundRole).value<QBrush>();
    painter->setRenderHint(QPainter::TextAntialiasing);
    painter->setFont(index.data(Qt::FontRole).value<QFont>());
    painter->setPen(selected && !chunk->isDeleted() ? m_selectedTextColor : foreground.color());
    painter->drawText(
        textRect, alignment.isValid() ? alignment.toInt() : int(Qt::AlignLeft | Qt::AlignVCenter),
        painter->fontMetrics().elidedText(index.data().toString(), Qt::ElideRight,
                                          textRect.width()));

    m_checkBox.draw(painter, option.rect, chunk->GetCheck());
    painter->restore();
}

void QVXBaseStyleDelegate::drawBottomLine(QPainter *painter, const QStyleOptionViewItem &option,
                                          const QModelIndex &) const
{
    if (m_drawBottomLine)
        painter->fillRect(option.rect.left(), option.rect.bottom(), option.rect.width(), 1,
                          m_bottomLineColor);
}

QDelegateControl *QVXBaseStyleDelegate::drawnControl(const QModelIndex &index) const
{
    QDelegateControl *buttons = control(index.column());
    if (!buttons || buttons->customDraw() || (buttons->hoverShow() && index.row() != m_hoverRow))
        return nullptr;
    return buttons;
}

void QVXBaseStyleDelegate::drawControl(QPainter *painter, const QStyleOptionViewItem &option,
                                       const QModelIndex &index) const
{
    const QDelegateControl *buttons = drawnControl(index);
    if (!buttons)
        return;
    const bool selected = option.state & QStyle::State_Selected;
    const bool enabled = index.data(Qt::EditRole).toBool();
    for (const QDelegateControl::PlacedWidget &placed : buttons->placeWidgets(option.rect)) {
        auto *button = qobject_cast<QVXStyleButton *>(placed.widget);
        if (button && button->isShow())
            button->paintInCell(painter, placed.rect, selected, enabled, m_mousePoint);
    }
}

bool QVXBaseStyleDelegate::editorEvent(QEvent *event, QAbstractItemModel *model,
                                       const QStyleOptionViewItem &option, const QModelIndex &index)
{
    const QMouseEvent *mouse = QDelegateControl::mouseEvent(event);
    if (!mouse)
        return QStyledItemDelegate::editorEvent(event, model, option, index);

    IBaseChunk *chunk = m_checkboxEnabled && index.isValid() && index.column() == m_checkColumn
                            ? QBaseDetailsModel::chunkOf(index)
                            : nullptr;
    m_mouseInCtrlRect = false;
    if (chunk && chunk->getCheckEnable()) {
        const bool onBox = m_checkBox.hit(option.rect, mouse->pos());
        if (event->type() == QEvent::MouseButtonPress && onBox) {
            emit emitCheckStateChange(index, chunk->GetCheck() == Qt::Checked ? Qt::Unchecked
                                                                              : Qt::Checked);
            return true;
        }
        if (event->type() == QEvent::MouseButtonRelease)
            return true;
        m_mouseInCtrlRect = onBox;
    }
    return editorControlEvent(event, model, option, index);
}

bool QVXBaseStyleDelegate::editorControlEvent(QEvent *event, QAbstractItemModel *model,
                                              const QStyleOptionViewItem &option,
                                              const QModelIndex &index)
{
    const QMouseEvent *mouse = QDelegateControl::mouseEvent(event);
    const QDelegateControl *buttons = control(index.column());
    if (!mouse || !buttons) {
        if (mouse)
            m_mouseInCtrlRect = false;
        return QStyledItemDelegate::editorEvent(event, model, option, index);
    }

    m_mousePoint = mouse->pos();
    bool onButton = false;
    for (const QDelegateControl::PlacedWidget &placed : buttons->placeWidgets(option.rect)) {
        auto *button = qobject_cast<QVXStyleButton *>(placed.widget);
        if (!button)
            continue;
        if (!placed.rect.contains(m_mousePoint)) {
            setButtonState(button, QVXStyleButton::Normal);
        } else if (button->isShow()) {
            onButton = true;
            mouseOnButton(button, mouse, index, index.data(Qt::EditRole).toBool(),
                          button->toolTip());
        }
    }
    m_mouseInCtrlRect = onButton;
    return onButton;
}

void QVXBaseStyleDelegate::setButtonState(QVXStyleButton *button, int state)
{
    m_mouseState = state;
    button->setBtnState(state);
}

void QVXBaseStyleDelegate::mouseOnButton(QVXStyleButton *button, const QMouseEvent *event,
                                         const QModelIndex &index, bool clickable,
                                         const QString &toolTip)
{
    switch (event->type()) {
    case QEvent::MouseButtonPress:
        setButtonState(button, QVXStyleButton::Pressed);
        break;
    case QEvent::MouseButtonRelease:
        setButtonState(button, QVXStyleButton::Hover);
        if (clickable)
            button->clickWidgt(index);
        emit clickWidgt(index);
        break;
    case QEvent::MouseMove:
        setButtonState(button, QVXStyleButton::Hover);
        if (!toolTip.isEmpty())
            QToolTip::showText(event->globalPos(), toolTip);
        break;
    default:
        setButtonState(button, QVXStyleButton::Normal);
    }
}
