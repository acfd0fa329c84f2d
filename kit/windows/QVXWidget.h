#pragma once

#include "QBaseDrawWidget.h"

#include <QWidget>

/// Child widget with a drawn background; places its controls in `resetControlLocation`.
class QVXWidget : public QWidget, public QBaseDrawWidget
{
    Q_OBJECT

public:
    explicit QVXWidget(QWidget *parent = nullptr);
    QVXWidget(QWidget *parent, dlgType type);

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
};
