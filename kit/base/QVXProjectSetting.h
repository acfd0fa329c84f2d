#pragma once

#include <QPair>
#include <QString>
#include <QStringList>

/// Settings of the program, one XML file in its data folder: an element for each group, an
/// attribute for each key. Booleans are "Y" and "N". Also reads the list of languages.
class QVXProjectSetting
{
public:
    /// Reads the file anew; `defaultValue` when nothing or an empty text is stored. Any thread.
    static QString GetItemValue(const QString &group, const QString &key,
                                const QString &defaultValue);
    /// Saves the whole file at once. Any thread.
    static void SetItemValue(const QString &group, const QString &key, const QString &value);

    static void setLogFilePath(const QString &path);
    static QString getLogFilePath();

    /// Names of all languages in the list, in file order.
    static QStringList GetLanguage(const QString &xmlPath);
    /// File and type of a language; two empty texts when the list does not have it.
    static QPair<QString, QString> GetLanguageFile(const QString &xmlPath,
                                                   const QString &languageName);

    /// English name of the language in use; unknown names count as English.
    static void setLanguageType(const QString &languageName);
    /// English 0, Chinese 1, German 2, French 3, Japanese 4, Spanish 5.
    static int languageType();
};
