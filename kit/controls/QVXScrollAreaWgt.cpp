#include "QVXScrollAreaWgt.h"

#include <QScrollArea>
#include <QVBoxLayout>

QVXScrollAreaWgt::QVXScrollAreaWgt(QWidget *parent)
    : QWidget(parent)
    , m_area(new QScrollArea(this))
{
    auto *contents = new QWidget;
    m_column = new QVBoxLayout(contents);
    m_column->setContentsMargins(0, 0, 0, 0);
    m_column->setSpacing(0);
    m_column->addStretch();

    m_area->setWidget(contents);
    m_area->setWidgetResizable(true);
    m_area->setFrameShape(QFrame::NoFrame);
    m_area->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    // The ground of whatever lies below shows through.
    m_area->viewport()->setAutoFillBackground(false);
    contents->setAutoFillBackground(false);
}

void QVXScrollAreaWgt::addItemWgt(QWidget *item)
{
    m_column->insertWidget(m_column->count() - 1, item);
}

void QVXScrollAreaWgt::resizeEvent(QResizeEvent *event)
{
    QWidget::resizeEvent(event);
    m_area->setGeometry(rect());
}
