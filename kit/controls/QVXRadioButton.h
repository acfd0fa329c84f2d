#pragma once

#include "PicturedButton.h"

#include <QRadioButton>

/// Radio button drawn from images.
class QVXRadioButton : public PicturedButton<QRadioButton>
{
    Q_OBJECT

public:
    explicit QVXRadioButton(QWidget *parent = nullptr);

    /// The pictures are a box beside the text; `buttonMode` is always false. With `twoCell` each
    /// image holds two cells side by side, enabled and disabled.
    void setCheckImage(const QString &checked, const QString &unchecked, bool buttonMode,
                       bool twoCell);

protected:
    Qt::CheckState shownState() const override { return isChecked() ? Qt::Checked : Qt::Unchecked; }
};
