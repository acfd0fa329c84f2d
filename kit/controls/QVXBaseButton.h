#pragma once

#include "QVXBaseButtonDraw.h"

#include <QPushButton>

/// Push button drawn from an image strip; without one it looks as Qt draws it.
class QVXBaseButton : public QPushButton, public QVXBaseButtonDraw
{
    Q_OBJECT

public:
    explicit QVXBaseButton(QWidget *parent = nullptr);

signals:
    /// Left button only. `x` is the place of the press from the button's left edge, in all three.
    void mouseDown(QMouseEvent *event, int x);
    void mouseRelease(QMouseEvent *event, int x);
    void mouseMove(QMouseEvent *event, int x);

protected:
    void paintEvent(QPaintEvent *event) override;
    void enterEvent(QEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;

private:
    int m_pressX = 0;
};
