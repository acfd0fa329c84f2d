#include "FolderOpener.h"

#include "QVXMessageBox.h"

#include <QCoreApplication>
#include <QDesktopServices>
#include <QFileInfo>
#include <QUrl>

void FolderOpener::open(QWidget *parent, const QString &path)
{
    if (!QFileInfo(path).isDir()) {
        QVXMessageBox::ShowMessage(
            parent, QCoreApplication::translate("FolderOpener", "Invalid path"), QString(),
            QVXMessageBox::ErrorIcon, QVXMessageBox::OkButton | QVXMessageBox::FirstIsDefault);
    }
    // The desktop decides what it can still do with the path.
    QDesktopServices::openUrl(QUrl::fromLocalFile(path));
}
