#pragma once

#include <QString>

/// Tells text that was decoded rightly from its garbled readings.
namespace TextOddness {

/// Roughly the bits that it takes to spell the text in the language that fits it best. Only the
/// differences between readings of the same bytes have a meaning.
double of(const QString &text);

}  // namespace TextOddness
