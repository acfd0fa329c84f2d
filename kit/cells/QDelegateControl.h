#pragma once

#include <QList>
#include <QRect>
#include <QWidget>

#include <vector>

class QMouseEvent;
class QVXStyleButton;
class QVXStyleProgress;

/// The buttons that a delegate draws into the cells of one column, with their alignment and
/// spacing. Buttons are listed in drawing order and not owned.
class QDelegateControl
{
public:
    /// One widget and its place in a cell.
    struct PlacedWidget
    {
        QWidget *widget;
        QRect rect;
    };

    explicit QDelegateControl(int column)
        : m_column(column)
    {
    }

    bool addButton(QVXStyleButton *button);
    bool addProgress(QVXStyleProgress *progress);

    int column() const { return m_column; }
    QList<QWidget *> getDrawWidgetList() const { return m_widgets; }
    int count() const { return m_widgets.size(); }
    /// `index` must be below `count()`.
    QWidget *widgetFromIndex(int index) const { return m_widgets.at(index); }

    void setDrawAlignment(Qt::Alignment alignment) { m_alignment = alignment; }
    Qt::Alignment drawAlignment() const { return m_alignment; }
    void setDrawSpacing(int spacing) { m_spacing = spacing; }
    int drawSpacing() const { return m_spacing; }
    /// Width and height are kept for users and change nothing here.
    void setDrawWidth(int width) { m_drawWidth = width; }
    int drawWidth() const { return m_drawWidth; }
    void setDrawHeight(int height) { m_drawHeight = height; }
    int drawHeight() const { return m_drawHeight; }
    /// Draw the widgets only in the row under the mouse.
    void setHoverShow(bool on) { m_hoverShow = on; }
    bool hoverShow() const { return m_hoverShow; }
    /// The delegate leaves the drawing to other code.
    void setCustomDraw(bool on) { m_customDraw = on; }
    bool customDraw() const { return m_customDraw; }

    /// Sum of the widths, as they were when each widget was added or at the last refresh.
    int allWidgetWidth() const { return m_allWidgetWidth; }
    void refreshAllWidgetWidth();

    /// All widgets side by side in `cell`, aligned and vertically centred.
    std::vector<PlacedWidget> placeWidgets(const QRect &cell) const;
    /// The same for some of them, which are aligned as if they were `span` wide together.
    std::vector<PlacedWidget> placeWidgets(const QRect &cell, const QList<QWidget *> &widgets,
                                           int span) const;

    /// The event when it carries a position. Views hand key presses to their delegates, too.
    static const QMouseEvent *mouseEvent(const QEvent *event);

private:
    QList<QWidget *> m_widgets;
    int m_column;
    Qt::Alignment m_alignment = Qt::AlignCenter;
    int m_spacing = 0;
    int m_drawWidth = 0;
    int m_drawHeight = 0;
    int m_allWidgetWidth = 0;
    bool m_hoverShow = true;
    bool m_customDraw = false;
};
