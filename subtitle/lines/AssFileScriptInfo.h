#pragma once

#include <QString>

/// What an ASS file says about itself. The defaults are those of a new script.
struct AssFileScriptInfo
{
    QString scriptType = QStringLiteral("v4.00+");
    QString collisions = QStringLiteral("Normal");
    int playResX = 768;
    int playResY = 576;
    double timer = 100.0;
};
