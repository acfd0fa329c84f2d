#pragma once

#include "CheckPictures.h"

#include <QCheckBox>

/// Check box drawn from images; without them it looks as Qt draws it. It takes the size of its
/// picture and text until somebody gives it another one.
class QVXCheckBox : public QCheckBox
{
    Q_OBJECT

public:
    explicit QVXCheckBox(QWidget *parent = nullptr);

    /// An empty third path: no picture for the partial state. With `twoCell` each image holds two
    /// cells side by side, enabled and disabled.
    void setCheckImage(const QString &checked, const QString &unchecked,
                       const QString &partiallyChecked, bool twoCell);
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
