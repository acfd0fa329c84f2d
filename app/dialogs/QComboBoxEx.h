#pragma once

#include "QVXSDComboBox.h"

/// Combo box beside which the application has shortcuts: Return and Enter stay with the box, and
/// while its text can be edited the key for redo, too.
class QComboBoxEx : public QVXSDComboBox
{
    Q_OBJECT

public:
    explicit QComboBoxEx(QWidget *parent = nullptr);

protected:
    bool event(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    bool isTextEditable() const;
};
