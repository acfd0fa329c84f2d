#include "QBaseIconListDelegate.h"

#include "IBaseChunk.h"
#include "QBaseDetailsModel.h"
#include "QBaseImageDraw.h"
#include "QDelegateControl.h"
#include "QVXStyleButton.h"

#include <QLinearGradient>
#include <QMouseEvent>
#include <QPainter>

namespace {

void drawFrame(QPainter *painter, const QRect &rect, int width, const QColor &color)
{
    painter->fillRect(rect.x(), rect.y(), rect.width(), width, color);
    painter->fillRect(rect.x(), rect.bottom() + 1 - width, rect.width(), width, color);
    painter->fillRect(rect.x(), rect.y(), width, rect.height(), color);
    painter->fillRect(rect.right() + 1 - width, rect.y(), width, rect.height(), color);
}

QRect buttonRect(const QRect &item, const QVXStyleButton &button)
{
    return QRect(item.topLeft() + button.getPos(), button.size());
}

}  // namespace

QBaseIconListDelegate::QBaseIconListDelegate(QObject *parent)
    : ButtonCellDelegate(parent)
{
}

void QBaseIconListDelegate::setFrameMargins(int left, int top, int right, int bottom)
{
    m_frameMargins = QMargins(left, top, right, bottom);
}

void QBaseIconListDelegate::setImageMargins(int left, int top, int right, int bottom)
{
    m_imageMargins = QMargins(left, top, right, bottom);
}

void QBaseIconListDelegate::setDrawTextMargins(int left, int top, int right, int bottom)
{
    m_textMargins = QMargins(left, top, right, bottom);
}

void QBaseIconListDelegate::setShadowGradualColor(QColor first, QColor second, bool vertical)
{
    m_shadowColors[0] = first;
    m_shadowColors[1] = second;
    m_shadowVertical = vertical;
}

void QBaseIconListDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option,
                                  const QModelIndex &index) const
{
    QStyleOptionViewItem item = option;
    item.state &= ~QStyle::State_HasFocus;
    QStyledItemDelegate::paint(painter, item, index);
    emit emitPaintIndex(index);

    painter->save();
    DrawBackground(painter, item, index);
    drawImage(painter, item, index);
    DrawTextShadow(painter, item, index);
    drawItemText(painter, item, index);
    drawControl(painter, item, index);
    DrawCheckbox(painter, item, index);
    painter->restore();
}

void QBaseIconListDelegate::DrawBackground(QPainter *painter, const QStyleOptionViewItem &option,
                                           const QModelIndex &index) const
{
    if (!index.isValid())
        return;
    const bool selected = option.state & QStyle::State_Selected;
    painter->fillRect(option.rect, selected ? m_selectedBgColor : itemBgColor(index));
    DrawItemBackground(painter, option, index);

    const QRect frame = option.rect.marginsRemoved(m_frameMargins);
    if (selected && m_frameWidth > 0)
        drawFrame(painter, frame, m_frameWidth, m_frameColor);
    else if (m_hoverFrameWidth > 0 && index.row() == m_hoverRow)
        drawFrame(painter, frame, m_hoverFrameWidth, m_hoverFrameColor);
}

void QBaseIconListDelegate::DrawItemBackground(QPainter *, const QStyleOptionViewItem &,
                                               const QModelIndex &) const
{
}

QColor QBaseIconListDelegate::itemBgColor(const QModelIndex &index) const
{
    return index.isValid() ? index.data(Qt::BackgroundRole).value<QBrush>().color() : QColor();
}

QImage QBaseIconListDelegate::getDrawImage(const QModelIndex &index) const
{
    const QString text = index.data(Qt::DecorationRole).toString();
    if (text.startsWith(QLatin1String("0x"))) {
        const qulonglong address = text.midRef(2).toULongLong(nullptr, 16);
        if (address)
            return *reinterpret_cast<const QImage *>(quintptr(address));
    }
    return text.isEmpty() ? QImage() : QImage(text);
}

QRect QBaseIconListDelegate::getImgDrawRect(const QStyleOptionViewItem &option,
                                            const QModelIndex &) const
{
    return option.rect.marginsRemoved(m_imageMargins);
}

