#pragma once

#include "SubtitleFileData.h"

/// Where the rows of Arabic and Hebrew lines begin.
namespace RowStart {

/// Finds it out for files that do not say it, as ASS files do. Many are written for players in
/// which every row begins at the left, with the full stop before the first letter, and must go on
/// beginning there. Lines in other letters may be translated later, and do as most of these.
void setIn(SubtitleFileData &data);

}  // namespace RowStart
