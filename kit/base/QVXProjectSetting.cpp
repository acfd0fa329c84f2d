#include "QVXProjectSetting.h"

#include "QVXProjectPath.h"
#include "WholeFile.h"

#include <QDebug>
#include <QDomDocument>
#include <QFile>
#include <QSaveFile>

#include <algorithm>
#include <mutex>

namespace {

// Worker threads read settings while the user changes them.
std::mutex s_fileMutex;
QString s_logFilePath;
int s_languageType = 0;

QString settingsFile()
{
    return QVXProjectPath::getAppDataPath(QString(), QString()) +
           QLatin1String("/ProjectDefaultSetting.xml");
}

QDomDocument emptyDocument()
{
    QDomDocument document;
    document.appendChild(document.createProcessingInstruction(
        QStringLiteral("xml"), QStringLiteral("version=\"1.0\" encoding=\"UTF-8\"")));
    document.appendChild(document.createElement(QStringLiteral("ROOTITEM")));
    return document;
}

bool save(const QString &path, const QDomDocument &document)
{
    QSaveFile file(path);
    if (!file.open(QIODevice::WriteOnly) || file.write(document.toByteArray(4)) < 0 ||
        !commitWhole(file)) {
        qWarning() << "Settings not saved:" << path << file.errorString();
        return false;
    }
    return true;
}

/// Null when the file is missing or cannot be read.
QDomDocument readList(const QString &path)
{
    QFile file(path);
    QDomDocument document;
    if (!file.open(QIODevice::ReadOnly) || !document.setContent(&file))
        return {};
    return document;
}

}  // namespace

QString QVXProjectSetting::GetItemValue(const QString &group, const QString &key,
                                        const QString &defaultValue)
{
    const std::lock_guard<std::mutex> lock(s_fileMutex);
    const QString path = settingsFile();
    if (!QFile::exists(path)) {
        save(path, emptyDocument());
        return defaultValue;
    }
    const QString value = readList(path).documentElement().firstChildElement(group).attribute(key);
    return value.isEmpty() ? defaultValue : value;
}

void QVXProjectSetting::SetItemValue(const QString &group, const QString &key, const QString &value)
{
    const std::lock_guard<std::mutex> lock(s_fileMutex);
    const QString path = settingsFile();
    QDomDocument document = emptyDocument();
    QFile file(path);
    if (file.exists()) {
        if (!file.open(QIODevice::ReadOnly)) {
            qWarning() << "Settings not saved, the file cannot be read:" << path;
            return;
        }
        QDomDocument stored;
        const bool usable = stored.setContent(&file);
        file.close();
        if (usable) {
            const QDomElement known = stored.documentElement().firstChildElement(group);
            if (known.hasAttribute(key) && known.attribute(key) == value)
                return;  // a save waits for the disk
            document = stored;
        } else {
            // What the user had stays on disk, and new settings can be saved again.
            const QString damaged = path + QLatin1String(".bad");
            QFile::remove(damaged);
            if (!QFile::rename(path, damaged)) {
                qWarning() << "Settings not saved, the damaged file cannot be moved:" << path;
                return;
            }
        }
    }
    QDomElement root = document.documentElement();
    QDomElement element = root.firstChildElement(group);
    if (element.isNull())
        element = root.appendChild(document.createElement(group)).toElement();
    element.setAttribute(key, value);
    save(path, document);
}

void QVXProjectSetting::setLogFilePath(const QString &path)
{
    s_logFilePath = path;
    QVXProjectPath::formatPath(s_logFilePath);
}

QString QVXProjectSetting::getLogFilePath()
{
    return s_logFilePath;
}

QStringList QVXProjectSetting::GetLanguage(const QString &xmlPath)
{
    QStringList names;
    const QDomDocument document = readList(xmlPath);
    for (QDomElement item = document.documentElement().firstChildElement(); !item.isNull();
         item = item.nextSiblingElement())
        names.append(item.attribute(QStringLiteral("Language_Name")));
    return names;
}

QPair<QString, QString> QVXProjectSetting::GetLanguageFile(const QString &xmlPath,
                                                           const QString &languageName)
{
    const QDomDocument document = readList(xmlPath);
    for (QDomElement item = document.documentElement().firstChildElement(); !item.isNull();
         item = item.nextSiblingElement()) {
        if (item.attribute(QStringLiteral("Language_Name")) == languageName)
            return {item.attribute(QStringLiteral("Language_File")),
                    item.attribute(QStringLiteral("Language_Type"))};
    }
    return {};
}

void QVXProjectSetting::setLanguageType(const QString &languageName)
{
    static const QStringList kNames{QStringLiteral("English"),  QStringLiteral("Chinese"),
                                    QStringLiteral("German"),   QStringLiteral("French"),
                                    QStringLiteral("Japanese"), QStringLiteral("Spanish")};
    s_languageType = std::max(0, kNames.indexOf(languageName));
}

int QVXProjectSetting::languageType()
{
    return s_languageType;
}
