#pragma once

#include "QVXWidget.h"

class QShortcut;

/// Holds the player widget and its control bar and takes both to full screen.
class QPlayAreaWgt : public QVXWidget
{
    Q_OBJECT

public:
    explicit QPlayAreaWgt(QWidget *parent = nullptr);

    /// The area becomes the parent of both.
    void setPlayWidget(QWidget *play, QWidget *control);
    /// Remembers the place to come back to from full screen.
    void saveLocation();
    void resetControlLocation() override;

public slots:
    void playFullScreen();
    void playExitFullScreen();

signals:
    /// The user closed the full screen by Escape or through the window manager. It stays until
    /// `playExitFullScreen`.
    void emitCloseFullScreen();

protected:
    bool event(QEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    void adoptDialog();

    QWidget *m_play = nullptr;     // child
    QWidget *m_control = nullptr;  // child
    QShortcut *m_escape;           // child; on in full screen only
    QRect m_savedGeometry;
    bool m_opensDialogs = false;  // the full screen had the keyboard when they opened
};
