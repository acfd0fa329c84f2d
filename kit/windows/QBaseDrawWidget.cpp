#include "QBaseDrawWidget.h"

#include "QProjectConfig.h"

#include <QApplication>
#include <QDialog>
#include <QFile>
#include <QMouseEvent>
#include <QPainter>
#include <QScreen>
#include <QWindow>

#include <algorithm>

namespace {

/// Sees the mouse events of a window before the children that cover its edges do.
class WindowFilter : public QObject
{
public:
    explicit WindowFilter(QBaseDrawWidget &draw)
        : m_draw(draw)
    {
    }

    bool eventFilter(QObject *, QEvent *event) override { return m_draw.eventDraw(event); }

private:
    QBaseDrawWidget &m_draw;
};

QImage loadImage(const QString &path)
{
    if (!QFile::exists(path))
        return {};
    // The format that painters draw fastest; a file's own one is converted at every repaint.
    return QImage(path).convertToFormat(QImage::Format_ARGB32_Premultiplied);
}

Qt::CursorShape cursorOf(Qt::Edges edges)
{
    if (edges == (Qt::LeftEdge | Qt::TopEdge) || edges == (Qt::RightEdge | Qt::BottomEdge))
        return Qt::SizeFDiagCursor;
    if (edges == (Qt::RightEdge | Qt::TopEdge) || edges == (Qt::LeftEdge | Qt::BottomEdge))
        return Qt::SizeBDiagCursor;
    return edges & (Qt::LeftEdge | Qt::RightEdge) ? Qt::SizeHorCursor : Qt::SizeVerCursor;
}

/// The geometry with the edges moved by `way`; the opposite edges stay, whatever the limits are.
QRect stretched(QRect geometry, Qt::Edges edges, const QPoint &way, const QWidget &widget)
{
    const QSize least = widget.minimumSize().expandedTo(QSize(1, 1));
    const QSize most = widget.maximumSize();
    const auto width = [&](int wanted) {
        return std::clamp(wanted, least.width(), most.width());
    };
    const auto height = [&](int wanted) {
        return std::clamp(wanted, least.height(), most.height());
    };
    if (edges & Qt::LeftEdge)
        geometry.setLeft(geometry.right() + 1 - width(geometry.width() - way.x()));
    if (edges & Qt::RightEdge)
        geometry.setWidth(width(geometry.width() + way.x()));
    if (edges & Qt::TopEdge)
        geometry.setTop(geometry.bottom() + 1 - height(geometry.height() - way.y()));
    if (edges & Qt::BottomEdge)
        geometry.setHeight(height(geometry.height() + way.y()));
    return geometry;
}

/// Number of logical pixels without any colour at one end of a row.
int emptyPixels(const QImage &image, int row, bool fromRight)
{
    const int width = image.width() / 2;
    int count = 0;
    for (; count < width; ++count) {
        const int x = 2 * (fromRight ? width - 1 - count : count);
        for (const QPoint &pixel : {QPoint(0, 0), QPoint(1, 0), QPoint(0, 1), QPoint(1, 1)}) {
            if (qAlpha(image.pixel(QPoint(x, 2 * row) + pixel)) > 0)
                return count;
        }
    }
    return count;
}

}  // namespace

QBaseDrawWidget::QBaseDrawWidget(QWidget *owner, dlgType type)
    : m_owner(owner)
    , m_type(type)
{
    if (m_type != DrawChild)
        m_moveTopHeight = QProjectConfig::getProjectConfig()->dlgTop();
}

QBaseDrawWidget::~QBaseDrawWidget() = default;

void QBaseDrawWidget::setBackgroundImage(const QString &path, bool fixSize)
{
    const QImage image = loadImage(path);
    if (image.isNull())
        return;
    m_background = image;
    const QSize size = image.size() / 2;
    const rectSize corner{size.width() / 3, size.height() / 3};
    std::fill(std::begin(m_corners), std::end(m_corners), corner);
    m_stretchPolicy = fixSize ? 3 : 0;
    if (fixSize)
        m_owner->setMinimumSize(size);
    m_owner->resize(size);
    maskCorners();
    m_owner->update();
}

void QBaseDrawWidget::maskCorners()
{
    // On a desktop without a compositor, what is transparent in a window shows black.
    if (m_type == DrawChild || m_background.isNull())
        return;
    const QRect all = m_owner->rect();
    const int rows = m_background.height() / 2;
    QRegion shown(all);
    for (const bool fromBottom : {false, true}) {
        for (int row = 0; row < rows / 2; ++row) {
            const int from = fromBottom ? rows - 1 - row : row;
            const int y = fromBottom ? all.bottom() - row : row;
            const int left = emptyPixels(m_background, from, false);
            const int right = emptyPixels(m_background, from, true);
            if (left + right == 0)
                break;
            shown -= QRect(0, y, left, 1);
            shown -= QRect(all.right() + 1 - right, y, right, 1);
        }
    }
    if (shown != QRegion(all))
        m_owner->setMask(shown);
    else
        m_owner->clearMask();
}

