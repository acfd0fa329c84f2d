#include "QMainProgramInfo.h"

#include <QStringList>

namespace {

struct TextField
{
    const char *key;
    QString QMainProgramInfo::*value;
};

struct SwitchField
{
    const char *key;
    bool QMainProgramInfo::*value;
};

const TextField kTexts[] = {
    {"Program_Short_Name", &QMainProgramInfo::shortName},
    {"Project_Def_Name", &QMainProgramInfo::defaultProjectName},
    {"Program_Languge", &QMainProgramInfo::language},
};

const SwitchField kSwitches[] = {
    {"Is_Show_Logs", &QMainProgramInfo::showLogs},
    {"Is_Reset_Outpath", &QMainProgramInfo::resetOutputPath},
    {"Is_Reset_warning", &QMainProgramInfo::resetWarnings},
};

}  // namespace

QMainProgramInfo QMainProgramInfo::getInfoByQString(const QString &text)
{
    QMainProgramInfo info;
    for (const QString &item : text.split(QLatin1Char(';'))) {
        const int open = item.indexOf(QLatin1Char('['));
        const int colon = item.indexOf(QLatin1Char(':'));
        const int close = item.indexOf(QLatin1Char(']'));
        if (open < 0 || colon < open || close < colon)
            continue;
        const QString key = item.mid(open + 1, colon - open - 1).trimmed();
        const QString value = item.mid(colon + 1, close - colon - 1).trimmed();
        for (const TextField &field : kTexts) {
            if (key == QLatin1String(field.key))
                info.*field.value = value;
        }
        for (const SwitchField &field : kSwitches) {
            if (key == QLatin1String(field.key))
                info.*field.value = value.toInt() != 0;
        }
    }
    return info;
}

QString QMainProgramInfo::toStrMessage() const
{
    QStringList items;
    for (const TextField &field : kTexts)
        items << QStringLiteral("[%1:%2]").arg(QLatin1String(field.key), this->*field.value);
    for (const SwitchField &field : kSwitches)
        items << QStringLiteral("[%1:%2]").arg(QLatin1String(field.key)).arg(this->*field.value);
    return items.join(QLatin1Char(';'));
}
