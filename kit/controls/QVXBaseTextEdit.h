#pragma once

#include <QTextEdit>

/// Text edit that tells when editing begins and ends.
class QVXBaseTextEdit : public QTextEdit
{
    Q_OBJECT

public:
    explicit QVXBaseTextEdit(QWidget *parent = nullptr);

    /// The raw text of a document, or the selected one of a cursor, with "\n" for its breaks. Qt's
    /// own plain text has ordinary blanks in place of those that do not break.
    static QString plainText(QString raw);

signals:
    void emitStartEditing();  // got the keyboard focus
    void editingFinished();   // lost it

protected:
    bool event(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    /// For the clipboard and for dragging: plain text alone.
    QMimeData *createMimeDataFromSelection() const override;
};
