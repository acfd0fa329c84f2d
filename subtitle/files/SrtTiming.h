#pragma once

#include <QStringView>

/// The line of an SRT cue that gives its times.
struct SrtTiming
{
    enum class Kind { Text, Readable, Damaged };

    /// "00:00:01,000 --> 00:00:02,500" and its relatives; what follows the second time is ignored.
    /// After a cue's number it takes less to look like a timing line.
    static SrtTiming of(QStringView line, bool isAfterNumber);

    /// Without blanks around it, and with the signs of ASCII in place of those that keyboards and
    /// translators of other languages leave in numbers and times: "００：００：０１，０００".
    static QString withPlainSigns(QStringView line);

    Kind kind = Kind::Text;
    qint64 startMs = 0;
    qint64 endMs = 0;  // 0 when the line gives none
};
