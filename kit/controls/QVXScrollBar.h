#pragma once

#include "QVXScrollBarStyleAttribute.h"

#include <QScrollBar>

class QVXScrollBarStyle;

/// Scroll bar of the whole application, drawn by a style of its own from plain attributes.
class QVXScrollBar : public QScrollBar
{
    Q_OBJECT

public:
    /// As thick as its attributes say. The other one is always 10 pixels thick.
    explicit QVXScrollBar(QWidget *parent = nullptr);
    explicit QVXScrollBar(Qt::Orientation orientation, QWidget *parent = nullptr);

    /// Gives the bar a new style with the default look, as it has at first.
    void InitScrollBar();
    /// Also fixes the thickness at 10 pixels.
    void setOrientation(Qt::Orientation orientation);

    /// Set it before the bar is shown: nothing is repainted.
    void setStyleAttribute(const QVXScrollBarStyleAttribute &attribute);
    QVXScrollBarStyleAttribute styleAttribute() const;

private:
    QVXScrollBarStyle *m_style = nullptr;  // child
};
