#include "QVXMainWindow.h"

QVXMainWindow::QVXMainWindow(QWidget *parent)
    : DrawnWindow(parent, DrawMainWindow)
{
}
