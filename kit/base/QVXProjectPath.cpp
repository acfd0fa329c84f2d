#include "QVXProjectPath.h"

#include "QProjectConfig.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>

#include <unistd.h>

namespace {

/// "name version"; an empty argument takes the configured one.
QString folderName(const QString &name, const QString &version)
{
    const QProjectConfig *config = QProjectConfig::getProjectConfig();
    const QString product = name.isEmpty() ? config->projectName() : name;
    const QString edition = version.isEmpty() ? config->versionName() : version;
    return product.isEmpty() || edition.isEmpty() ? product : product + QLatin1Char(' ') + edition;
}

QString madeFolder(const QString &root, const QString &name)
{
    QString path = name.isEmpty() ? root : root + QLatin1Char('/') + name;
    QVXProjectPath::formatPath(path);
    QDir().mkpath(path);
    return path;
}

}  // namespace

void QVXProjectPath::formatPath(QString &path)
{
    path.replace(QLatin1Char('\\'), QLatin1Char('/'));
    path.replace(QLatin1String("//"), QLatin1String("/"));
}

QString QVXProjectPath::getResourcePath(const QString &sub)
{
    static const QString kFolder =
        QCoreApplication::applicationDirPath() + QLatin1String("/resources");
    QString path = sub.isEmpty() ? kFolder : kFolder + QLatin1Char('/') + sub;
    formatPath(path);
    return path;
}

QString QVXProjectPath::getApplicationDirPath()
{
    static const QString kFolder = [] {
        const QString path = QCoreApplication::applicationDirPath();
        return path.left(path.lastIndexOf(QLatin1Char('/')) + 1);
    }();
    return kFolder;
}

QString QVXProjectPath::getAppDataPath(const QString &name, const QString &version)
{
    return madeFolder(QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation),
                      folderName(name, version));
}

QString QVXProjectPath::getDocumentPath(const QString &name, const QString &)
{
    return madeFolder(QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation),
                      name.isEmpty() ? QProjectConfig::getProjectConfig()->projectName() : name);
}

QString QVXProjectPath::getTempSavePath(const QString &name, const QString &version)
{
    const QString folder = folderName(name, version);
    const QString shared = QDir::tempPath();  // empty when it does not exist
    if (!shared.isEmpty()) {
        const QString path =
            madeFolder(shared, folder + QLatin1Char('-') + QString::number(geteuid()));
        const QFileInfo made(path);
        if (made.isDir() && !made.isSymLink() && made.ownerId() == geteuid() &&
            QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner))
            return path;
    }
    return madeFolder(QStandardPaths::writableLocation(QStandardPaths::GenericCacheLocation),
                      folder);
}

QString QVXProjectPath::getLogFilePath(const QString &, const QString &)
{
    return getAppDataPath(QString(), QString());
}
