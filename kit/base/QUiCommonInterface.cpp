#include "QUiCommonInterface.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QThread>
#include <QUrl>

void QUiCommonInterface::showFileInFolder(const std::string &utf8Path)
{
    const QFileInfo file(QString::fromStdString(utf8Path));
    QDesktopServices::openUrl(QUrl::fromLocalFile(file.absolutePath()));
}

void QUiCommonInterface::Sleep(qint64 microseconds)
{
    QThread::usleep(static_cast<quint32>(microseconds));
}
