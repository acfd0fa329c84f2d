#pragma once

#include "QBaseDrawWidget.h"

#include <QMainWindow>

/// Main window that draws its own frame.
class QVXMainWindow : public QMainWindow, public QBaseDrawWidget
{
    Q_OBJECT

public:
    explicit QVXMainWindow(QWidget *parent = nullptr);

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
};
