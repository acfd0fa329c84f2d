#pragma once

#include "SubtitleBoxImage.h"

#include <QMetaType>
#include <QString>
#include <QStringList>

/// One subtitle line with its whole style. A plain value: copy it freely, use one copy in one
/// thread at a time. Places and margins are fractions of the picture, colours are 0xAARRGGBB.
class QBaseSubtitleInfo
{
public:
    /// Plain text, its lines separated by "\n"; never "\r", tags or override blocks.
    QString text;
    /// Every row begins at the left: the marks in an Arabic or Hebrew text are placed for that.
    /// False: a row begins where its first letter says.
    bool beginsAtLeft = false;
    qint64 startTime = 0;  // milliseconds
    qint64 duration = 0;   // milliseconds
    /// 0 to 9 from files; the timeline writes back any number, -1 included. Never an array index.
    int trackRow = 0;

    QString fontFamily = QStringLiteral("Arial Unicode MS");  // may begin with "@" (vertical)
    QString fontFile;
    double fontSize = 20.0;
    double scaleX = 62.5;  // percent: font size x 100 / 32
    double scaleY = 62.5;
    int bold = 0;
    int italic = 0;
    int underline = 0;
    quint32 fontColor = 0xFFFFFFFF;
    quint32 outlineColor = 0xFF000000;
    quint32 backColor = 0x80000000;  // of ASS styles, kept for files; not drawn
    double outlineWidth = 2.0;       // in 1/576 of the picture height

    /// True: placed by `alignment` and the margins; false: by `posX` and `posY`.
    bool useAlignment = true;
    int alignment = 2;  // as on the numeric keypad, 1 to 9
    double marginH = 0.0;
    double marginV = 0.08;
    double posX = -100.0;  // -100 or less: not set
    double posY = -100.0;
    /// Which point of the text box the position names, as on the numeric keypad: 7, the top left
    /// corner, for every measured text. Write with `setPosition`.
    int posAnchor = 7;
    int angle = 0;                // degrees, clockwise
    double measuredWidth = 0.0;   // of the text box; 0: no text, or not measured
    double measuredHeight = 0.0;  // that of the last text when there is none; 0: never measured

    // Handed to the media library as they are.
    bool textFlag = true;
    double textFactor = 0.0;
    double textRatio = 0.08;

    quint32 boxColor = 0;  // 0: no box behind the text
    int styleIndex = 0;
    int layer = 0;               // of an ASS event, kept from reading to writing
    bool bLayoutChanged = true;  // the text must be measured again
    bool bBgChanged = true;      // the box image must be made again
    SubtitleBoxImage boxImage;
    uint firstLook = 0;  // what `isRestyled` compares with; 0: of a new line

    /// Draws all texts where the system has no font. Elsewhere the system also chooses what stands
    /// in for a missing family, as it does for players. Both are set at start-up, before any other
    /// thread runs.
    static QString s_defaultFontFile;
    static bool s_bHaveDefFont;  // false: the system has no font

    /// Sets size and both scales. The second argument has no effect.
    void setFontSize(double size, double = 0.0);
    /// As `setFontSize`, but the letters stay as stretched as they are.
    void resizeFont(double size);
    /// Takes the size anew from the horizontal scale. The argument has no effect.
    double getFontSize(double = 0.0);

    /// Some letters are read from the right, as those of Arabic and Hebrew.
    bool hasRightToLeftLetters() const;

    /// Everything of `other` but text and where its rows begin, times, row, layer and the first
    /// look; text and box are to be made again.
    void copyStyle(const QBaseSubtitleInfo &other);

    /// Placed by `posX` and `posY`, of which one that is not set counts as 0.
    bool hasFreePlace() const { return !useAlignment && (posX > -100.0 || posY > -100.0); }
    /// Sets the top left corner of the text box.
    void setPosition(double x, double y);

    /// Has the free place of a measured line name the point that stays where it is when the text
    /// grows: by the column of the alignment the left end, middle or right end of the upper edge,
    /// about which the text may be turned. `pictureShape` is width over height.
    void anchorToUpperEdge(double pictureShape);
    /// To be called when a text with a free place was measured anew. With its old size it stands
    /// exactly where it was, and growing does not take it out of the picture. `before` is the same
    /// line, or the one that it has its place from, as it was.
    void keepPlace(const QBaseSubtitleInfo &before);

    /// One number for look and place: lines that have the same differ only in text, where its rows
    /// begin, and times.
    uint look() const;
    /// Look and place are now those with which the line has come.
    void keepFirstLook();
    /// Whether it has been given another look or place since.
    bool isRestyled() const;

    /// The entry of `families` that equals `name` regardless of case; empty when there is none.
    static QString findSystemFontName(QStringList &families, QString name);
};

Q_DECLARE_METATYPE(QBaseSubtitleInfo)
