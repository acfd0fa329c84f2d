#pragma once

#include "DrawnWindow.h"

#include <QWidget>

/// Child widget with a drawn background; places its controls in `resetControlLocation`.
class QVXWidget : public DrawnWindow<QWidget>
{
    Q_OBJECT

public:
    explicit QVXWidget(QWidget *parent = nullptr);
    QVXWidget(QWidget *parent, dlgType type);
};
