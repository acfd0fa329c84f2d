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
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    void selectPart();

    /// Where the field has gone by itself with the last character, which completed a part.
    Section m_advancedTo = NoSection;
    /// Place of the cursor after the last digit, while its part can take another one.
    int m_typedTo = -1;
};
