#pragma once

#include <QMetaType>
#include <QString>

/// What the property panel shows and changes of one subtitle line. Colours are 0xAARRGGBB; the
/// alpha of a line's colours is changed through `fontAlpha` and `bgAlpha` only.
struct SubtitlePro
{
    QString text;  // its lines separated by "\n"
    int fontColor = 0;
    QString fontFamily = QStringLiteral("Arial Unicode MS");
    double fontSize = 20.0;
    bool bBold = false;
    bool bItalic = false;
    bool bUnderline = false;
    int outlineColor = 0;
    int outlineSize = 2;
    int fontAlpha = 100;  // 0 to 255, of text, outline and shadow
    int bgColor = 0;      // of the box behind the text
    int bgAlpha = 0;
    /// True: placed by `alignment` and `marginV`; false: where the user has put it on the picture.
    bool bUseAlignment = true;
    int alignment = 2;     // as on the numeric keypad, 1 to 9
    double marginV = 0.0;  // fraction of the picture's height
    // Handed on to the line with the next write.
    bool bLayoutChanged = false;  // the text must be measured again
    bool bBgChanged = false;      // the box image must be made again
};

Q_DECLARE_METATYPE(SubtitlePro)
