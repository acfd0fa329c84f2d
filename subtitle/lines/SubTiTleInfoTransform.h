#pragma once

#include <QString>
#include <QStringView>
#include <QTime>

/// Conversions between the values of subtitle lines, of the timeline and of subtitle files.
/// Any thread may call them.
class SubTiTleInfoTransform
{
public:
    /// Length of a new subtitle in milliseconds, always above 0. Reads the settings file.
    static qint64 getCommomDuration();

    /// The top byte of a colour 0xAARRGGBB.
    static int getAlpha(int colour);
    static int setAlpha(int colour, int alpha);

    /// Time of day to microseconds and back. What is below one millisecond is dropped, what a
    /// QTime cannot hold becomes its first or last millisecond.
    static qint64 timeConvertToInt(QTime time);
    static QTime intConvertToTime(qint64 microseconds);

    /// ASS colours are written "&HAABBGGRR" and count transparency instead of opacity.
    static quint32 assColorToArgb(QStringView text, bool *ok = nullptr);
    static QString argbToAssColor(quint32 argb);

    /// The scale of a line (percent) belongs to the picture, the font size of an ASS file to the
    /// height of its script.
    static double assSizeToScale(double size, int playResY);
    static double scaleToAssSize(double scale, int playResY);

    /// The alignment numbers of SSA files as on the numeric keypad.
    static int legacyAlignment(int code);

    /// ASS files count angles counter-clockwise, lines clockwise. 0 to 359 either way.
    static int reverseAngle(double degrees);

    /// Reads "h:mm:ss", "mm:ss" and either with a decimal fraction after ",", "." or ":".
    /// `milliseconds` changes only on success. With `length`, which gets the number of characters
    /// read, anything may follow the time; without it nothing but blanks.
    static bool parseTime(QStringView text, qint64 &milliseconds, int *length = nullptr);

    static QString formatSrtTime(qint64 milliseconds);  // 01:02:03,004
    static QString formatAssTime(qint64 milliseconds);  // 1:02:03.00
    static QString formatLrcTime(qint64 milliseconds);  // 62:03.00
};