void QBaseDrawWidget::setGridViewInfo(const rectSize &leftTop, const rectSize &rightTop,
                                      const rectSize &leftBottom, const rectSize &rightBottom)
{
    m_corners[0] = leftTop;
    m_corners[1] = rightTop;
    m_corners[2] = leftBottom;
    m_corners[3] = rightBottom;
    m_owner->update();
}

void QBaseDrawWidget::setBackgrounColor(const QColor &color)
{
    m_color = color;
    m_owner->update();
}

void QBaseDrawWidget::setDlgTitle(const QString &title)
{
    m_title = title;
    m_owner->update();
}

void QBaseDrawWidget::setTitleRect(const QRect &rect)
{
    m_titleRect = rect;
    m_owner->update();
}

void QBaseDrawWidget::setAlignment(Qt::Alignment alignment)
{
    m_titleAlignment = alignment;
    m_owner->update();
}

void QBaseDrawWidget::setLogoImage(const QString &path)
{
    m_logo = loadImage(path);
    m_owner->update();
}

void QBaseDrawWidget::setLogoRect(const QRect &rect)
{
    m_logoRect = rect;
    m_owner->update();
}

void QBaseDrawWidget::setTransparentW(int left, int top, int right, int bottom)
{
    m_margins = {left, top, right, bottom};
    m_owner->update();
}

bool QBaseDrawWidget::isMaxSize() const
{
    return m_owner->isMaximized();
}

void QBaseDrawWidget::OnBtnMax()
{
    if (isMaxSize())
        m_owner->showNormal();
    else
        m_owner->showMaximized();
}

void QBaseDrawWidget::CenterDlg(QDialog &dialog)
{
    centerOver(*m_owner, dialog);
}

void QBaseDrawWidget::centerOver(const QWidget &owner, QDialog &dialog)
{
    const QPoint centre = owner.mapToGlobal(owner.rect().center());
    QRect geometry = dialog.rect();
    geometry.moveCenter(centre);
    const QScreen *screen = QGuiApplication::screenAt(centre);
    if (!screen)
        screen = owner.screen();
    constexpr int kInside = 50;
    const QPoint start = screen->availableGeometry().topLeft();
    dialog.move(geometry.x() < start.x() ? start.x() + kInside : geometry.x(),
                geometry.y() < start.y() ? start.y() + kInside : geometry.y());

    // Without it a window manager could put the modal dialog behind the window that it blocks.
    if (!dialog.parentWidget() && owner.window()->windowHandle()) {
        dialog.winId();
        dialog.windowHandle()->setTransientParent(owner.window()->windowHandle());
    }
}

void QBaseDrawWidget::resetControlLocation() {}

void QBaseDrawWidget::paintEvent(QPaintEvent *)
{
    QPainter painter(m_owner);
    if (!m_background.isNull()) {
        QBaseImageDraw::drawGridImage(painter, m_owner->rect(), m_background, m_corners[0],
                                      m_corners[1], m_corners[2], m_corners[3]);
    } else if (m_color.isValid()) {
        painter.fillRect(m_owner->rect().marginsRemoved(m_margins), m_color);
    }
    if (!m_logo.isNull())
        QBaseImageDraw::drawBtnImageBg(painter, m_logoRect, m_logo, false);
    if (!m_title.isEmpty())
        drawTitle(painter);
}

void QBaseDrawWidget::drawTitle(QPainter &painter) const
{
    QRect rect = m_titleRect;
    if (rect.x() == 0)
        rect.moveLeft(m_margins.left());
    if (rect.y() == 0)
        rect.moveTop(m_margins.top());
    if (rect.width() == 0)
        rect.setWidth(m_owner->width() - m_margins.right() - rect.x());
    if (rect.height() == 0)
        rect.setHeight(20);
    painter.setFont(m_owner->font());
    painter.setPen(m_owner->palette().color(QPalette::WindowText));
    painter.drawText(rect, static_cast<int>(m_titleAlignment) | Qt::TextSingleLine,
                     painter.fontMetrics().elidedText(m_title, Qt::ElideRight, rect.width()));
}

void QBaseDrawWidget::showEvent(QShowEvent *)
{
    QWindow *window = m_owner->windowHandle();
    if (m_type != DrawChild && window) {
        if (!m_windowFilter)
            m_windowFilter = std::make_unique<WindowFilter>(*this);
        window->installEventFilter(m_windowFilter.get());
    }
    resetControlLocation();
}

