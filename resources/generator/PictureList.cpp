#include "PictureList.h"

#include <QFile>
#include <QRegularExpression>
#include <QTextStream>

#include <functional>

namespace {

/// Calls `take` with the words of every line that is neither empty nor a comment.
bool forEachLine(const QString &path, QString &error,
                 const std::function<QString(const QStringList &)> &take)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly | QIODevice::Text)) {
        error = path + ": " + file.errorString();
        return false;
    }
    QTextStream text(&file);
    for (int number = 1; !text.atEnd(); ++number) {
        const QString line = text.readLine().section('#', 0, 0).simplified();
        if (line.isEmpty())
            continue;
        const QString wrong = take(line.split(' '));
        if (!wrong.isEmpty()) {
            error = QString("%1:%2: %3").arg(path).arg(number).arg(wrong);
            return false;
        }
    }
    return true;
}

/// "-" is no colour, "r,g,b" an opaque one.
bool parseColour(const QString &text, QColor &colour)
{
    if (text == "-") {
        colour = QColor();
        return true;
    }
    static const QRegularExpression kPattern("^(\\d{1,3}),(\\d{1,3}),(\\d{1,3})$");
    const QRegularExpressionMatch match = kPattern.match(text);
    if (!match.hasMatch())
        return false;
    colour =
        QColor(match.captured(1).toInt(), match.captured(2).toInt(), match.captured(3).toInt());
    return colour.isValid();
}

}  // namespace

bool PictureList::read(const QString &folder)
{
    return readSchemes(folder + "/schemes.txt") && readPictures(folder + "/pictures.txt");
}

bool PictureList::readSchemes(const QString &file)
{
    return forEachLine(file, error, [this](const QStringList &words) -> QString {
        if (words.size() != 13)
            return "a scheme is a name and four times line, fill and accent";
        QVector<StateColours> states(4);
        for (int state = 0; state < 4; ++state) {
            if (!parseColour(words[1 + state * 3], states[state].line) ||
                !parseColour(words[2 + state * 3], states[state].fill) ||
                !parseColour(words[3 + state * 3], states[state].accent))
                return "a colour is \"r,g,b\" or \"-\"";
        }
        schemes.insert(words[0], states);
        return QString();
    });
}

bool PictureList::readPictures(const QString &file)
{
    return forEachLine(file, error, [this](const QStringList &words) -> QString {
        if (words.size() != 6)
            return "a picture is file, drawing, cell width, cell height, cells and scheme";
        Picture picture;
        picture.file = words[0];
        picture.layers = words[1].split('+');
        picture.cell = QSize(words[2].toInt(), words[3].toInt());
        switch (words[4].toInt()) {
        case 1:
            picture.states = {0};
            break;
        case 2:
            picture.states = {0, 3};
            break;
        case 4:
            picture.states = {0, 1, 2, 3};
            break;
        default:
            return "a picture has 1, 2 or 4 cells";
        }
        picture.scheme = words[5];
        if (picture.cell.isEmpty())
            return "a cell without size";
        if (!schemes.contains(picture.scheme))
            return "no scheme " + picture.scheme;
        pictures.append(picture);
        return QString();
    });
}
