#pragma once

#include "PictureList.h"

#include <QImage>

class QPainter;

/// Paints pictures from drawings and frames. Everything is made at double density: one point of a
/// cell is two pixels, and a drawing lies in the middle of its cell with one unit to one point, so
/// that lines on whole or half units stay sharp.
class PicturePainter
{
public:
    /// `ownFolder` holds our drawings, `iconFolder` the actions of the icon set, by size.
    PicturePainter(const QString &ownFolder, const QString &iconFolder);

    /// All cells side by side; null, with the reason in `error()`, for an unknown drawing.
    QImage paint(const Picture &picture, const QVector<StateColours> &scheme);

    QString error() const { return m_error; }

private:
    bool paintLayer(QPainter &painter, const QString &layer, QSize cell,
                    const StateColours &colours);
    bool paintDrawing(QPainter &painter, const QString &name, QSize cell,
                      const StateColours &colours);
    bool paintFrame(QPainter &painter, const QString &shape, const QVector<int> &sizes, QSize cell,
                    const StateColours &colours);

    QString m_ownFolder;
    QString m_iconFolder;
    QString m_error;
};
