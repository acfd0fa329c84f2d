#pragma once

#include "QBaseDrawWidget.h"

#include <QDialog>

/// Dialog that draws its own frame.
class QVXDialog : public QDialog, public QBaseDrawWidget
{
    Q_OBJECT

public:
    explicit QVXDialog(QWidget *parent = nullptr);

    /// 1 accepted, 0 rejected or closed, or the code given to `done`.
    int exec() override;

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
};
