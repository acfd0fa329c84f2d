#include "QBaseVideoWindow.h"

#include "LetterBox.h"
#include "QVXVideoShowWidget.h"

#include <QPainter>

namespace {

// Both lie outside the window; the view needs a place before it knows a size.
constexpr QRect kFirstPlace(2000, 430, 81, 21);
constexpr QRect kParkedPlace(4000, 430, 1, 1);

}  // namespace

QBaseVideoWindow::QBaseVideoWindow(QWidget *parent)
    : QWidget(parent)
    , m_view(new QVXVideoShowWidget(this))
{
    setMouseTracking(true);
    m_view->setGeometry(kFirstPlace);
}

WId QBaseVideoWindow::getWId()
{
    return m_view->winId();
}

void QBaseVideoWindow::setVideoSize(int width, int height)
{
    if (width > 0 && height > 0)
        m_view->setGeometry(letterBox({width, height}, size()));
}

void QBaseVideoWindow::showImage(unsigned char *data, unsigned int width, unsigned int height,
                                 unsigned int bytesPerLine)
{
    m_isBlank = false;
    m_view->showImage(data, width, height, bytesPerLine);
}

void QBaseVideoWindow::showYUVImage(unsigned char **planes, int width, int height, int *lineSizes)
{
    m_isBlank = false;
    m_view->showYUVImage(planes, width, height, lineSizes);
}

QRect QBaseVideoWindow::getVideoViewRect() const
{
    return m_view->geometry();
}

void QBaseVideoWindow::setBgColor(const QColor &color)
{
    m_background = color;
    update();
}

void QBaseVideoWindow::resetOpenGl()
{
    m_view->reset();
    m_isBlank = true;
}

void QBaseVideoWindow::resetPlayView()
{
    m_view->setGeometry(kParkedPlace);
}

void QBaseVideoWindow::paintEvent(QPaintEvent *)
{
    QPainter(this).fillRect(rect(), m_background);
}
