#pragma once

#include "PicturedButton.h"

#include <QCheckBox>

/// Check box drawn from images.
class QVXCheckBox : public PicturedButton<QCheckBox>
{
    Q_OBJECT

public:
    explicit QVXCheckBox(QWidget *parent = nullptr);

    /// An empty third path: no picture for the partial state. With `twoCell` each image holds two
    /// cells side by side, enabled and disabled.
    void setCheckImage(const QString &checked, const QString &unchecked,
                       const QString &partiallyChecked, bool twoCell);

protected:
    Qt::CheckState shownState() const override { return checkState(); }
};
