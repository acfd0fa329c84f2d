#include "AssStyle.h"

AssStyle::AssStyle()
    : text(line)
{
    line.beginsAtLeft = true;  // unless the encoding says otherwise
}

quint32 AssStyle::boxColorOf(const QBaseSubtitleInfo &line) const
{
    quint32 color = 0;
    if (borderStyle == 3)
        color = line.outlineColor;
    else if (borderStyle == 4)
        color = line.backColor;
    return color >> 24 != 0 ? color : 0;
}
