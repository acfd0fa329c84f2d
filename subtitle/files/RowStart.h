#pragma once

#include "SubtitleFileData.h"

/// Where the rows of Arabic and Hebrew lines begin. Many files are written for players in which
/// every row begins at the left, with the full stop before the first letter, and must go on
/// beginning there.
namespace RowStart {

/// Finds it out for lines whose file does not say it. ASS files do for those in such letters; the
/// others may be translated later, and begin as the marks of these tell.
void setIn(SubtitleFileData &data);

/// Above 0 when the marks of a line that begins at the left are placed for that, below 0 when they
/// are not; 0: they do not tell. A line that begins elsewhere speaks against it.
int marksFirst(const QBaseSubtitleInfo &line);

}  // namespace RowStart
