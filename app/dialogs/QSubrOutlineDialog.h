#pragma once

#include "QVXStandardDialog.h"

/// Base of tool windows that hold fields: Return and Enter end the editing of a field there, never
/// the dialog.
class QSubrOutlineDialog : public QVXStandardDialog
{
    Q_OBJECT

public:
    explicit QSubrOutlineDialog(QWidget *parent = nullptr);

    /// Makes the contents.
    virtual void InitCtrl() = 0;

protected:
    void keyPressEvent(QKeyEvent *event) override;
};
