#pragma once

#include <QBasicTimer>
#include <QObject>

class QAbstractButton;
class QDialog;

/// Protects an answer that loses work from a hand that is faster than the eye. The second click of
/// a double click and a key that is still held were meant for the window before, but arrive here.
///
/// The answer is disabled until the question has been seen for a while without clicks and keys. Of
/// the keys only Escape counts until then, and a key that is held never does.
class DeliberateAnswer : public QObject
{
    Q_OBJECT

public:
    /// To be made before the question is shown, which owns it.
    DeliberateAnswer(QDialog &question, QAbstractButton &answer);

    bool eventFilter(QObject *watched, QEvent *event) override;

protected:
    void timerEvent(QTimerEvent *event) override;

private:
    QAbstractButton &m_answer;
    QBasicTimer m_timer;
    int m_calmTicks = 0;
};
