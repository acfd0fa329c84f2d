#include "SrtText.h"

#include "SubTiTleInfoTransform.h"
#include "TextNumber.h"

#include <QColor>

#include <algorithm>

namespace {

constexpr std::size_t kMaxOpenFonts = 1000;

/// Override blocks and font sizes count in the resolution that players assume for SRT.
const AssScript &script()
{
    static const AssScript s_script = [] {
        AssScript script;
        script.info.playResX = 384;
        script.info.playResY = 288;
        return script;
    }();
    return s_script;
}

const AssStyle &defaultStyle()
{
    static const AssStyle s_style;
    return s_style;
}

const AssOverrideTags::FindStyle &noNamedStyle()
{
    static const AssOverrideTags::FindStyle s_find = [](QStringView) {
        return nullptr;
    };
    return s_find;
}

/// "#RRGGBB", "RRGGBB", "#RGB" or a name. Without alpha.
bool readColor(QStringView text, quint32 &color)
{
    QString name = text.left(40).toString();
    if (name.size() == 6 && QColor::isValidColor(QLatin1Char('#') + name))
        name.prepend(QLatin1Char('#'));
    const bool isPlain = !name.startsWith(QLatin1Char('#')) || name.size() == 4 || name.size() == 7;
    if (!isPlain || !QColor::isValidColor(name))
        return false;
    const QColor value(name);
    color = value.rgb() & 0x00FFFFFF;
    return value.alpha() != 0;
}

/// Takes the next `name=value` from the front; the value may stand in quotes.
bool takeAttribute(QStringView &text, QStringView &name, QStringView &value)
{
    const auto equals = text.indexOf(QLatin1Char('='));
    if (equals < 0)
        return false;
    name = text.left(equals).trimmed();
    text = text.mid(equals + 1).trimmed();
    const QChar quote = text.isEmpty() ? QChar() : text.front();
    const bool isQuoted = quote == QLatin1Char('"') || quote == QLatin1Char('\'');
    if (isQuoted)
        text = text.mid(1);
    const QChar *end = std::find_if(text.begin(), text.end(), [&](QChar character) {
        return isQuoted ? character == quote : character.isSpace();
    });
    value = QStringView(text.begin(), end).trimmed();
    text = QStringView(end == text.end() ? end : end + 1, text.end());
    return true;
}

/// A text line that is only a no-break space stands for an empty one. As the last line it stays,
/// since it raises the text, which an empty one does not do.
void restoreEmptyLines(QString &text)
{
    const QChar space(QChar::Nbsp);
    if (!text.contains(space))
        return;
    QString restored;
    restored.reserve(text.size());
    for (int i = 0; i < text.size(); ++i) {
        const bool isFirst = i == 0 || text.at(i - 1) == QLatin1Char('\n');
        const bool isLast = i + 1 == text.size() ? i == 0 : text.at(i + 1) == QLatin1Char('\n');
        if (text.at(i) != space || !isFirst || !isLast)
            restored += text.at(i);
    }
    text = restored;
}

}  // namespace

bool SrtText::read(QStringView text, QBaseSubtitleInfo &line)
{
    bool hasText = true;
    if (text.contains(QLatin1Char('<')) || text.contains(QLatin1Char('{'))) {
        SrtText reader;
        reader.readAll(text);
        reader.m_text.applyTo(line);
        reader.m_overrides.applyTo(line);
        hasText = !reader.m_hasDrawing || reader.m_text.hasVisible();
    } else {
        line.text = text.toString();
    }
    restoreEmptyLines(line.text);
    return hasText;
}

SrtText::SrtText()
    : m_text(defaultStyle().text)
    , m_overrides(script(), defaultStyle(), noNamedStyle(), m_text)
    , m_base(defaultStyle().text)
{
}

void SrtText::readAll(QStringView text)
{
    const QChar *at = text.begin();
    const QChar *const end = text.end();
    bool canClose = true;  // a "}" may still follow
    while (at != end) {
        const QChar *special = std::find_if(at, end, [](QChar character) {
            return character == QLatin1Char('<') || character == QLatin1Char('{');
        });
        append(QStringView(at, special));
        if (special == end)
            return;
        at = special + 1;
        if (*special == QLatin1Char('<')) {
            const QChar *tagEnd = readTag(special, end);
            if (tagEnd != special) {
                at = tagEnd;
                continue;
            }
        } else if (canClose && at != end && *at == QLatin1Char('\\')) {
            const QChar *close = std::find(at, end, QLatin1Char('}'));
            canClose = close != end;
            if (canClose) {
                readBlock(QStringView(at, close));
                at = close + 1;
                continue;
            }
        }
        append(QStringView(special, 1));
    }
}

