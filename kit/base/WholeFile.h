#pragma once

#include <QSaveFile>

/// Puts the file in the place of the old one, if all of it could be written. `QSaveFile::commit`
/// alone does not notice when the last buffered bytes find no room on the disk.
[[nodiscard]] inline bool commitWhole(QSaveFile &file)
{
    return file.flush() && file.commit();
}