void QBaseDrawWidget::resizeEvent(QResizeEvent *)
{
    maskCorners();
    resetControlLocation();
}

void QBaseDrawWidget::mousePressEvent(QMouseEvent *event)
{
    if (m_type == DrawChild || event->button() != Qt::LeftButton ||
        event->pos().y() >= m_moveTopHeight || m_owner->isFullScreen())
        return;
    event->accept();
    QWindow *window = m_owner->windowHandle();
    if (window && window->startSystemMove()) {
        // The window system takes the release, too. Without one, Qt would go on sending all moves
        // to the widget that was pressed.
        QCoreApplication::postEvent(window, new QMouseEvent(QEvent::MouseButtonRelease,
                                                            event->windowPos(), event->windowPos(),
                                                            event->screenPos(), Qt::LeftButton,
                                                            Qt::NoButton, event->modifiers()));
        return;
    }
    if (isMaxSize())
        return;
    m_drag = Drag::Move;
    m_dragStart = event->globalPos();
    m_dragGeometry = m_owner->geometry();
}

void QBaseDrawWidget::mouseMoveEvent(QMouseEvent *event)
{
    if (m_drag == Drag::Move)
        moveOrResize(event->globalPos());
}

void QBaseDrawWidget::mouseReleaseEvent(QMouseEvent *)
{
    m_drag = Drag::None;
}

void QBaseDrawWidget::moveOrResize(const QPoint &globalPosition)
{
    const QPoint way = globalPosition - m_dragStart;
    m_owner->setGeometry(m_drag == Drag::Move
                             ? m_dragGeometry.translated(way)
                             : stretched(m_dragGeometry, m_dragEdges, way, *m_owner));
}

bool QBaseDrawWidget::eventDraw(QEvent *event)
{
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseMove:
    case QEvent::MouseButtonRelease:
        return m_type != DrawChild && resizeEventDraw(static_cast<QMouseEvent *>(event));
    default:
        return false;
    }
}

bool QBaseDrawWidget::resizeEventDraw(QMouseEvent *event)
{
    if (m_drag == Drag::Resize) {
        if (event->type() == QEvent::MouseMove && event->buttons() & Qt::LeftButton)
            moveOrResize(event->globalPos());
        else
            m_drag = Drag::None;
        return true;
    }
    // An open menu closes by the press, whatever lies below.
    const Qt::Edges edges = QApplication::activePopupWidget() ? Qt::Edges() : edgesAt(event->pos());
    if (event->type() == QEvent::MouseMove && event->buttons() == Qt::NoButton) {
        showResizeCursor(edges, event->pos());
        return edges != Qt::Edges();
    }
    if (event->type() != QEvent::MouseButtonPress || event->button() != Qt::LeftButton || !edges)
        return false;
    if (!m_owner->windowHandle() || !m_owner->windowHandle()->startSystemResize(edges)) {
        m_drag = Drag::Resize;
        m_dragEdges = edges;
        m_dragStart = event->globalPos();
        m_dragGeometry = m_owner->geometry();
    }
    return true;
}

void QBaseDrawWidget::showResizeCursor(Qt::Edges edges, const QPoint &position)
{
    QWindow *window = m_owner->windowHandle();
    if (!window || (!edges && !m_resizeCursor))
        return;
    m_resizeCursor = edges != Qt::Edges();
    if (m_resizeCursor) {
        window->setCursor(cursorOf(edges));
    } else {
        const QWidget *below = m_owner->childAt(position);
        window->setCursor((below ? below : m_owner)->cursor());
    }
}

Qt::Edges QBaseDrawWidget::edgesAt(const QPoint &position) const
{
    const QRect painted = m_owner->rect().marginsRemoved(m_margins);
    if (m_stretchPolicy == 0 || m_owner->isMaximized() || m_owner->isFullScreen())
        return {};
    const auto near = [&](int width) {
        Qt::Edges edges;
        if (m_stretchPolicy & 1) {
            if (position.x() < painted.left() + width)
                edges |= Qt::LeftEdge;
            else if (position.x() > painted.right() - width)
                edges |= Qt::RightEdge;
        }
        if (m_stretchPolicy & 2) {
            if (position.y() < painted.top() + width)
                edges |= Qt::TopEdge;
            else if (position.y() > painted.bottom() - width)
                edges |= Qt::BottomEdge;
        }
        return edges;
    };
    // Corners reach further along the edges, they would be hard to hit otherwise.
    return near(m_stretchWidth) ? near(3 * m_stretchWidth) : Qt::Edges();
}