void QBaseIconListDelegate::drawImage(QPainter *painter, const QStyleOptionViewItem &option,
                                      const QModelIndex &index) const
{
    if (!index.isValid())
        return;
    const QImage image = getDrawImage(index);
    const QRect rect = getImgDrawRect(option, index);
    if (m_imageBgShow || !image.isNull())
        painter->fillRect(rect, m_imageBgColor);
    if (!image.isNull())
        drawPhoto(painter, rect, image);
    drawMask(painter, option.rect, index.data(Qt::UserRole).toString());
}

void QBaseIconListDelegate::drawPhoto(QPainter *painter, const QRect &rect,
                                      const QImage &image) const
{
    const QSize size = image.size() / 2;  // pictures are made at double density
    if (rect.isEmpty() || size.isEmpty())
        return;
    switch (m_imageDrawType) {
    case PhotoOwnSize:
        QBaseImageDraw::drawImage(*painter, QRect(rect.topLeft(), size), QRect(QPoint(), size),
                                  image);
        break;
    case PhotoStretch:
        QBaseImageDraw::drawImage(*painter, rect, QRect(QPoint(), size), image);
        break;
    case PhotoFit: {
        QRect target(QPoint(), size.scaled(rect.size(), Qt::KeepAspectRatio));
        target.moveTo(rect.left() + (rect.width() - target.width()) / 2,
                      rect.top() + (rect.height() - target.height()) / 2);
        painter->drawImage(target, image.scaled(target.size() * 2, Qt::IgnoreAspectRatio,
                                                Qt::SmoothTransformation));
        break;
    }
    case PhotoFill: {
        QRect source(QPoint(), size);
        if (size.height() * rect.width() <= size.width() * rect.height())
            source.setWidth(size.height() * rect.width() / rect.height());
        else
            source.setHeight(size.width() * rect.height() / rect.width());
        source.moveTo((size.width() - source.width()) / 2, (size.height() - source.height()) / 2);
        QBaseImageDraw::drawImage(*painter, rect, source, image);
        break;
    }
    }
}

void QBaseIconListDelegate::drawMask(QPainter *painter, const QRect &item,
                                     const QString &file) const
{
    const QImage mask = file.isEmpty() ? QImage() : QImage(file);
    if (!mask.isNull())
        painter->drawImage(
            item, mask.scaled(item.size() * 2, Qt::KeepAspectRatio, Qt::SmoothTransformation));
}

void QBaseIconListDelegate::DrawTextShadow(QPainter *painter, const QStyleOptionViewItem &option,
                                           const QModelIndex &) const
{
    if (m_shadowRect.width() < 1)
        return;
    const QRectF band = m_shadowRect.translated(option.rect.topLeft());
    QLinearGradient gradient(m_shadowVertical ? QPointF(band.center().x(), band.top())
                                              : QPointF(band.left(), band.center().y()),
                             m_shadowVertical ? QPointF(band.center().x(), band.bottom())
                                              : QPointF(band.right(), band.center().y()));
    gradient.setColorAt(0, m_shadowColors[0]);
    gradient.setColorAt(1, m_shadowColors[1]);
    painter->fillRect(band, gradient);
}

void QBaseIconListDelegate::drawItemText(QPainter *painter, const QStyleOptionViewItem &option,
                                         const QModelIndex &index) const
{
    const QString text = index.data().toString();
    if (text.isEmpty())
        return;
    const bool ownColor = !(option.state & QStyle::State_Selected) ||
                          index.data(QBaseDetailsModel::DeletedRole).toBool();
    const QRect rect = option.rect.marginsRemoved(m_textMargins);
    painter->setRenderHint(QPainter::TextAntialiasing);
    painter->setFont(m_font);
    painter->setPen(ownColor ? index.data(Qt::ForegroundRole).value<QBrush>().color()
                             : m_selectedTextColor);
    painter->drawText(rect, int(m_alignment),
                      painter->fontMetrics().elidedText(text, m_elideMode, rect.width()));
}

