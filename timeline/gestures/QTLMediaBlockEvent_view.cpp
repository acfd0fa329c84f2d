#include "QTLMediaBlockEvent.h"
#include "QTrackView.h"

QWidget *QTLMediaBlockEvent::viewport() const
{
    return m_view->viewport();
}

QScrollBar *QTLMediaBlockEvent::viewHScrollBar() const
{
    return m_view->viewHScrollBar();
}

QScrollBar *QTLMediaBlockEvent::verticalScrollBar() const
{
    return m_view->verticalScrollBar();
}

QAbstractItemModel *QTLMediaBlockEvent::model() const
{
    return m_view->model();
}

QModelIndex QTLMediaBlockEvent::indexAt(const QPoint &position) const
{
    return m_view->indexAt(position);
}

QRect QTLMediaBlockEvent::visualRect(const QModelIndex &index) const
{
    return m_view->visualRect(index);
}

QTimelinePrivate *QTLMediaBlockEvent::TimelineInfo() const
{
    return m_view->TimelineInfo();
}

QVXTLUndoManager *QTLMediaBlockEvent::undoManager() const
{
    return m_view->undoManager();
}

qint64 QTLMediaBlockEvent::fixedTimeLenght() const
{
    return m_view->fixedTimeLenght();
}

bool QTLMediaBlockEvent::isActiveWindow() const
{
    return m_view->isActiveWindow();
}

void QTLMediaBlockEvent::setCursor(const QCursor &cursor)
{
    m_view->setCursor(cursor);
}

void QTLMediaBlockEvent::update()
{
    m_view->viewport()->update();
}

void QTLMediaBlockEvent::resetBlockCheckState()
{
    m_view->resetBlockCheckState();
}
