#include "QProjectSetting.h"

#include "QVXProjectPath.h"
#include "QVXProjectSetting.h"
#include "YesNoSetting.h"

#include <QDir>

#include <algorithm>

namespace {

// Each value is the only one of its group.

constexpr YesNoSetting kAutoSave{"AutoSave_Enable_Key", "AutoSave_Enable_Value", true};

QString stored(const char *name, const QString &defaultValue)
{
    return QVXProjectSetting::GetItemValue(QLatin1String(name) + QLatin1String("_Key"),
                                           QLatin1String(name) + QLatin1String("_Value"),
                                           defaultValue);
}

void store(const char *name, const QString &value)
{
    QVXProjectSetting::SetItemValue(QLatin1String(name) + QLatin1String("_Key"),
                                    QLatin1String(name) + QLatin1String("_Value"), value);
}

struct Folder
{
    const char *name;
    const char *inDocuments;  // null: the temporary folder
    QString path;

    QString read() const
    {
        QString usual = inDocuments ? QVXProjectPath::getDocumentPath(QString(), QString()) +
                                          QLatin1String(inDocuments)
                                    : QVXProjectPath::getTempSavePath(QString(), QString());
        QVXProjectPath::formatPath(usual);
        return stored(name, usual);
    }

    QString get()
    {
        if (path.isEmpty())
            path = read();
        QProjectSetting::createDir(path);
        return path;
    }
};

Folder s_temp{"Temp_Path", nullptr, {}};
Folder s_record{"Record_Path", "/Recorded", {}};
Folder s_autoSave{"AutoSave_Path", "/Backup", {}};
Folder s_defaultSave{"DefualtSave_Path", "/Projects", {}};

}  // namespace

bool QProjectSetting::s_bAutoSaveEnable = true;
int QProjectSetting::s_bAutoSaveTime = 5;

void QProjectSetting::setTempPath(const QString &path)
{
    s_temp.path = path;
}

QString QProjectSetting::getTempPath()
{
    return s_temp.get();
}

QString QProjectSetting::readTempPathForXml()
{
    return s_temp.read();
}

void QProjectSetting::saveTempPathToXml(const QString &path)
{
    store(s_temp.name, path);
}

void QProjectSetting::setRecordPath(const QString &path)
{
    s_record.path = path;
}

QString QProjectSetting::getRecordPath()
{
    return s_record.get();
}

QString QProjectSetting::readRecordPathForXml()
{
    return s_record.read();
}

void QProjectSetting::saveRecordPathToXml(const QString &path)
{
    store(s_record.name, path);
}

void QProjectSetting::setAutoSavePath(const QString &path)
{
    s_autoSave.path = path;
}

QString QProjectSetting::getAutoSavePath()
{
    return s_autoSave.get();
}

QString QProjectSetting::readAutoSavePathForXml()
{
    return s_autoSave.read();
}

void QProjectSetting::saveAutoSavePathToXml(const QString &path)
{
    store(s_autoSave.name, path);
}

void QProjectSetting::setDefaultSavePath(const QString &path)
{
    s_defaultSave.path = path;
}

QString QProjectSetting::getDefaultSavePath()
{
    return s_defaultSave.get();
}

QString QProjectSetting::readDefaultSavePathForXml()
{
    return s_defaultSave.read();
}

void QProjectSetting::saveDefaultSavePathToXml(const QString &path)
{
    store(s_defaultSave.name, path);
}

void QProjectSetting::createDir(const QString &path)
{
    QDir().mkpath(path);
}

void QProjectSetting::setAutoSaveEnable(bool enable, bool save)
{
    s_bAutoSaveEnable = enable;
    if (save)
        kAutoSave.store(enable);
}

bool QProjectSetting::getAudoSaveEnable(bool fromFile)
{
    if (fromFile)
        s_bAutoSaveEnable = kAutoSave.isOn();
    return s_bAutoSaveEnable;
}

void QProjectSetting::setAutoSaveTime(int value, bool save)
{
    s_bAutoSaveTime = std::max(1, value);
    if (save)
        store("AutoSave_Time", QString::number(s_bAutoSaveTime));
}

int QProjectSetting::getAutoSaveTime(bool fromFile)
{
    if (fromFile)
        s_bAutoSaveTime = stored("AutoSave_Time", QStringLiteral("5")).toInt();
    return s_bAutoSaveTime;
}
