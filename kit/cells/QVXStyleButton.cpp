#include "QVXStyleButton.h"

#include "QBaseImageDraw.h"

#include <QFile>
#include <QStyleOptionButton>

namespace {
QDelegateStyleWidget::Cells cellsOf(const QImage &strip)
{
    QDelegateStyleWidget::Cells cells;
    for (size_t i = 0; i < cells.size(); ++i)
        cells[i] = QBaseImageDraw::cellImage(strip, int(i));
    return cells;
}
}  // namespace

QVXStyleButton::QVXStyleButton(QWidget *parent)
    : QPushButton(parent)
    , m_style(new QDelegateStyleWidget(this))
{
    setStyle(m_style);
}

bool QVXStyleButton::setButtonImage(QString normal, QString selected, bool nineGrid)
{
    const auto read = [](const QString &file) {
        return QFile::exists(file) ? QImage(file) : QImage();
    };
    const QImage image = read(normal);
    return !image.isNull() && setButtonImage(image, read(selected), nineGrid);
}

bool QVXStyleButton::setButtonImage(const QImage &normal, const QImage &selected, bool nineGrid)
{
    if (normal.isNull()) {
        m_normal = {};
        return false;
    }
    m_normal = cellsOf(normal);
    m_selected = selected.isNull() ? m_normal : cellsOf(selected);
    m_style->setNineGrid(nineGrid);
    resize(normal.width() / 8, normal.height() / 2);
    return true;
}

void QVXStyleButton::SetBgSelected(bool selected)
{
    m_style->setCells(selected ? m_selected : m_normal);
    update();
}

void QVXStyleButton::paintInCell(QPainter *painter, const QRect &rect, bool selected, bool enabled,
                                 const QPoint &mouse)
{
    SetBgSelected(selected);
    QStyleOptionButton option;
    option.rect = rect;
    option.text = text();
    option.iconSize = QSize(19, 17);
    option.state = enabled ? QStyle::State_Enabled : QStyle::State_None;
    if (enabled && rect.contains(mouse)) {
        if (m_state == Hover)
            option.state |= QStyle::State_MouseOver;
        else if (m_state == Pressed)
            option.state |= QStyle::State_Sunken;
    }
    style()->drawControl(QStyle::CE_PushButton, &option, painter, this);
}
