#pragma once

#include <QByteArray>

class QTextCodec;

/// Finds the encoding of text that is no Unicode. The detector alone takes rare encodings for as
/// likely as the Windows code pages, in which nearly all subtitles come; so its answer competes
/// with these, and the reading that looks most like a language wins.
namespace LegacyEncoding {

/// `sample` holds lines with bytes above 127. Never null.
const QTextCodec *of(const QByteArray &sample);

}  // namespace LegacyEncoding
