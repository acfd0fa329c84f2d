#pragma once

#include "DrawnSpinBox.h"

#include <QDoubleSpinBox>

/// Spin box for numbers with decimals, drawn from images.
class QVXDoubleSpinBox : public DrawnSpinBox<QDoubleSpinBox>
{
    Q_OBJECT

public:
    explicit QVXDoubleSpinBox(QWidget *parent = nullptr);

signals:
    /// Got the keyboard focus; comes before any change of the value by the same click.
    void emitStartEditing();

protected:
    void focusInEvent(QFocusEvent *event) override;
};
