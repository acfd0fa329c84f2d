#pragma once

#include "QInitCtrlStyle.h"
#include "QInitProject.h"

#include <QApplication>
#include <QWidget>

/// What the main window does for the dialogs before the first of them opens.
inline void initAppLook(QWidget *window)
{
    QFont font("helvetica neue");
    font.setPixelSize(13);
    QApplication::setFont(font);
    QInitProject::InitProject(window);
    QInitCtrlStyle::InitProjectStyle();
}
