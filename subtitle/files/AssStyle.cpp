#include "AssStyle.h"

AssStyle::AssStyle()
    : text(line)
    , marginLeft(line.marginH)
    , marginRight(line.marginH)
{
    line.beginsAtLeft = true;  // unless the encoding says otherwise
}

void AssStyle::finish(QBaseSubtitleInfo &finished) const
{
    finished.marginH = finished.alignment % 3 == 0 ? marginRight : marginLeft;
    finished.boxColor = 0;
    if (borderStyle == 3)
        finished.boxColor = finished.outlineColor;
    else if (borderStyle == 4)
        finished.boxColor = finished.backColor;
    if (finished.boxColor >> 24 == 0)
        finished.boxColor = 0;
}
