#include "QVXTableView.h"

#include "QBaseDetailsModel.h"
#include "QVXBaseSortModel.h"
#include "QVXBaseStyleDelegate.h"

#include <QCursor>
#include <QHeaderView>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QScrollBar>
#include <QToolTip>

QVXTableView::QVXTableView(QWidget *parent)
    : QTableView(parent)
{
    InitView();
    connect(&m_toolTipTimer, &QTimer::timeout, this, &QVXTableView::OnToolTipTimer);
}

void QVXTableView::InitView()
{
    setAcceptDrops(true);
    setMouseTracking(true);
    setSelectionBehavior(SelectRows);
    setSelectionMode(ExtendedSelection);
    setDragDropMode(DragDrop);
    verticalHeader()->hide();
    verticalHeader()->setDefaultSectionSize(27);
    setShowGrid(false);
    setSortingEnabled(true);
    setFrameStyle(0);
    setContextMenuPolicy(Qt::CustomContextMenu);
}

void QVXTableView::SetToolTip(bool on)
{
    m_toolTipOn = on;
    m_toolTipTimer.start(100);
}

bool QVXTableView::mouseIsInCtrlRect() const
{
    return m_styleDelegate && m_styleDelegate->mouseInCtrlRect();
}

bool QVXTableView::isReShowToolTipText(int row, int column)
{
    return row != m_hoverRow || column != m_hoverColumn;
}

QString QVXTableView::showToolTipText(const QModelIndex &index)
{
    if (!index.isValid())
        return {};
    if (m_sortModel)
        return m_sortModel->mapToSource(index).data().toString();
    return m_sourceModel ? index.data().toString() : QString();
}

bool QVXTableView::event(QEvent *event)
{
    const bool result = QTableView::event(event);
    if (event->type() == QEvent::Resize || event->type() == QEvent::LayoutRequest) {
        const int bar = verticalScrollBar()->isVisible() ? verticalScrollBar()->width() : 0;
        viewport()->setMaximumWidth(width() - bar);
    }
    return result;
}

void QVXTableView::mouseDoubleClickEvent(QMouseEvent *event)
{
    if (mouseIsInCtrlRect())
        event->ignore();
    else
        QTableView::mouseDoubleClickEvent(event);
}

void QVXTableView::mouseMoveEvent(QMouseEvent *event)
{
    QTableView::mouseMoveEvent(event);

    QPoint position = event->pos();
    const int column = indexAt(position).column();
    if (m_dragFinished) {
        m_dragFinished = false;
        position = viewport()->mapFromGlobal(QCursor::pos());
    }
    const int row = indexAt(position).row();
    if (isReShowToolTipText(row, column)) {
        m_toolTipShown = false;
        m_cellEntered.start();
        QToolTip::hideText();
    }
    updateRow(row);
    m_hoverColumn = column;
}

void QVXTableView::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Return) {
        if (selectionModel() && !selectionModel()->selectedRows(1).isEmpty())
            emit emitEnterSelect();
    } else if (event->key() == Qt::Key_Tab) {
        QWidget::keyPressEvent(event);
    } else {
        QTableView::keyPressEvent(event);
    }
}

void QVXTableView::leaveEvent(QEvent *event)
{
    QTableView::leaveEvent(event);
    if (m_sortModel)
        m_sortModel->setHoverRow(-1);
    if (m_styleDelegate)
        m_styleDelegate->setHoverRow(-1);
    if (m_sourceModel)
        m_sourceModel->setHoverRow(-1);
    repaintRow(m_hoverRow);
    m_hoverRow = -1;
    m_hoverColumn = -1;
}

void QVXTableView::startDrag(Qt::DropActions actions)
{
    QTableView::startDrag(actions);
    dragFinish();
}

void QVXTableView::currentChanged(const QModelIndex &current, const QModelIndex &previous)
{
    QTableView::currentChanged(current, previous);
    if (current.isValid())
        emit emitCurrentChanged(current);
}

void QVXTableView::updateRow(int row)
{
    if (row == m_hoverRow)
        return;
    if (m_sortModel)
        m_sortModel->setHoverRow(row);
    if (m_sourceModel)
        m_sourceModel->setHoverRow(row);
    if (m_sortModel || m_sourceModel) {
        repaintRow(m_hoverRow);
        repaintRow(row);
        m_hoverRow = row;
    }
    if (m_styleDelegate)
        m_styleDelegate->setHoverRow(row);
}

void QVXTableView::repaintRow(int row)
{
    if (!model())
        return;
    for (int column = model()->columnCount() - 1; column >= 0; --column)
        update(model()->index(row, column));
}

void QVXTableView::OnToolTipTimer()
{
    if (m_toolTipShown || !m_cellEntered.isValid() || m_cellEntered.elapsed() <= m_toolTipDelay)
        return;
    m_toolTipShown = true;
    showToolTip(m_hoverRow, m_hoverColumn);
}

void QVXTableView::showToolTip(int row, int column)
{
    const QModelIndex index = m_toolTipOn && model() ? model()->index(row, column) : QModelIndex();
    if (!index.isValid())
        return;
    const QString text = m_toolTipCallBack ? m_toolTipCallBack(index) : showToolTipText(index);
    if (!text.isEmpty())
        QToolTip::showText(QCursor::pos(), text, this);
}
