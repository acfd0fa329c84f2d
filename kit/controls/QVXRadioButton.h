#pragma once

#include "CheckPictures.h"

#include <QRadioButton>

/// Radio button drawn from images; without them it looks as Qt draws it. It takes the size of its
/// picture and text until somebody gives it another one.
class QVXRadioButton : public QRadioButton
{
    Q_OBJECT

public:
    explicit QVXRadioButton(QWidget *parent = nullptr);

    /// The pictures are a box beside the text; `buttonMode` is always false. With `twoCell` each
    /// image holds two cells side by side, enabled and disabled.
    void setCheckImage(const QString &checked, const QString &unchecked, bool buttonMode,
                       bool twoCell);
    /// Hides that of Qt, which would leave the old size.
    void setText(const QString &text);

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

protected:
    bool hitButton(const QPoint &position) const override;
    void paintEvent(QPaintEvent *event) override;
    void changeEvent(QEvent *event) override;

private:
    CheckPictures m_pictures;
};
