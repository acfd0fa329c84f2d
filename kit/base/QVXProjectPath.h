#pragma once

#include <QString>

/// The folders of the program. All results are normalised and have no trailing "/", unless said
/// otherwise. Folders that are written to are made when missing.
class QVXProjectPath
{
public:
    /// In place: every backslash becomes "/", then every "//" becomes "/", in one pass each.
    static void formatPath(QString &path);

    /// Folder of pictures and lists beside the program, or `sub` in it. It may be read-only.
    static QString getResourcePath(const QString &sub = QString());

    /// Parent of the program's folder, with a trailing "/".
    static QString getApplicationDirPath();

    /// The program's own data. Empty arguments take product and version name of `QProjectConfig`;
    /// before these are set, this is the folder that holds the data of all programs.
    static QString getAppDataPath(const QString &name, const QString &version);

    /// Folder of the program in the user's documents.
    static QString getDocumentPath(const QString &name, const QString &version);

    /// This user's own. It lies in the cache where the temporary folder cannot be written, or
    /// somebody else has taken the name.
    static QString getTempSavePath(const QString &name, const QString &version);

    /// The folder for log files; the arguments have no influence.
    static QString getLogFilePath(const QString &name = QString(),
                                  const QString &version = QString());
};
