#pragma once

#include <QBasicTimer>
#include <QObject>

class QWidget;

/// Protects a widget from a hand that is faster than the eye. The second click of a double click
/// was meant for what stood there before, but arrives at what has taken its place.
///
/// The widget is disabled until its window has been seen for a while without clicks and keys.
class DisabledUntilCalm : public QObject
{
    Q_OBJECT

public:
    /// The widget's window owns it.
    explicit DisabledUntilCalm(QWidget &widget);

    /// Disables the widget. A window that is not shown yet has to be before the next event.
    void begin();

    bool eventFilter(QObject *watched, QEvent *event) override;

protected:
    void timerEvent(QTimerEvent *event) override;
    bool isCalm() const { return !m_timer.isActive(); }

private:
    void setUsable(bool isUsable);

    QWidget &m_widget;
    QBasicTimer m_timer;
    int m_calmTicks = 0;
};
