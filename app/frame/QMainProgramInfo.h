#pragma once

#include <QString>

/// What cooperating programs tell each other about themselves, in one line of text:
/// "[key:value];[key:value]".
struct QMainProgramInfo
{
    QString shortName;
    QString defaultProjectName;
    QString language = QStringLiteral("English");
    bool showLogs = false;
    bool resetOutputPath = false;
    bool resetWarnings = false;

    /// What the text does not say keeps its default.
    static QMainProgramInfo getInfoByQString(const QString &text);
    QString toStrMessage() const;
};
