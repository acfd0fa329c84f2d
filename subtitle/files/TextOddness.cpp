#include "TextOddness.h"

#include <QHash>
#include <QTextCodec>

#include <algorithm>
#include <array>
#include <bitset>
#include <cmath>
#include <limits>

namespace {

// All in bits.
constexpr double kImpossible = 30;     // control characters and bytes without a meaning
constexpr double kForeignLetter = 14;  // one that the language lacks
constexpr double kBorrowedLetter = 10;
constexpr double kCommonSign = 6;
constexpr double kRareSign = 13;
constexpr double kBrokenWord = 9;  // a sign, a capital or another script in the middle of it
constexpr double kCapital = 1;
constexpr double kNextCapital = 0.4;  // within capitals, as signs on the picture are written
constexpr double kAccentsInRow = 2;
constexpr double kMissedWord = 4;  // a frequent one of another language
// Subtitles may be in two languages, so the words of one never rule the letters of another out.
constexpr double kOtherLanguage = 80;
constexpr double kOtherScript = 20;
constexpr double kKana = 7;  // these stand for two bytes
constexpr double kCommonHangul = 9.5;
constexpr double kCommonIdeograph = 11;
constexpr double kRareIdeograph = 21;

const QString kCommonSigns =
    QStringLiteral("\u00A0‘’‚“”„«»–—…¡¿°½€£·،؛؟、。，！？：；（）「」『』《》・～\u3000");
const QString kSignsInWords = QStringLiteral("\u00A0’´–—…·");

/// Letters of names and loan words, which come in every language that has Latin letters.
const QString kBorrowed = QStringLiteral("éèáàäâãåçêëíïñóöôøúüß");

struct Language
{
    QString letters;  // beyond ASCII, the most frequent first
    QString words;    // frequent ones that need no such letters
};

const Language kLatin[] = {
    {"", "the you to and it of that is in we what this for not with he she was are be have"},
    {"üäöß", "der die das und ist nicht ich sie du ein eine zu mit den von es wir"},
    {"éàèêçôîùâûœïë", "le la les de des un une et est pas je vous que il ne du en pour"},
    {"óíáéñúü", "el la los de que no es en un una por se con para lo del"},
    {"ãçéáíóêõúàâô", "de que do da um uma para com os em se no por eu"},
    {"èàùòéì", "il la di che non un una per con del le si sono ma"},
    {"éàóèíòçúïü", "el la els de que no un una per amb les del"},
    {"ëéïèóö", "de het een van niet is ik je dat en te op voor"},
    {"äåöé", "och att det inte jag en som av med till har du"},
    {"åøæé", "og at det ikke jeg er en som af av med til har du"},
    {"äö", "ei on ja se ole oli tai kun mutta voi"},
    {"ðáíþóæöúéý", "og er ekki sem til um en hann"},
    {"ëç", "dhe nuk me nga se do ka po"},
    {"íáěéřžýčšůúňťďó", "je se to na ne ale jsem pro jak co nebo nelze"},
    {"áíéčžýúšľťňôóäďĺŕ", "je sa to na nie ale som pre ako alebo"},
    {"łęążóśćńź", "nie to na jest do jak co tak dla ale"},
    {"áéöóőíüúű", "az nem hogy egy van meg ez vagy"},
    {"ăîşţâșț", "de nu este la un pe cu se care pentru din"},
    {"čšžćđ", "je se da ne na za su sam li ni ali nije"},
    {"ıüşçğöİâî", "bir bu ve ne ben sen mi ile var yok"},
    {"šėįžųąčūę", "ir kad tai yra ar su tu jis bet kaip"},
    {"āēīšūņļžķčģ", "un ir ka es tu ar uz no nav vai par"},
    {"äõüöšž", "on ei ja ma sa see et kui ole mis"},
    {"\u0301\u0323\u0300ôưêđ\u0309ơâàáă\u0303óíúùéè", "anh em cho trong khi"},
};

const QString kOtherScripts[] = {
    "оеанитсрвлкмдпуяыьзбгчйжхшюцщэфъё",  // Russian
    "оаниівертсклудмпязьбгчйжхцшюєїщфґ",  // Ukrainian
    "аеоитнрсвдклпмзъябугчжцщйшхфюь",     // Bulgarian
    "аеиоснтрдукмвјплзгбшчцћжњљхђфџќѓѕ",  // Serbian, Macedonian
    "анеырілсткдвмуяопзўбцчгьшэйхжюёф",   // Belarusian
    "ατοενιρσπκμυηςλίάέόδγήύωχθώφβξζψϊΐϋ",
    "יוהלאתמרבנשעכדםחקפסןגטצזךףץ",
    "اليمنوترعبهدفةكأسقحجشطصخإىزذثضغءئآظؤکگپچژ",
    "านร่อกเง้มยลวดัทีสติะปบคหแพขจไใชุูื็โำผถึซษ์ธณศภญฟๆฉ",
};

using Characters = std::bitset<0x10000>;
using Counts = QHash<QChar, int>;

/// The sets for Chinese, Japanese and Korean keep the characters of daily use in rows of their own.
Characters charactersIn(const char *encoding, int firstRow, int lastRow, int firstCell)
{
    QByteArray bytes;
    for (int row = firstRow; row <= lastRow; ++row) {
        for (int cell = firstCell; cell <= 0xFE; cell = cell == 0x7E ? 0xA1 : cell + 1)
            bytes.append(char(row)).append(char(cell));
    }
    Characters characters;
    if (const QTextCodec *codec = QTextCodec::codecForName(encoding)) {
        for (const QChar character : codec->toUnicode(bytes))
            characters.set(character.unicode());
    }
    return characters;
}

bool isWide(QChar character)
{
    return character.unicode() >= 0x2E80;
}

bool isAscii(QChar character)
{
    return character.unicode() < 0x80;
}

bool isOfWords(QChar character)
{
    return character.isLetter() || character.isMark();
}

double oddnessOfSign(QChar before, QChar sign, QChar after)
{
    if (!sign.isPrint() || sign == QChar::ReplacementCharacter)
        return kImpossible;
    const bool isCommon = kCommonSigns.contains(sign);
    const auto isNarrowLetter = [](QChar character) {
        return character.isLetter() && !isWide(character);
    };
    const int letters = isWide(sign) ? 0 : isNarrowLetter(before) + isNarrowLetter(after);
    const bool breaksWord = letters > int(isCommon) && !kSignsInWords.contains(sign);
    return (isCommon ? kCommonSign : kRareSign) + (breaksWord ? kBrokenWord : 0);
}

/// Of two letters side by side, not both ASCII.
double oddnessOfPair(QChar first, QChar second)
{
    if (first.isMark() || second.isMark() || (isWide(first) && isWide(second)))
        return 0;
    if (isWide(first) || isWide(second))
        return kBrokenWord / 2;  // these languages need no blanks around a foreign word
    if (first.script() != second.script() || (first.isLower() && second.isUpper()))
        return kBrokenWord;
    const bool areAccents =
        first.script() == QChar::Script_Latin && !isAscii(first) && !isAscii(second);
    return areAccents ? kAccentsInRow : 0;
}

/// What is odd in every language; counts the letters beyond ASCII on the way.
double oddnessOfShape(const QString &text, Counts &letters)
{
    double oddness = 0;
    for (int i = 0; i < text.size(); ++i) {
        const QChar before = i > 0 ? text.at(i - 1) : QChar();
        const QChar character = text.at(i);
        if (isAscii(character) && isAscii(before))
            continue;
        if (isOfWords(character) && isOfWords(before))
            oddness += oddnessOfPair(before, character);
        if (isAscii(character))
            continue;
        const QChar after = i + 1 < text.size() ? text.at(i + 1) : QChar();
        if (!isOfWords(character)) {
            oddness += oddnessOfSign(before, character, after);
            continue;
        }
        if (character.isUpper())
            oddness += before.isUpper() && !after.isLower() ? kNextCapital : kCapital;
        const QChar lower = character.toLower();
        ++letters[isAscii(lower) ? character : lower];
    }
    return oddness;
}

/// For each of the Latin languages, how many of its frequent words stand in the text.
std::array<int, std::size(kLatin)> knownWords(const QString &text)
{
    static const auto s_languages = [] {
        QMultiHash<QString, std::size_t> languages;
        for (std::size_t i = 0; i < std::size(kLatin); ++i) {
            for (const QString &word : kLatin[i].words.split(QLatin1Char(' ')))
                languages.insert(word, i);
        }
        return languages;
    }();
    std::array<int, std::size(kLatin)> counts = {};
    QString word;
    for (const QChar character : text) {
        // A sign beyond ASCII may be a garbled letter, and the word before it half of one.
        if (character.isLetter() || !isAscii(character)) {
            word += character.toLower();
            continue;
        }
        for (auto [at, end] = s_languages.equal_range(word); at != end; ++at)
            ++counts[*at];
        word.truncate(0);
    }
    return counts;
}

template <class Oddness>
double sumOver(const Counts &letters, Oddness oddnessOf)
{
    double sum = 0;
    for (auto at = letters.begin(); at != letters.end(); ++at)
        sum += at.value() * oddnessOf(at.key());
    return sum;
}

double oddnessIn(const QString &alphabet, bool isLatin, const Counts &letters)
{
    return sumOver(letters, [&](QChar letter) {
        if (isWide(letter))
            return 2 * kForeignLetter;
        const int rank = alphabet.indexOf(letter);
        if (rank >= 0)
            return isLatin ? 5 + 0.25 * rank : 3.3 + 0.17 * rank;
        return isLatin && kBorrowed.contains(letter) ? kBorrowedLetter : kForeignLetter;
    });
}

double oddnessInEastAsia(const Counts &letters)
{
    static const struct
    {
        Characters common;
        double oddness;
        bool hasKana;
    } s_languages[] = {
        {charactersIn("GB18030", 0xB0, 0xD7, 0xA1), kCommonIdeograph, false},
        {charactersIn("Big5", 0xA4, 0xC5, 0x40), kCommonIdeograph, false},
        {charactersIn("EUC-JP", 0xB0, 0xCF, 0xA1), kCommonIdeograph + 1, true},
        {charactersIn("EUC-KR", 0xB0, 0xC8, 0xA1), kCommonHangul, false},
    };
    double least = std::numeric_limits<double>::infinity();
    for (const auto &language : s_languages) {
        least = std::min(
            least, sumOver(letters, [&language](QChar letter) {
                if (language.hasKana && letter.unicode() >= 0x3041 && letter.unicode() <= 0x30FF)
                    return kKana;
                return language.common[letter.unicode()] ? language.oddness : kRareIdeograph;
            }));
    }
    return least;
}

}  // namespace

double TextOddness::of(const QString &text)
{
    Counts letters;
    const double shape = oddnessOfShape(text, letters);
    double least = oddnessInEastAsia(letters);
    for (const QString &alphabet : kOtherScripts)
        least = std::min(least, oddnessIn(alphabet, false, letters));
    const auto words = knownWords(text);
    const int mostWords = *std::max_element(words.begin(), words.end());
    least += std::min(mostWords * kMissedWord, kOtherScript);
    for (std::size_t i = 0; i < words.size(); ++i) {
        const double missed = std::min((mostWords - words[i]) * kMissedWord, kOtherLanguage);
        least = std::min(least, oddnessIn(kLatin[i].letters, true, letters) + missed);
    }
    return shape + least;
}
