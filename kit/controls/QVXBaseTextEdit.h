#pragma once

#include <QTextEdit>

/// Text edit that tells when editing begins and ends.
class QVXBaseTextEdit : public QTextEdit
{
    Q_OBJECT

public:
    explicit QVXBaseTextEdit(QWidget *parent = nullptr);

signals:
    void emitStartEditing();  // got the keyboard focus
    void editingFinished();   // lost it

protected:
    bool event(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
};
