#pragma once

#include "DrawnSpinBox.h"

#include <QDateTimeEdit>

/// Edit for dates and times, drawn from images. The arrows step the part that holds the cursor.
class QVXDateTimeEdit : public DrawnSpinBox<QDateTimeEdit>
{
    Q_OBJECT

public:
    explicit QVXDateTimeEdit(QWidget *parent = nullptr);

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    /// Where the field has gone by itself with the last character, which completed a part.
    Section m_advancedTo = NoSection;
};
