#pragma once

#include <QApplication>
#include <QDialog>
#include <QPointer>
#include <QProcess>
#include <QTimer>

#include <functional>
#include <vector>

/// Plays the user while the code under test waits for modal dialogs: each that gets the keyboard is
/// the next step's.
class ModalSteps : public QObject
{
public:
    using Step = std::function<void(QDialog &)>;

    explicit ModalSteps(std::vector<Step> steps)
        : m_steps(std::move(steps))
    {
        look();
    }

    bool isDone() const { return m_next == m_steps.size(); }

private:
    void look()
    {
        if (isDone())
            return;
        // A new timer each time: one and the same would not fire while a step is running.
        QTimer::singleShot(20, this, [this] { look(); });
        auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
        if (!dialog || dialog == m_dialog || QApplication::activeWindow() != dialog ||
            !isManagersActiveWindow(*dialog))
            return;
        m_dialog = dialog;
        m_steps[m_next++](*dialog);
    }

    /// The window manager learns after Qt where the keyboard is. If the dialog closes in between,
    /// no other window gets it.
    static bool isManagersActiveWindow(const QDialog &dialog)
    {
        QProcess manager;
        manager.start(QStringLiteral("xdotool"), {"getactivewindow"});
        return manager.waitForFinished() && manager.readAll().toULongLong() == dialog.winId();
    }

    std::vector<Step> m_steps;
    std::size_t m_next = 0;
    QPointer<QDialog> m_dialog;
};
