#pragma once

#include "QVXWidget.h"

class QTimer;
class ToolTipDlg;

/// Picture that shows a text in a box beside it while the mouse is over it.
class QToolTipWgt : public QVXWidget
{
    Q_OBJECT

public:
    explicit QToolTipWgt(QWidget *parent = nullptr);

    /// Makes the timer whose end closes the box. While it is not started, the box stays as long as
    /// the mouse does.
    void Init();

    void setToolTipText(const QString &text) { m_text = text; }
    void showToolTip();
    /// Made on first use.
    ToolTipDlg *tipDlg();

public slots:
    /// Closes the box.
    void timerStop();

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void enterEvent(QEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    ToolTipDlg *m_tip = nullptr;  // child
    QTimer *m_timer = nullptr;    // child
    QString m_text;
};
