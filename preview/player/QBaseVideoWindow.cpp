#include "QBaseVideoWindow.h"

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
    if (width < 1 || height < 1)
        return;
    m_videoWidth = width;
    m_videoHeight = height;

    QSize size(width, height);
    if (!rect().isEmpty()) {
        size = this->size();
        const qint64 wide = qint64(width) * size.height();
        const qint64 high = qint64(height) * size.width();
        if (wide > high)
            size.setHeight(int(high / width));
        else
            size.setWidth(int(wide / height));
    }
    m_view->setGeometry((this->width() - size.width()) / 2, (this->height() - size.height()) / 2,
                        size.width(), size.height());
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
