#include "ContactSheet.h"
#include "PictureList.h"
#include "PicturePainter.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QGuiApplication>
#include <QSaveFile>

#include <cstdio>
#include <memory>

namespace {

int fail(const QString &reason)
{
    std::fprintf(stderr, "%s\n", qPrintable(reason));
    return 1;
}

/// `QImage::save` with a path does not notice a full disk: the last bytes are written when the file
/// is closed, without a word. Empty pictures would count as made in all later builds.
int save(const QImage &image, const QString &path)
{
    QSaveFile file(path);
    const bool isSaved = QDir().mkpath(QFileInfo(path).path()) && file.open(QIODevice::WriteOnly) &&
                         image.save(&file, "PNG") && file.flush() && file.commit();
    return isSaved ? 0 : fail("cannot write " + path + ". Is the disk full?");
}

}  // namespace

/// make-pictures LISTS ICONS FOLDER: makes all pictures of the lists in the folder.
/// make-pictures LISTS ICONS FOLDER SHEET: makes a sheet that shows the pictures of the folder.
int main(int argc, char **argv)
{
    if (argc < 4 || argc > 5)
        return fail("usage: make-pictures LISTS ICONS FOLDER [SHEET]");
    // Pictures need no fonts and so no display; the sheet has names beside them.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const std::unique_ptr<QCoreApplication> application(
        argc == 5 ? new QGuiApplication(argc, argv) : new QCoreApplication(argc, argv));
    const QStringList arguments = application->arguments();
    const QString lists = arguments[1], icons = arguments[2], folder = arguments[3];

    PictureList list;
    if (!list.read(lists))
        return fail(list.error);
    if (arguments.size() == 5) {
        const QImage sheet = contactSheet(list, folder);
        return sheet.isNull() ? fail("no sheet was made") : save(sheet, arguments[4]);
    }
    PicturePainter painter(lists, icons);
    for (const Picture &picture : qAsConst(list.pictures)) {
        const QImage image = painter.paint(picture, list.schemes[picture.scheme]);
        if (image.isNull())
            return fail(painter.error());
        if (const int result = save(image, folder + '/' + picture.file))
            return result;
    }
    return 0;
}
