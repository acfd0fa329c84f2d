#include "SubtitleFileReader.h"

#include <QTextCodec>

#include <uchardet.h>

#include <algorithm>
#include <memory>

namespace {

constexpr int kDetectBytes = 1024 * 1024;

QString decodeAs(const char *codecName, const QByteArray &bytes, int skip)
{
    const QTextCodec *codec = QTextCodec::codecForName(codecName);
    if (!codec)
        codec = QTextCodec::codecForName("windows-1252");
    // Without a state the converter would look for a mark of its own.
    QTextCodec::ConverterState state(QTextCodec::IgnoreHeader);
    return codec->toUnicode(bytes.constData() + skip, bytes.size() - skip, &state);
}

/// UTF-16 without a mark: Latin letters, digits and line ends leave every second byte 0.
const char *unmarkedUtf16(const QByteArray &bytes)
{
    const int length = std::min(bytes.size(), 4096) & ~1;
    int zeros[2] = {0, 0};
    for (int i = 0; i < length; ++i) {
        if (bytes.at(i) == 0)
            ++zeros[i & 1];
    }
    const int pairs = length / 2;
    const auto many = [pairs](int count) {
        return count * 3 > pairs;
    };
    const auto few = [pairs](int count) {
        return count * 50 <= pairs;
    };
    if (many(zeros[1]) && few(zeros[0]))
        return "UTF-16LE";
    if (many(zeros[0]) && few(zeros[1]))
        return "UTF-16BE";
    return nullptr;
}

QByteArray detectedCodec(const QByteArray &bytes)
{
    const std::unique_ptr<uchardet, decltype(&uchardet_delete)> detector(uchardet_new(),
                                                                         &uchardet_delete);
    if (uchardet_handle_data(detector.get(), bytes.constData(),
                             static_cast<std::size_t>(std::min(bytes.size(), kDetectBytes))))
        return "windows-1252";
    uchardet_data_end(detector.get());
    const QByteArray name = QByteArray(uchardet_get_charset(detector.get())).toUpper();

    // Names that Qt lacks, and sets of which the Windows one with more characters is meant.
    static const struct
    {
        const char *detected;
        const char *codec;
    } kReplaced[] = {
        {"UHC", "EUC-KR"},          {"ISO-8859-1", "windows-1252"}, {"ISO-8859-9", "windows-1254"},
        {"ISO-8859-11", "TIS-620"}, {"", "windows-1252"},
    };
    for (const auto &entry : kReplaced) {
        if (name == entry.detected)
            return entry.codec;
    }
    return name;
}

QString decodeBytes(const QByteArray &bytes)
{
    if (bytes.startsWith("\xEF\xBB\xBF"))
        return decodeAs("UTF-8", bytes, 3);
    if (bytes.startsWith(QByteArray("\xFF\xFE\0\0", 4)))
        return decodeAs("UTF-32LE", bytes, 4);
    if (bytes.startsWith("\xFF\xFE"))
        return decodeAs("UTF-16LE", bytes, 2);
    if (bytes.startsWith("\xFE\xFF"))
        return decodeAs("UTF-16BE", bytes, 2);
    if (const char *codec = unmarkedUtf16(bytes))
        return decodeAs(codec, bytes, 0);

    // A sequence cut off at the end stays in the state and is no invalid character.
    QTextCodec::ConverterState state(QTextCodec::IgnoreHeader);
    const QString text =
        QTextCodec::codecForName("UTF-8")->toUnicode(bytes.constData(), bytes.size(), &state);
    if (state.invalidChars == 0)
        return text;
    return decodeAs(detectedCodec(bytes), bytes, 0);
}

/// Drops marks and zeros and turns "\r\r\n", "\r\n" and a lone "\r" into "\n", in place.
void normalise(QString &text)
{
    QChar *const first = text.data();
    const QChar *const last = first + text.size();
    const QChar *in = first;
    QChar *out = first;
    if (in != last && in->unicode() == 0xFEFF)
        ++in;
    while (in != last) {
        const QChar character = *in++;
        if (character.isNull())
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
    normalise(text);
    return text;
}
