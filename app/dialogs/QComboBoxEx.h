#pragma once

#include "QVXSDComboBox.h"

/// Combo box beside which the application has shortcuts: Return and Enter stay with the box, and
/// the keys for undo and redo while it has typing for them.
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