QDelegateControl *QBaseIconListDelegate::itemControl(const QModelIndex &index) const
{
    QDelegateControl *control = m_hideControl ? nullptr : m_controls.value(index.column());
    IBaseChunk *chunk = control ? QBaseDetailsModel::chunkOf(index) : nullptr;
    return chunk && chunk->getControlShow() ? control : nullptr;
}

void QBaseIconListDelegate::drawControl(QPainter *painter, const QStyleOptionViewItem &option,
                                        const QModelIndex &index) const
{
    const QDelegateControl *control = itemControl(index);
    if (!control || control->customDraw() || (control->hoverShow() && index.row() != m_hoverRow))
        return;
    const bool selected = option.state & QStyle::State_Selected;
    const bool enabled = index.data(Qt::EditRole).toBool();
    for (QWidget *widget : control->getDrawWidgetList()) {
        auto *button = qobject_cast<QVXStyleButton *>(widget);
        if (button && button->isShow())
            button->paintInCell(painter, buttonRect(option.rect, *button), selected, enabled,
                                m_mousePoint);
    }
}

void QBaseIconListDelegate::DrawCheckbox(QPainter *painter, const QStyleOptionViewItem &option,
                                         const QModelIndex &index) const
{
    if (IBaseChunk *chunk = QBaseDetailsModel::chunkOf(index))
        m_checkBox.draw(painter, option.rect, chunk->GetCheck());
}

bool QBaseIconListDelegate::editorEvent(QEvent *event, QAbstractItemModel *model,
                                        const QStyleOptionViewItem &option,
                                        const QModelIndex &index)
{
    const QMouseEvent *mouse = QDelegateControl::mouseEvent(event);
    if (!mouse)
        return QStyledItemDelegate::editorEvent(event, model, option, index);
    IBaseChunk *chunk = m_checkboxEnabled ? QBaseDetailsModel::chunkOf(index) : nullptr;
    if (chunk && chunk->getCheckEnable() && event->type() == QEvent::MouseButtonPress &&
        m_checkBox.hit(option.rect, mouse->pos())) {
        emit emitCheckStateChange(index,
                                  chunk->GetCheck() == Qt::Checked ? Qt::Unchecked : Qt::Checked);
        return true;
    }
    return editorControlEvent(event, model, option, index);
}

bool QBaseIconListDelegate::editorControlEvent(QEvent *event, QAbstractItemModel *model,
                                               const QStyleOptionViewItem &option,
                                               const QModelIndex &index)
{
    const QMouseEvent *mouse = QDelegateControl::mouseEvent(event);
    if (!mouse)
        return QStyledItemDelegate::editorEvent(event, model, option, index);
    const QDelegateControl *control = itemControl(index);
    m_mouseInCtrlRect = false;
    if (!control) {
        m_pressedIndex = QModelIndex();
        return false;
    }

    m_mousePoint = mouse->pos();
    bool handled = false;
    for (QWidget *widget : control->getDrawWidgetList()) {
        auto *button = qobject_cast<QVXStyleButton *>(widget);
        if (!button)
            continue;
        if (!buttonRect(option.rect, *button).contains(m_mousePoint)) {
            handled |= m_mouseState != QVXStyleButton::Normal;  // left: the view repaints it
            m_mouseState = QVXStyleButton::Normal;
            button->setBtnState(QVXStyleButton::Normal);
            continue;
        }
        if (!button->isShow())
            continue;

        handled = true;
        m_mouseInCtrlRect = true;
        const bool clicked = event->type() == QEvent::MouseButtonRelease &&
                             index.data(Qt::EditRole).toBool() && m_pressedIndex == index;
        if (event->type() == QEvent::MouseButtonPress) {
            m_pressedIndex = index;
            m_mouseState = QVXStyleButton::Pressed;
        } else if (event->type() == QEvent::MouseButtonDblClick) {
            m_mouseState = QVXStyleButton::Normal;
        } else {
            m_mouseState = QVXStyleButton::Hover;
        }
        button->setBtnState(m_mouseState);
        if (clicked) {
            button->clickWidgt(index);
            emit clickWidgt(index);
        }
        break;
    }
    return handled;
}
