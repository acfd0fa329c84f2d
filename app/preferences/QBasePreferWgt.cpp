#include "QBasePreferWgt.h"

#include "PlaceBeside.h"
#include "ProductColors.h"
#include "ProductInfo.h"
#include "QInitCtrlStyle.h"

#include <QFile>
#include <QLabel>
#include <QPainter>

QBasePreferWgt::QBasePreferWgt(QWidget *parent)
    : QVXWidget(parent)
{
    setBackgrounColor(Qt::white);
}

void QBasePreferWgt::addTitleLab(const QString &text, int pixelSize)
{
    if (m_title)
        return;
    m_title = new QLabel(text, this);
    QInitCtrlStyle::InitLabel(m_title, pixelSize);
    m_title->adjustSize();
    m_title->move(45, 15);
}

void QBasePreferWgt::placeAfter(const QWidget *neighbour, QWidget *control, int gap)
{
    placeBeside(neighbour, control, neighbour->geometry().right() + gap);
}

void QBasePreferWgt::paintEvent(QPaintEvent *event)
{
    QVXWidget::paintEvent(event);
    if (!m_title)
        return;
    const int left = m_title->x() + m_title->width() + 19;
    const int middle = m_title->y() + m_title->height() / 2;
    QPainter(this).fillRect(QRect(QPoint(left, middle - 1), QPoint(width() - 41, middle)),
                            ProductColors::kDialogRule);
}

bool QBasePreferWgt::isWritableDir(const QString &dir)
{
    // What the access rights say does not count on every file system: only a file proves it.
    constexpr int kNames = 100;
    for (int number = 0; number < kNames; ++number) {
        const QString suffix = number == 0 ? QString() : QString::number(number);
        QFile file(QStringLiteral("%1/%2%3.txt").arg(dir, ProductInfo::name(), suffix));
        if (file.exists())
            continue;
        // A file that comes into being at this moment is not ours to remove.
        return file.open(QIODevice::WriteOnly | QIODevice::NewOnly) && file.remove();
    }
    return false;
}
