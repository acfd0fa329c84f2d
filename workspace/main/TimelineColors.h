#pragma once

#include <QColor>

/// Colours that several parts of the workspace's timeline share.
namespace TimelineColors {

inline const QColor kText(51, 51, 51);
inline const QColor kRule(224, 224, 224);

}  // namespace TimelineColors
