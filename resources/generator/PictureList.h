#pragma once

#include <QColor>
#include <QHash>
#include <QSize>
#include <QString>
#include <QStringList>
#include <QVector>

/// The colours of one state of a picture. An invalid colour draws nothing.
struct StateColours
{
    QColor line;    // lines and texts; `currentColor` of a drawing
    QColor fill;    // ground of a frame, filled parts; `@fill`
    QColor accent;  // border of a frame, second colour; `@accent`
};

/// What the lists `pictures.txt` and `schemes.txt` say about one picture file.
struct Picture
{
    QString file;        // below the output folder
    QStringList layers;  // drawings and frames, the lowest first
    QSize cell;          // in points; one point is two pixels
    QVector<int>
        states;  // of the cells from left to right: 0 normal, 1 hover, 2 pressed, 3 disabled
    QString scheme;
};

class PictureList
{
public:
    /// Reads both lists of the folder; false, with the reason in `error`, at the first wrong line.
    bool read(const QString &folder);

    QVector<Picture> pictures;
    QHash<QString, QVector<StateColours>> schemes;  // four states each
    QString error;

private:
    bool readSchemes(const QString &file);
    bool readPictures(const QString &file);
};
