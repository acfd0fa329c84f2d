#pragma once

#include "QVXBaseRectImageDraw.h"
#include "QVXBaseTextEdit.h"

#include <QWidget>

/// Frame, drawn from an image strip, around a text edit, which takes the font, the palette and the
/// keyboard focus of the frame.
class QVXTextEdit : public QWidget, public QVXBaseRectImageDraw
{
    Q_OBJECT

public:
    explicit QVXTextEdit(QWidget *parent = nullptr);

    QTextEdit *textEdit() const { return m_edit; }
    QVXBaseTextEdit *baseTextEdit() const { return m_edit; }

    /// Also takes frame and ground of the inner edit away.
    void setBackgroundImage(const QString &file);
    /// Between the frame's edge and the inner edit.
    void setEditMargins(int left, int top, int right, int bottom);

signals:
    /// The plain text, after every change of the inner edit, also of its formats.
    void textChanged(const QString &text);

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void changeEvent(QEvent *event) override;

private:
    void placeEdit();

    QVXBaseTextEdit *m_edit;
    QMargins m_editMargins{2, 2, 2, 2};
};
