#include "QVXEmployer.h"

#include "ProductInfo.h"
#include "QVXProjectPath.h"
#include "QVXProjectSetting.h"
#include "QVXSingleApplication.h"

#include <QFile>

QString QVXEmployer::InitEmployer(const QString &name, const QString &folder)
{
    QString path = QVXProjectPath::getApplicationDirPath() +
                   QStringLiteral("%1/%2.app/Contents/MacOS/%2").arg(folder, name);
    QVXProjectPath::formatPath(path);
    return QFile::exists(path) ? QVXSingleApplication::checkSocketNameForPath(path) : QString();
}

void QVXEmployer::InitLogInfo(const QString &name, const QString &version)
{
    const QString program = ProductInfo::shortName().remove(QLatin1Char(' '));
    QVXProjectSetting::setLogFilePath(QVXProjectPath::getLogFilePath(name, version) +
                                      QLatin1Char('/') + program + QLatin1String("_Log.txt"));
}
