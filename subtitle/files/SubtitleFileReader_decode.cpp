#include "SubtitleFileReader.h"

#include "LegacyEncoding.h"

#include <QRegularExpression>
#include <QTextCodec>

#include <algorithm>
#include <bitset>
#include <vector>

namespace {

constexpr QChar kMark(QChar::ByteOrderMark);

QString decodeAs(const QTextCodec *codec, const char *bytes, int length, int *invalid = nullptr)
{
    // Without a state the converter would look for a mark of its own. A sequence cut off at the end
    // stays in the state and is no invalid character.
    QTextCodec::ConverterState state(QTextCodec::IgnoreHeader);
    const QString text = codec->toUnicode(bytes, length, &state);
    if (invalid)
        *invalid = state.invalidChars;
    return text;
}

/// UTF-16 without a mark: in any language the times and line ends leave every second byte 0.
const char *unmarkedUtf16(const QByteArray &bytes)
{
    const int pairs = std::min(bytes.size(), 4096) / 2;
    int little = 0;
    int big = 0;
    for (int i = 0; i < pairs; ++i) {
        little += bytes.at(2 * i) != 0 && bytes.at(2 * i + 1) == 0;
        big += bytes.at(2 * i) == 0 && bytes.at(2 * i + 1) != 0;
    }
    // Some characters of other scripts have their 0 on the other side.
    if (std::max(little, big) <= std::max(pairs / 10, 2 * std::min(little, big)))
        return nullptr;
    return little > big ? "UTF-16LE" : "UTF-16BE";
}

/// Null for encodings with single bytes for ASCII.
const char *wideEncoding(const QByteArray &bytes)
{
    if (bytes.startsWith(QByteArray("\xFF\xFE\0\0", 4)))
        return "UTF-32LE";
    if (bytes.startsWith(QByteArray("\0\0\xFE\xFF", 4)))
        return "UTF-32BE";
    if (bytes.startsWith("\xFF\xFE"))
        return "UTF-16LE";
    if (bytes.startsWith("\xFE\xFF"))
        return "UTF-16BE";
    return bytes.startsWith("\xEF\xBB\xBF") ? nullptr : unmarkedUtf16(bytes);
}

bool isAscii(const char *begin, const char *end)
{
    return std::none_of(begin, end, [](char byte) { return byte & 0x80; });
}

/// A line with bytes beyond ASCII.
struct ForeignLine
{
    int begin;
    int length;
    bool isUtf8;  // but for a broken byte here and there
};

std::vector<ForeignLine> foreignLines(const QByteArray &bytes, const QTextCodec *utf8)
{
    const auto isLineEnd = [](char byte) {
        return byte == '\n' || byte == '\r';
    };
    std::vector<ForeignLine> lines;
    for (const char *begin = bytes.begin(), *end = begin; begin < bytes.end(); begin = end + 1) {
        end = std::find_if(begin, bytes.end(), isLineEnd);
        if (isAscii(begin, end))
            continue;
        const int length = int(end - begin);
        const QString text = utf8->toUnicode(begin, length);
        const int broken = text.count(QChar::ReplacementCharacter);
        const auto foreign = std::count_if(text.begin(), text.end(),
                                           [](QChar one) { return one.unicode() >= 0x80; });
        lines.push_back({int(begin - bytes.begin()), length, foreign >= 5 * broken});
    }
    return lines;
}

/// The first lines, and each later one that brings a new byte: some encodings differ in a few only.
QByteArray sampleOf(const QByteArray &bytes, const std::vector<ForeignLine> &lines)
{
    constexpr int kEnough = 2048;
    std::bitset<256> seen;
    QByteArray sample;
    for (const ForeignLine &line : lines) {
        const char *const begin = bytes.constData() + line.begin;
        const int length = std::min(line.length, kEnough);
        const auto before = seen;
        for (int i = 0; i < length; ++i)
            seen[uchar(begin[i])] = begin[i] & 0x80;
        if (sample.size() < kEnough || seen != before)
            sample.append(begin, length).append('\n');
    }
    // Where they are few, the words of the other lines tell the language.
    for (const QByteArray &line : bytes.right(kEnough).split('\n').mid(1)) {
        if (sample.size() < kEnough && isAscii(line.begin(), line.end()))
            sample.append(line).append('\n');
    }
    return sample;
}

/// A file in an old encoding, or one in UTF-8 that has got lines in such an encoding.
QString decodeLegacy(const QByteArray &bytes, const QTextCodec *utf8)
{
    std::vector<ForeignLine> lines = foreignLines(bytes, utf8);
    const auto isUtf8 = [](const ForeignLine &line) {
        return line.isUtf8;
    };
    // Now and then a short line of an old encoding is valid UTF-8 by chance.
    const bool isMixed =
        4 * std::size_t(std::count_if(lines.begin(), lines.end(), isUtf8)) >= lines.size();
    if (isMixed)
        lines.erase(std::remove_if(lines.begin(), lines.end(), isUtf8), lines.end());
    const QTextCodec *legacy = LegacyEncoding::of(sampleOf(bytes, lines));
    if (!isMixed)
        return decodeAs(legacy, bytes.constData(), bytes.size());

    QString text;
    int done = 0;
    for (const ForeignLine &line : lines) {
        text += decodeAs(utf8, bytes.constData() + done, line.begin - done);
        text += decodeAs(legacy, bytes.constData() + line.begin, line.length);
        done = line.begin + line.length;
    }
    return text + decodeAs(utf8, bytes.constData() + done, bytes.size() - done);
}

QString decodeBytes(const QByteArray &bytes)
{
    if (const char *name = wideEncoding(bytes))
        return decodeAs(QTextCodec::codecForName(name), bytes.constData(), bytes.size());
    const QTextCodec *utf8 = QTextCodec::codecForName("UTF-8");
    const int mark = bytes.startsWith("\xEF\xBB\xBF") ? 3 : 0;
    const QByteArray rest = QByteArray::fromRawData(bytes.constData() + mark, bytes.size() - mark);
    int invalid = 0;
    const QString text = decodeAs(utf8, rest.constData(), rest.size(), &invalid);
    return invalid == 0 ? text : decodeLegacy(rest, utf8);
}

/// Files that were put together have a mark wherever one of them begins.
void separateJoinedFiles(QString &text)
{
    if (text.indexOf(kMark, 1) < 0)
        return;
    static const QRegularExpression s_beginning(
        QStringLiteral(R"((?<=.|\n)\x{FEFF}(?=\d+ *[\r\n]|\[))"));
    text.replace(s_beginning, QStringLiteral("\n\n"));
}

/// Drops zeros and the marks before lines, and turns "\r\r\n", "\r\n" and a lone "\r" into "\n", in
/// place.
void normalise(QString &text)
{
    QChar *const first = text.data();
    const QChar *const last = first + text.size();
    const QChar *in = first;
    QChar *out = first;
    while (in != last) {
        const QChar character = *in++;
        if (character.isNull() ||
            (character == kMark && (out == first || out[-1] == QLatin1Char('\n'))))
            continue;
        if (character != QLatin1Char('\r')) {
            *out++ = character;
            continue;
        }
        if (last - in >= 2 && in[0] == QLatin1Char('\r') && in[1] == QLatin1Char('\n'))
            in += 2;
        else if (in != last && *in == QLatin1Char('\n'))
            ++in;
        *out++ = QLatin1Char('\n');
    }
    text.truncate(static_cast<int>(out - first));
}

}  // namespace

QString SubtitleFileReader::decode(const QByteArray &bytes)
{
    QString text = decodeBytes(bytes);
    separateJoinedFiles(text);
    normalise(text);
    return text;
}
