#pragma once

#include <QRect>

/// Where a picture stands in an area of this size: as large as it can be with its proportions, in
/// the middle.
inline QRect letterBox(QSize picture, QSize area)
{
    QSize fitted = picture;
    if (!area.isEmpty()) {
        const qint64 wide = qint64(picture.width()) * area.height();
        const qint64 high = qint64(picture.height()) * area.width();
        fitted = wide > high ? QSize(area.width(), int(high / picture.width()))
                             : QSize(int(wide / picture.height()), area.height());
    }
    return {{(area.width() - fitted.width()) / 2, (area.height() - fitted.height()) / 2}, fitted};
}
