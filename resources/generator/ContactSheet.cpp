#include "ContactSheet.h"

#include <QFontMetrics>
#include <QImage>
#include <QPainter>

namespace {

const int kSheetWidth = 1880;
const int kGap = 16;
const int kLabelHeight = 18;
const int kTallest = 300;  // pixels; higher pictures are shown smaller

/// The colour on which the program shows pictures of this scheme.
QColor ground(const QString &scheme)
{
    if (scheme.startsWith("player"))
        return QColor(24, 24, 24);
    if (scheme == "tool" || scheme == "title" || scheme == "close")
        return QColor(240, 243, 250);
    if (scheme.startsWith("window"))
        return QColor(160, 164, 170);
    return Qt::white;
}

/// A picture, its half size as on an ordinary screen, and its name.
QImage tile(const Picture &picture, const QImage &image)
{
    QImage shown = image;
    if (shown.height() > kTallest)
        shown = shown.scaledToHeight(kTallest, Qt::SmoothTransformation);
    const bool withHalf = shown.size() == image.size() && image.width() < kSheetWidth / 2;
    const QImage half =
        withHalf ? image.scaled(image.size() / 2, Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
                 : QImage();
    QFont font("DejaVu Sans");
    font.setPixelSize(11);
    const int nameWidth = QFontMetrics(font).horizontalAdvance(picture.file);
    const int width = qMax(shown.width() + (withHalf ? kGap + half.width() : 0), nameWidth) + kGap;
    QImage tile(width, kLabelHeight + shown.height() + kGap, QImage::Format_RGB32);
    tile.fill(ground(picture.scheme));
    QPainter painter(&tile);
    painter.setFont(font);
    painter.setPen(ground(picture.scheme).lightness() < 128 ? Qt::white : Qt::darkGray);
    painter.drawText(kGap / 2, 13, picture.file);
    painter.drawImage(kGap / 2, kLabelHeight + kGap / 4, shown);
    if (withHalf)
        painter.drawImage(kGap / 2 + shown.width() + kGap, kLabelHeight + kGap / 4, half);
    return tile;
}

}  // namespace

QImage contactSheet(const PictureList &list, const QString &folder)
{
    QVector<QImage> tiles;
    QVector<QPoint> places;
    QPoint place(kGap, kGap);
    int rowHeight = 0;
    for (const Picture &picture : list.pictures) {
        const QImage image(folder + '/' + picture.file);
        if (image.isNull())
            return QImage();
        tiles.append(tile(picture, image));
        if (place.x() + tiles.last().width() + kGap > kSheetWidth) {
            place = QPoint(kGap, place.y() + rowHeight + kGap);
            rowHeight = 0;
        }
        places.append(place);
        place.rx() += tiles.last().width() + kGap;
        rowHeight = qMax(rowHeight, tiles.last().height());
    }
    QImage sheet(kSheetWidth, place.y() + rowHeight + kGap, QImage::Format_RGB32);
    sheet.fill(QColor(205, 208, 214));
    QPainter painter(&sheet);
    for (int index = 0; index < tiles.size(); ++index)
        painter.drawImage(places[index], tiles[index]);
    return sheet;
}
