#include "ContactSheet.h"
#include "PictureList.h"
#include "PicturePainter.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QGuiApplication>

#include <cstdio>
#include <memory>

namespace {

int fail(const QString &reason)
{
    std::fprintf(stderr, "%s\n", qPrintable(reason));
    return 1;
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
        return !sheet.isNull() && sheet.save(arguments[4]) ? 0 : fail("no sheet was made");
    }
    PicturePainter painter(lists, icons);
    for (const Picture &picture : qAsConst(list.pictures)) {
        const QImage image = painter.paint(picture, list.schemes[picture.scheme]);
        if (image.isNull())
            return fail(painter.error());
        const QString path = folder + '/' + picture.file;
        if (!QDir().mkpath(QFileInfo(path).path()) || !image.save(path, "PNG"))
            return fail("cannot write " + path);
    }
    return 0;
}
