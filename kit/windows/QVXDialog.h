#pragma once

#include "DrawnWindow.h"

#include <QDialog>

/// Dialog that draws its own frame.
class QVXDialog : public DrawnWindow<QDialog>
{
    Q_OBJECT

public:
    explicit QVXDialog(QWidget *parent = nullptr);

    /// 1 accepted, 0 rejected or closed, or the code given to `done`.
    int exec() override;

protected:
    /// Top of a control that stands in the middle of the button band.
    int bandTop(const QWidget *control, int bandHeight = 50) const;
};
