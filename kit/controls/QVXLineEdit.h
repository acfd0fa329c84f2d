#pragma once

#include "QVXBaseRectImageDraw.h"

#include <QLineEdit>

/// Line edit before an image strip; without one it looks as Qt draws it.
class QVXLineEdit : public QLineEdit, public QVXBaseRectImageDraw
{
    Q_OBJECT

public:
    explicit QVXLineEdit(QWidget *parent = nullptr);

    /// Makes the edit transparent and draws the strip behind the text. An empty path or missing
    /// file only takes the strip away: the frame of Qt does not come back and the text stays in
    /// place.
    void setBackgroundImage(const QString &file);

    /// Also keeps the palette's Text colour for the placeholder.
    void setPalette(const QPalette &palette);

    void setAlignment(Qt::Alignment alignment);
    Qt::Alignment alignment() const { return QLineEdit::alignment(); }

protected:
    bool event(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void enterEvent(QEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void changeEvent(QEvent *event) override;
};
