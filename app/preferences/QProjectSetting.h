#pragma once

#include <QString>

/// Folders for the program's own files, and how often projects are saved by themselves. Each value
/// is kept for the process and apart from it in the settings: `set...` changes only the former,
/// `save...` only the latter. GUI thread only.
class QProjectSetting
{
public:
    // `get...` reads the settings at first, and makes the folder.

    static void setTempPath(const QString &path);
    static QString getTempPath();
    static QString readTempPathForXml();
    static void saveTempPathToXml(const QString &path);

    static void setRecordPath(const QString &path);
    static QString getRecordPath();
    static QString readRecordPathForXml();
    static void saveRecordPathToXml(const QString &path);

    static void setAutoSavePath(const QString &path);
    static QString getAutoSavePath();
    static QString readAutoSavePathForXml();
    static void saveAutoSavePathToXml(const QString &path);

    static void setDefaultSavePath(const QString &path);
    static QString getDefaultSavePath();
    static QString readDefaultSavePathForXml();
    static void saveDefaultSavePathToXml(const QString &path);

    static void createDir(const QString &path);

    static void setAutoSaveEnable(bool enable, bool save);
    static bool getAudoSaveEnable(bool fromFile);
    /// At least 1.
    static void setAutoSaveTime(int value, bool save);
    static int getAutoSaveTime(bool fromFile);

private:
    static bool s_bAutoSaveEnable;
    static int s_bAutoSaveTime;
};
