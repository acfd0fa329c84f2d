#pragma once

#include "DrawnSpinBox.h"

#include <QDateTimeEdit>

/// Edit for dates and times, drawn from images. The arrows step the part that holds the cursor.
class QVXDateTimeEdit : public DrawnSpinBox<QDateTimeEdit>
{
    Q_OBJECT

public:
    explicit QVXDateTimeEdit(QWidget *parent = nullptr);
};
