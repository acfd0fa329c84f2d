#include "QCheckHeaderView.h"

#include "QVXCheckBox.h"

#include <QFile>
#include <QMouseEvent>
#include <QPainter>

namespace {
QImage imageOf(const QString &path)
{
    return QFile::exists(path) ? QImage(path) : QImage();
}
}  // namespace

QCheckHeaderView::QCheckHeaderView(Qt::Orientation orientation, QWidget *parent)
    : QHeaderView(orientation, parent)
    , m_checkBox(new QVXCheckBox(this))
{
    setStretchLastSection(true);
    m_checkBox->show();
    connect(m_checkBox, &QCheckBox::clicked, this, &QCheckHeaderView::OnClickCheckBox);
}

void QCheckHeaderView::setCheckState(Qt::CheckState state)
{
    m_checkBox->setCheckState(state);
}

Qt::CheckState QCheckHeaderView::getCheckState() const
{
    return m_checkBox->checkState();
}

void QCheckHeaderView::setTristate(bool on)
{
    m_checkBox->setTristate(on);
}

bool QCheckHeaderView::isTristate() const
{
    return m_checkBox->isTristate();
}

void QCheckHeaderView::setCheckVisable(bool visible)
{
    m_checkBox->setVisible(visible);
}

bool QCheckHeaderView::getCheckVisable() const
{
    return m_checkBox->isVisible();
}

void QCheckHeaderView::setCheckboxEnable(bool enable)
{
    m_checkBox->setEnabled(enable);
}

bool QCheckHeaderView::checkboxEnable() const
{
    return m_checkBox->isEnabled();
}

void QCheckHeaderView::setCheckImage(QString checked, QString unchecked, QString partiallyChecked)
{
    m_checkBox->setCheckImage(checked, unchecked, partiallyChecked, false);
}

void QCheckHeaderView::setCheckPos(int x, int y)
{
    m_checkPos = QPoint(x, y);
}

void QCheckHeaderView::setCheckInColumn(int column)
{
    m_checkColumn = column;
    updateSection(column);
}

void QCheckHeaderView::setSortEnable(int column, bool enable)
{
    if (enable)
        m_unsortedColumns.removeOne(column);
    else if (!m_unsortedColumns.contains(column))
        m_unsortedColumns.append(column);
}

bool QCheckHeaderView::setBackgroundImage(QString path)
{
    m_background = QPixmap::fromImage(imageOf(path));
    if (!m_background.isNull())
        setFixedHeight(m_background.height());
    return !m_background.isNull();
}

bool QCheckHeaderView::setSlipImage(QString path)
{
    m_separator = QPixmap::fromImage(imageOf(path));
    return !m_separator.isNull();
}

bool QCheckHeaderView::setSelBackgroundImage(QString path)
{
    m_pressedBackground = QPixmap::fromImage(imageOf(path));
    return !m_pressedBackground.isNull();
}

bool QCheckHeaderView::setOrderFlagsImage(QString path)
{
    const QImage ascending = imageOf(path);
    m_ascendingArrow = QPixmap::fromImage(ascending);
    m_descendingArrow = QPixmap::fromImage(ascending.mirrored());
    m_ascendingArrow.setDevicePixelRatio(2.0);
    m_descendingArrow.setDevicePixelRatio(2.0);
    return !m_descendingArrow.isNull();
}

void QCheckHeaderView::OnStateChanged(int state)
{
    if (state == Qt::Unchecked)
        m_checkBox->setCheckState(Qt::Unchecked);
    else if (state == Qt::PartiallyChecked)
        m_checkBox->setCheckState(m_checkBox->isTristate() ? Qt::PartiallyChecked : Qt::Unchecked);
    else
        m_checkBox->setCheckState(Qt::Checked);
    m_checkBox->update();
}

void QCheckHeaderView::OnClickCheckBox()
{
    // A click asks for all rows or none; the partial state only ever comes from the rows.
    if (m_checkBox->checkState() == Qt::PartiallyChecked) {
        m_checkBox->setCheckState(Qt::Checked);
        m_checkBox->update();
    }
    emit checkChange(m_checkBox->isChecked());
}

void QCheckHeaderView::mousePressEvent(QMouseEvent *event)
{
    if (!m_pressedBackground.isNull()) {
        m_pressedSection = visualIndexAt(event->x());
        updateSection(m_pressedSection);
    }
    QHeaderView::mousePressEvent(event);
}

void QCheckHeaderView::mouseReleaseEvent(QMouseEvent *event)
{
    if (!m_pressedBackground.isNull()) {
        const int section = m_pressedSection;
        m_pressedSection = -1;
        updateSection(section);
    }
    QHeaderView::mouseReleaseEvent(event);
}

void QCheckHeaderView::mouseMoveEvent(QMouseEvent *event)
{
    const int position = orientation() == Qt::Horizontal ? event->x() : event->y();
    setSectionsClickable(sortEnable(logicalIndexAt(position)));
    QHeaderView::mouseMoveEvent(event);
}

void QCheckHeaderView::paintSection(QPainter *painter, const QRect &rect, int logicalIndex) const
{
    if (logicalIndex == m_checkColumn)
        placeCheckBox(rect);
    if (m_background.isNull()) {
        painter->save();
        QHeaderView::paintSection(painter, rect, logicalIndex);
        painter->restore();
        return;
    }

    painter->save();
    painter->setRenderHint(QPainter::SmoothPixmapTransform);
    const bool pressed = m_pressedSection == logicalIndex && !m_pressedBackground.isNull();
    painter->drawPixmap(rect, pressed ? m_pressedBackground : m_background);
    if (!m_separator.isNull())
        painter->drawPixmap(rect.right() + 1 - m_separator.width(),
                            rect.top() + (rect.height() - m_separator.height()) / 2, m_separator);
    drawText(painter, rect, logicalIndex);
    if (isSortIndicatorShown() && sortIndicatorSection() == logicalIndex)
        drawArrow(painter, rect);
    painter->restore();
}

void QCheckHeaderView::placeCheckBox(const QRect &section) const
{
    const int y =
        m_checkPos.y() == -1 ? (section.height() - m_checkBox->height()) / 2 : m_checkPos.y();
    m_checkBox->move(section.left() + m_checkPos.x(), y);
}

void QCheckHeaderView::drawText(QPainter *painter, const QRect &section, int logicalIndex) const
{
    QRect textRect = section.adjusted(10, 0, -10, 0);
    if (logicalIndex == m_checkColumn && m_checkBox->isVisible())
        textRect.setLeft(section.left() + m_checkPos.x() + m_checkBox->width() + 10);
    painter->setFont(font());
    painter->setPen(m_textColor);
    painter->drawText(textRect, Qt::AlignLeft | Qt::AlignVCenter,
                      model()->headerData(logicalIndex, Qt::Horizontal).toString());
}

void QCheckHeaderView::drawArrow(QPainter *painter, const QRect &section) const
{
    const QPixmap &arrow =
        sortIndicatorOrder() == Qt::AscendingOrder ? m_ascendingArrow : m_descendingArrow;
    if (arrow.isNull())
        return;
    const int width = arrow.width() / 2;
    const int height = arrow.height() / 2;
    painter->drawPixmap(QRect(section.right() - m_arrowInset - width,
                              section.top() + (section.height() - height) / 2, width + 1, height),
                        arrow);
}
