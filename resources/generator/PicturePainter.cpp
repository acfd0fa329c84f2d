#include "PicturePainter.h"

#include <QFile>
#include <QPainter>
#include <QPainterPath>
#include <QRegularExpression>
#include <QSvgRenderer>

namespace {

const int kPixelsPerPoint = 2;

QPen borderPen(const QColor &colour)
{
    return colour.isValid() ? QPen(colour, 1) : QPen(Qt::NoPen);
}

QBrush groundBrush(const QColor &colour)
{
    return colour.isValid() ? QBrush(colour) : QBrush(Qt::NoBrush);
}

/// A window with a band for its title and one for its buttons; `rule` is drawn above the latter.
void paintWindow(QPainter &painter, const QRectF &frame, int top, int bottom, int radius,
                 const QColor &rule, const StateColours &colours)
{
    QPainterPath outline;
    outline.addRoundedRect(frame, radius, radius);
    painter.save();
    painter.setClipPath(outline);
    painter.fillRect(frame, colours.fill);
    painter.fillRect(QRectF(0, 0, frame.right() + 1, top), colours.line);
    if (bottom > 0) {
        const qreal start = frame.bottom() + 0.5 - bottom;
        painter.fillRect(QRectF(0, start, frame.right() + 1, bottom), colours.line);
        if (rule.isValid())
            painter.fillRect(QRectF(0, start - 1, frame.right() + 1, 1), rule);
    }
    painter.restore();
    painter.strokePath(outline, borderPen(colours.accent));
}

}  // namespace

PicturePainter::PicturePainter(const QString &ownFolder, const QString &iconFolder)
    : m_ownFolder(ownFolder)
    , m_iconFolder(iconFolder)
{
}

QImage PicturePainter::paint(const Picture &picture, const QVector<StateColours> &scheme)
{
    const QSize cell = picture.cell * kPixelsPerPoint;
    QImage image(cell.width() * picture.states.size(), cell.height(),
                 QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    for (int index = 0; index < picture.states.size(); ++index) {
        painter.resetTransform();
        painter.translate(index * cell.width(), 0);
        painter.scale(kPixelsPerPoint, kPixelsPerPoint);
        painter.setClipRect(QRect(QPoint(0, 0), picture.cell));
        for (const QString &layer : picture.layers) {
            if (!paintLayer(painter, layer, picture.cell, scheme[picture.states[index]])) {
                m_error = picture.file + ": " + m_error;
                return QImage();
            }
        }
    }
    painter.end();
    return image;
}

/// A layer is "-" for nothing, "@shape" or "@shape:size:size" for a frame, else a drawing.
bool PicturePainter::paintLayer(QPainter &painter, const QString &layer, QSize cell,
                                const StateColours &colours)
{
    if (layer == "-")
        return true;
    if (!layer.startsWith('@'))
        return paintDrawing(painter, layer, cell, colours);
    QStringList words = layer.mid(1).split(':');
    const QString shape = words.takeFirst();
    QVector<int> sizes;
    for (const QString &word : qAsConst(words))
        sizes.append(word.toInt());
    return paintFrame(painter, shape, sizes, cell, colours);
}

bool PicturePainter::paintDrawing(QPainter &painter, const QString &name, QSize cell,
                                  const StateColours &colours)
{
    // "22/edit-undo" is from the icon set, a plain name is one of our own drawings.
    QFile file((name.contains('/') ? m_iconFolder : m_ownFolder) + '/' + name + ".svg");
    if (!file.open(QIODevice::ReadOnly)) {
        m_error = "no drawing " + name;
        return false;
    }
    const auto text = [](const QColor &colour) {
        return colour.isValid() ? colour.name() : QString("none");
    };
    QString source = QString::fromUtf8(file.readAll());
    source.replace("currentColor", text(colours.line));
    source.replace("@fill", text(colours.fill));
    source.replace("@accent", text(colours.accent));
    static const QRegularExpression kPlaceHolder("\"@\\w*\"");
    const QRegularExpressionMatch unknown = kPlaceHolder.match(source);
    if (unknown.hasMatch()) {
        m_error = "unknown place-holder " + unknown.captured() + " in " + name;
        return false;
    }
    QSvgRenderer drawing(source.toUtf8());
    if (!drawing.isValid()) {
        m_error = "no valid drawing " + name;
        return false;
    }
    QRectF place(QPointF(0, 0), drawing.viewBoxF().size());
    // On half points at the most, which are whole pixels.
    place.moveTopLeft(QPointF(int(cell.width() - place.width()) / 2.0,
                              int(cell.height() - place.height()) / 2.0));
    drawing.render(&painter, place);
    return true;
}

bool PicturePainter::paintFrame(QPainter &painter, const QString &shape, const QVector<int> &sizes,
                                QSize cell, const StateColours &colours)
{
    const QRectF whole(QPointF(0, 0), QSizeF(cell));
    const QRectF frame = whole.adjusted(0.5, 0.5, -0.5, -0.5);
    const int size = sizes.value(0);
    painter.setPen(borderPen(colours.accent));
    painter.setBrush(groundBrush(colours.fill));
    if (shape == "box") {  // radius
        // Without a border the ground reaches to the edge.
        painter.drawRoundedRect(colours.accent.isValid() ? frame : whole, size, size);
    } else if (shape == "joined") {  // radius of the right corners; the left side adjoins a field
        QPainterPath outline;
        outline.addRoundedRect(frame.adjusted(-size - 1, 0, 0, 0), size, size);
        painter.drawPath(outline);
        painter.fillRect(QRectF(0, 0, 1, cell.height()), colours.accent);
    } else if (shape == "disc") {
        painter.drawEllipse(frame);
    } else if (shape == "bar") {
        painter.setPen(Qt::NoPen);
        painter.drawRoundedRect(whole, cell.height() / 2.0, cell.height() / 2.0);
    } else if (shape == "window" && sizes.size() >= 3) {  // title band, button band, radius, rule
        paintWindow(painter, frame, sizes[0], sizes[1], sizes[2],
                    sizes.value(3) ? colours.accent : QColor(), colours);
    } else {
        m_error = "no frame " + shape;
        return false;
    }
    return true;
}
