#include "TagGenres.h"

#include "ByteString.h"

namespace {

// Files hold these spellings, odd ones included.
// clang-format off
constexpr const wchar_t *kGenres[] = {
    L"Blues", L"Classic Rock", L"Country", L"Dance", L"Disco", L"Funk", L"Grunge", L"Hip-Hop",
    L"Jazz", L"Metal", L"New Age", L"Oldies", L"Other", L"Pop", L"R&B", L"Rap", L"Reggae", L"Rock",
    L"Techno", L"Industrial", L"Alternative", L"Ska", L"Death Metal", L"Pranks", L"Soundtrack",
    L"Euro-Techno", L"Ambient", L"Trip-Hop", L"Vocal", L"Jazz+Funk", L"Fusion", L"Trance",
    L"Classical", L"Instrumental", L"Acid", L"House", L"Game", L"Sound Clip", L"Gospel", L"Noise",
    L"AlternRock", L"Bass", L"Soul", L"Punk", L"Space", L"Meditative", L"Instrumental Pop",
    L"Instrumental Rock", L"Ethnic", L"Gothic", L"Darkwave", L"Techno-Industrial", L"Electronic",
    L"Pop-Folk", L"Eurodance", L"Dream", L"Southern Rock", L"Comedy", L"Cult", L"Gangsta",
    L"Top 40", L"Christian Rap", L"Pop/Funk", L"Jungle", L"Native American", L"Cabaret",
    L"New Wave", L"Psychadelic", L"Rave", L"Showtunes", L"Trailer", L"Lo-Fi", L"Tribal",
    L"Acid Punk", L"Acid Jazz", L"Polka", L"Retro", L"Musical", L"Rock & Roll", L"Hard Rock",
    L"Folk", L"Folk-Rock", L"National Folk", L"Swing", L"Fast Fusion", L"Bebob", L"Latin",
    L"Revival", L"Celtic", L"Bluegrass", L"Avantgarde", L"Gothic Rock", L"Progressive Rock",
    L"Psychedelic Rock", L"Symphonic Rock", L"Slow Rock", L"Big Band", L"Chorus", L"Easy Listening",
    L"Acoustic", L"Humour", L"Speech", L"Chanson", L"Opera", L"Chamber Music", L"Sonata",
    L"Symphony", L"Booty Bass", L"Primus", L"Porn Groove", L"Satire", L"Slow Jam", L"Club",
    L"Tango", L"Samba", L"Folklore", L"Ballad", L"Power Ballad", L"Rhytmic Soul", L"Freestyle",
    L"Duet", L"Punk Rock", L"Drum Solo", L"Acapella", L"Euro-House", L"Dance Hall", L"Goa",
    L"Drum & Bass", L"Club-House", L"Hardcore", L"Terror", L"Indie", L"BritPop", L"Afro-Punk",
    L"Polsk Punk", L"Beat", L"Christian Gangsta Rap", L"Heavy Metal", L"Black Metal", L"Crossover",
    L"Contemporary C", L"Christian Rock", L"Merengue", L"Salsa", L"Thrash Metal", L"Anime", L"JPop",
    L"SynthPop",
};
// clang-format on
constexpr int kGenreCount = std::size(kGenres);
static_assert(kGenreCount == 148);

void appendName(std::wstring &output, std::wstring_view name)
{
    if (!output.empty() && output.back() != L' ')
        output += L' ';
    output.append(name) += L' ';
}

/// `text` begins with a parenthesis. Returns how many of its characters were used.
size_t appendReference(std::wstring &output, std::wstring_view text)
{
    if (text.substr(0, 2) == L"((") {
        output += L'(';
        return 2;
    }
    if (const auto word = text.substr(0, 4); word == L"(CR)" || word == L"(RX)") {
        appendName(output, word == L"(CR)" ? L"Cover" : L"Remix");
        return word.size();
    }
    int number = 0;
    for (size_t i = 1; i < text.size(); ++i) {
        if (text[i] == L')') {
            appendName(output, kGenres[number]);
            return i + 1;
        }
        const bool isDigit = text[i] >= L'0' && text[i] <= L'9';
        if (isDigit)
            number = number * 10 + (text[i] - L'0');
        if (!isDigit || number >= kGenreCount) {
            output += text.substr(0, i + 1);
            return i + 1;
        }
    }
    return text.size();
}

}  // namespace

std::wstring_view genreName(int64_t number)
{
    return number >= 0 && number < kGenreCount ? kGenres[number] : L"";
}

int GenreIndexFromName(const wchar_t *name)
{
    for (int number = 0; name && number < kGenreCount; ++number) {
        if (equalsIgnoringCase<wchar_t>(kGenres[number], name))
            return number;
    }
    return -1;
}

std::wstring NormalizeGenreText(std::wstring_view text)
{
    std::wstring output;
    for (size_t at = 0; at < text.size();) {
        if (text[at] == L'(')
            at += appendReference(output, text.substr(at));
        else
            output += text[at++];
    }
    if (!output.empty() && output.back() == L' ')
        output.pop_back();
    return output;
}
