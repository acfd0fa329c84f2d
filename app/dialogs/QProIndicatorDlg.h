#pragma once

#include "QVXStandardDialog.h"

#include <QTimer>

class QLabel;
class QProgressIndicator;

/// The "Loading..." box. Run it with `exec`, begin the work at `emitShowDlg`, end it with `close`.
class QProIndicatorDlg : public QVXStandardDialog
{
    Q_OBJECT

public:
    explicit QProIndicatorDlg(QWidget *parent = nullptr);

    /// Window flags, background and size.
    void Init();

    /// Whether Escape and the window manager may close the box, as they do at first. Switch it off
    /// for work that can't be stopped half-way; `close` works in any case.
    void setClosableByUser(bool closable) { m_closableByUser = closable; }

public slots:
    /// The while after the showing is over.
    void showTimer();

signals:
    /// Once for each showing, soon after it, from the box's own event loop.
    void emitShowDlg();

protected:
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    void InitBtn();

    QLabel *m_label;
    QProgressIndicator *m_spinner;
    QTimer m_timer;
    bool m_closableByUser = true;
};
