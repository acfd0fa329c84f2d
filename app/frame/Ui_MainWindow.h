#pragma once

class QMainWindow;
class QWidget;

/// The bare form of the main window, before the frame gives it size, title and look.
class Ui_MainWindow
{
public:
    void setupUi(QMainWindow *window);
    void retranslateUi(QMainWindow *window);

    QWidget *centralWidget = nullptr;  // child of the window, below all others
};

namespace Ui {
class MainWindow : public Ui_MainWindow
{
};
}  // namespace Ui
