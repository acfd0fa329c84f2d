#include "QPlayAreaWgt.h"

#include <QCloseEvent>

namespace {

constexpr int kControlHeight = 46;
constexpr Qt::WindowFlags kFullScreenFlags = Qt::Dialog | Qt::FramelessWindowHint;

}  // namespace

QPlayAreaWgt::QPlayAreaWgt(QWidget *parent)
    : QVXWidget(parent)
{
    setBackgrounColor(QColor(24, 24, 24));
}

void QPlayAreaWgt::setPlayWidget(QWidget *play, QWidget *control)
{
    m_play = play;
    m_control = control;
    for (QWidget *widget : {play, control}) {
        if (!widget)
            continue;
        widget->setParent(this);
        widget->show();
    }
    resetControlLocation();
}

void QPlayAreaWgt::saveLocation()
{
    m_savedGeometry = geometry();
}

void QPlayAreaWgt::resetControlLocation()
{
    int controlHeight = 0;
    if (m_control && !m_control->isHidden()) {
        controlHeight = kControlHeight;
        m_control->setGeometry(0, height() - controlHeight, width(), controlHeight);
    }
    if (m_play)
        m_play->setGeometry(0, 0, width(), height() - controlHeight);
}

void QPlayAreaWgt::playFullScreen()
{
    // The full screen is that of the monitor where the window lies, and a window's place counts
    // from the corner of the desktop.
    const QPoint place = mapToGlobal(QPoint());
    setWindowFlags(kFullScreenFlags);
    move(place);
    showFullScreen();
}

void QPlayAreaWgt::playExitFullScreen()
{
    showNormal();
    setWindowFlags(windowFlags() & ~kFullScreenFlags);
    showNormal();
    setGeometry(m_savedGeometry);
}

void QPlayAreaWgt::closeEvent(QCloseEvent *event)
{
    // Hidden, it would also be missing in the window that it came from.
    event->ignore();
    emit emitCloseFullScreen();
}
