#include "LegacyEncoding.h"

#include "TextOddness.h"

#include <QTextCodec>

#include <uchardet.h>

#include <algorithm>
#include <limits>
#include <memory>

namespace {

// In bits, as the oddness of a text.
constexpr double kDetectedBonus = 3;
constexpr double kRareEncoding = 4;

const struct
{
    const char *name;
    double handicap;
    const char *relatives;  // the detector's names for it and for other sets of the same languages
} kCommon[] = {
    {"windows-1252", 0, "ISO-8859-1 ISO-8859-15"},
    {"windows-1250", 2, "ISO-8859-2 ISO-8859-16"},
    {"windows-1251", 2, "ISO-8859-5 MAC-CYRILLIC"},
    {"windows-1253", 3, "ISO-8859-7"},
    {"windows-1254", 3, "ISO-8859-9"},
    {"windows-1255", 3, "ISO-8859-8"},
    {"windows-1256", 3, "ISO-8859-6"},
    {"windows-1257", 4, "ISO-8859-13"},
    {"GB18030", 2, ""},
    {"Big5", 3, ""},
    {"Shift_JIS", 3, ""},
    {"EUC-KR", 3, "UHC"},
    {"ISO-8859-2", 9, ""},
};

QByteArray detectedName(const QByteArray &sample)
{
    const std::unique_ptr<uchardet, decltype(&uchardet_delete)> detector(uchardet_new(),
                                                                         &uchardet_delete);
    if (uchardet_handle_data(detector.get(), sample.constData(), std::size_t(sample.size())))
        return {};
    uchardet_data_end(detector.get());
    const QByteArray name = QByteArray(uchardet_get_charset(detector.get())).toUpper();
    return name == "ISO-8859-11" ? "TIS-620" : name;  // as Qt knows it
}

bool isMostlyBroken(const QString &text)
{
    const auto foreign =
        std::count_if(text.begin(), text.end(), [](QChar one) { return one.unicode() >= 0x80; });
    return 2 * text.count(QChar::ReplacementCharacter) > foreign;
}

}  // namespace

const QTextCodec *LegacyEncoding::of(const QByteArray &sample)
{
    const QTextCodec *best = nullptr;
    double least = std::numeric_limits<double>::infinity();
    const auto weigh = [&](const QByteArray &name, double handicap) {
        const QTextCodec *codec = QTextCodec::codecForName(name);
        if (!codec)
            return;
        const double oddness = handicap + TextOddness::of(codec->toUnicode(sample));
        if (oddness < least) {
            least = oddness;
            best = codec;
        }
    };
    const QByteArray detected = detectedName(sample);
    for (const auto &common : kCommon) {
        const bool isMeant =
            !detected.isEmpty() && (qstricmp(detected, common.name) == 0 ||
                                    QByteArray(common.relatives).split(' ').contains(detected));
        weigh(common.name, common.handicap - (isMeant ? kDetectedBonus : 0));
    }
    if (!detected.isEmpty())
        weigh(detected, kRareEncoding);
    // The detector knows no KOI8-U, which has more letters for Ukrainian.
    if (detected == "KOI8-R")
        weigh("KOI8-U", kRareEncoding);
    // It calls UTF-8 whatever begins like it: damaged files, but much Thai as well.
    if (detected == "UTF-8" && isMostlyBroken(QString::fromUtf8(sample)))
        weigh("TIS-620", kRareEncoding);
    // This is Big5 with the letters of Cantonese, of which the sample may hold none.
    return best && best->name() == "Big5" ? QTextCodec::codecForName("Big5-HKSCS") : best;
}
