#pragma once

#include "DrawnSpinBox.h"

#include <QSpinBox>

/// Spin box for whole numbers, drawn from images.
class QVXSpinBox : public DrawnSpinBox<QSpinBox>
{
    Q_OBJECT

public:
    explicit QVXSpinBox(QWidget *parent = nullptr);

    /// Of the text from the edges of the whole control; set them after the arrows.
    void setDrawTextMargins(int left, int top, int right, int bottom);
    void setDrawTextMargins(const QMargins &margins);
};
