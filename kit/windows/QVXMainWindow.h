#pragma once

#include "DrawnWindow.h"

#include <QMainWindow>

/// Main window that draws its own frame.
class QVXMainWindow : public DrawnWindow<QMainWindow>
{
    Q_OBJECT

public:
    explicit QVXMainWindow(QWidget *parent = nullptr);
};