const QChar *SrtText::readTag(const QChar *begin, const QChar *end)
{
    // A "<" inside would begin another tag: then this one is text.
    const QChar *close = std::find_if(begin + 1, end, [](QChar character) {
        return character == QLatin1Char('<') || character == QLatin1Char('>');
    });
    if (close == end || *close != QLatin1Char('>'))
        return begin;
    QStringView content(begin + 1, close);
    const bool isEnd = content.startsWith(QLatin1Char('/'));
    if (isEnd)
        content = content.mid(1).trimmed();
    if (content.endsWith(QLatin1Char('/')))
        content.chop(1);
    const QChar *nameEnd = std::find_if(content.begin(), content.end(),
                                        [](QChar character) { return character.isSpace(); });
    const QStringView name(content.begin(), nameEnd);
    const QStringView attributes = QStringView(nameEnd, content.end()).trimmed();
    // "<i think so>" is text.
    if (!attributes.isEmpty() && !attributes.contains(QLatin1Char('=')))
        return begin;
    return applyTag(name, attributes, isEnd) ? close + 1 : begin;
}

bool SrtText::applyTag(QStringView name, QStringView attributes, bool isEnd)
{
    const auto isNamed = [name](const char *wanted) {
        return name.compare(QLatin1String(wanted), Qt::CaseInsensitive) == 0;
    };
    const auto count = [isEnd](int &open) {
        open = std::max(open + (isEnd ? -1 : 1), 0);
    };
    if (isNamed("b")) {
        count(m_bold);
    } else if (isNamed("i")) {
        count(m_italic);
    } else if (isNamed("u")) {
        count(m_underline);
    } else if (isNamed("font")) {
        if (!isEnd)
            openFont(attributes);
        else if (!m_fonts.empty())
            m_fonts.pop_back();
    } else if (isNamed("br")) {
        append(QStringLiteral("\n"));
    } else if (!isNamed("s") && !isNamed("strike") && !isNamed("span")) {
        return false;
    }
    updateStyle();
    return true;
}

void SrtText::openFont(QStringView attributes)
{
    if (m_fonts.size() == kMaxOpenFonts)
        return;
    Font font = m_fonts.empty() ? Font() : m_fonts.back();
    QStringView name;
    QStringView value;
    while (takeAttribute(attributes, name, value)) {
        double size = 0.0;
        if (name.compare(QLatin1String("color"), Qt::CaseInsensitive) == 0) {
            font.hasColor = readColor(value, font.color) || font.hasColor;
        } else if (name.compare(QLatin1String("face"), Qt::CaseInsensitive) == 0) {
            font.family = value.toString();
        } else if (name.compare(QLatin1String("size"), Qt::CaseInsensitive) == 0 &&
                   TextNumber::read(value, size) && size >= 8.0 && size <= 144.0) {
            // Smaller numbers are the seven sizes of HTML.
            font.scale = SubTiTleInfoTransform::assSizeToScale(size, script().info.playResY);
        }
    }
    m_fonts.push_back(font);
}

void SrtText::readBlock(QStringView block)
{
    m_text.setStyle(m_base);
    m_overrides.read(block);
    m_base = m_text.style();
    m_hasDrawing = m_hasDrawing || m_overrides.isDrawing();
    updateStyle();
}

void SrtText::append(QStringView text)
{
    if (!m_overrides.isDrawing())
        m_text.append(text);
}

void SrtText::updateStyle()
{
    TextStyle style = m_base;
    style.bold = style.bold || m_bold > 0;
    style.italic = style.italic || m_italic > 0;
    style.underline = style.underline || m_underline > 0;
    if (!m_fonts.empty()) {
        const Font &font = m_fonts.back();
        if (font.hasColor)
            style.fontColor = (style.fontColor & 0xFF000000) | font.color;
        if (!font.family.isEmpty())
            style.family = font.family;
        if (font.scale > 0.0)
            style.scale = font.scale;
    }
    m_text.setStyle(style);
}
