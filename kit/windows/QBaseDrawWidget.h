#pragma once

#include "QBaseImageDraw.h"

#include <QColor>
#include <QImage>
#include <QMargins>
#include <QPoint>
#include <QRect>
#include <QString>

#include <memory>

class QDialog;
class QEvent;
class QMouseEvent;
class QObject;
class QPaintEvent;
class QPainter;
class QResizeEvent;
class QShowEvent;
class QWidget;

/// Kinds of drawn widgets; only the first two are windows, which the mouse moves and resizes.
enum dlgType {
    DrawMainWindow = 0,
    DrawDialog = 1,
    DrawChild = 2,
};

/// The drawn side of frameless windows and of child widgets: background, logo and title, moving and
/// resizing by the mouse. `DrawnWindow` joins it with a widget class of Qt. GUI thread only.
class QBaseDrawWidget
{
public:
    /// `owner` is the widget that this object is a base of.
    QBaseDrawWidget(QWidget *owner, dlgType type);
    virtual ~QBaseDrawWidget();
    QBaseDrawWidget(const QBaseDrawWidget &) = delete;
    QBaseDrawWidget &operator=(const QBaseDrawWidget &) = delete;

    /// Resizes the owner at once to the picture's logical size. With `fixSize` this is also its
    /// minimum size, and the edges resize it from now on; without, they don't. The nine-grid
    /// corners become a third of the size. A missing file changes nothing.
    void setBackgroundImage(const QString &path, bool fixSize);
    void setGridViewInfo(const rectSize &leftTop, const rectSize &rightTop,
                         const rectSize &leftBottom, const rectSize &rightBottom);
    /// Fills the owner while it has no background image; an invalid colour fills nothing.
    void setBackgrounColor(const QColor &color);

    void setDlgTitle(const QString &title);
    /// An x or y of 0 means the transparent margin, a width of 0 up to the right margin, a height
    /// of 0 the usual 20 pixels.
    void setTitleRect(const QRect &rect);
    void setAlignment(Qt::Alignment alignment);

    /// Empty path: no logo.
    void setLogoImage(const QString &path);
    void setLogoRect(const QRect &rect);

    /// Height of the band at the top by which the window is dragged; 0 for none.
    void setMoveTopHeight(int height) { m_moveTopHeight = height; }
    /// Width of the edge that resizes the window.
    void setStretchWidth(int width) { m_stretchWidth = width; }
    /// Directions in which the edges resize the window: 0 none, 1 horizontal, 2 vertical, 3 both.
    void setStretchPolicy(int policy) { m_stretchPolicy = policy; }
    /// Margins around the painted area.
    void setTransparentW(int left, int top, int right, int bottom);

    bool isMaxSize() const;
    /// Toggles between maximised and normal.
    virtual void OnBtnMax();

    /// Moves the dialog to the centre of the owner, but not beyond the start of its screen, and
    /// keeps it above the owner's window.
    void CenterDlg(QDialog &dialog);

    /// Places the child controls; called whenever the owner is shown or resized.
    virtual void resetControlLocation();

    void paintEvent(QPaintEvent *event);
    void showEvent(QShowEvent *event);
    void resizeEvent(QResizeEvent *event);
    void mousePressEvent(QMouseEvent *event);
    void mouseMoveEvent(QMouseEvent *event);
    void mouseReleaseEvent(QMouseEvent *event);
    /// Resizing by the edges and its cursor; true when the event is used up.
    bool eventDraw(QEvent *event);

protected:
    static void centerOver(const QWidget &owner, QDialog &dialog);

private:
    bool resizeEventDraw(QMouseEvent *event);
    void showResizeCursor(Qt::Edges edges, const QPoint &position);
    Qt::Edges edgesAt(const QPoint &position) const;
    void moveOrResize(const QPoint &globalPosition);
    void drawTitle(QPainter &painter) const;
    void maskCorners();

    QWidget *m_owner;
    dlgType m_type;

    QImage m_background;
    rectSize m_corners[4];
    QColor m_color;
    QString m_title;
    QRect m_titleRect;
    Qt::Alignment m_titleAlignment = Qt::AlignLeft | Qt::AlignVCenter;
    QImage m_logo;
    QRect m_logoRect;
    QMargins m_margins;

    int m_moveTopHeight = 0;
    int m_stretchWidth = 4;
    int m_stretchPolicy = 0;
    bool m_resizeCursor = false;
    std::unique_ptr<QObject> m_windowFilter;

    /// A move or resize that the window system does not do for us.
    enum class Drag { None, Move, Resize };
    Drag m_drag = Drag::None;
    Qt::Edges m_dragEdges;
    QPoint m_dragStart;
    QRect m_dragGeometry;
};
