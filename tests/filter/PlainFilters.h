#pragma once

#include "TestFrame.h"

/// Filters a whole frame pixel by pixel, without any of the plug-in's short cuts. `fields` are the
/// doubles of the filter's block, above its threshold. "Ground Glass" has no plain version.
void plainFilter(const QByteArray &name, const QList<double> &fields, const TestFrame &dst,
                 const TestFrame &src);
