#pragma once

#include <QStringView>

/// Numbers in subtitle files: "." is the point, whatever the user's language, and what follows the
/// number is ignored.
class TextNumber
{
public:
    /// False, with `value` untouched, when no number stands here or it is beyond a billion.
    static bool read(QStringView text, double &value);
    static bool read(QStringView text, int &value);

    /// A text of nothing but digits, at most 18 of them.
    static bool readDigits(QStringView text, qint64 &value);
};
