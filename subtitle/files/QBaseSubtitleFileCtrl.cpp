#include "QBaseSubtitleFileCtrl.h"

#include "AssWriter.h"
#include "QUiAnyUtiliy.h"
#include "SubTiTleInfoTransform.h"
#include "WholeFile.h"

#include <QSaveFile>

#include <algorithm>
#include <new>
#include <tuple>

namespace {

/// UTF-8 with "\r\n" at the line ends.
QByteArray fileBytes(QStringView text)
{
    const QByteArray utf8 = text.toUtf8();
    const int lineEnds = static_cast<int>(std::count(utf8.begin(), utf8.end(), '\n'));
    QByteArray bytes(utf8.size() + lineEnds, Qt::Uninitialized);
    char *out = bytes.data();
    for (char byte : utf8) {
        if (byte == '\n')
            *out++ = '\r';
        if (byte != '\r')
            *out++ = byte;
    }
    bytes.truncate(static_cast<int>(out - bytes.constData()));
    return bytes;
}

/// To players such a row is an empty one. Other blanks, like the no-break space, are text to them.
bool isBlank(QStringView row)
{
    return std::all_of(row.begin(), row.end(), [](QChar character) {
        return character == QLatin1Char(' ') || character == QLatin1Char('\t');
    });
}

/// Many players end a cue at an empty or blank line: inside a text it becomes a no-break space. As
/// the last line it is left out: it does not raise the text, as a no-break space would.
void appendSrtText(QString text, QString &out)
{
    const int lastBreak = text.lastIndexOf(QLatin1Char('\n'));
    if (lastBreak >= 0 && isBlank(QStringView(text).mid(lastBreak + 1)))
        text.truncate(lastBreak);
    int begin = 0;
    while (!text.isEmpty()) {
        const int next = text.indexOf(QLatin1Char('\n'), begin);
        const int end = next < 0 ? text.size() : next;
        const QStringView row = QStringView(text).mid(begin, end - begin);
        if (isBlank(row))
            out += QChar(QChar::Nbsp);
        else
            out.append(row.data(), row.size());
        if (next < 0)
            return;
        out += QLatin1Char('\n');
        begin = next + 1;
    }
}

/// In a script of another shape than the picture, outlines are not as wide as they are high.
AssFileScriptInfo newScript(const QSize &picture)
{
    AssFileScriptInfo script;
    if (!picture.isEmpty()) {
        const double width = double(script.playResY) * picture.width() / picture.height();
        script.playResX = std::max(qRound(width), 1);
    }
    return script;
}

/// Lines can share their text, so that a small file gives gigabytes; better not to begin.
bool fitsIntoOneText(const std::vector<QBaseSubtitleInfo> &lines)
{
    constexpr qint64 kMaxCharacters = 1 << 29;
    qint64 characters = 0;
    for (const QBaseSubtitleInfo &line : lines)
        characters += line.text.size();
    return characters < kMaxCharacters;
}

/// All of the text or no file.
bool writeFile(const QString &path, const QString &text)
{
    QSaveFile file(path);
    if (!file.open(QIODevice::WriteOnly) || file.write("\xEF\xBB\xBF") != 3)
        return false;
    // In parts, which spares the memory for two more copies of the whole.
    constexpr int kPart = 100000;
    for (int begin = 0, end = 0; begin < text.size(); begin = end) {
        const int lineEnd = text.indexOf(QLatin1Char('\n'), begin + kPart);
        end = lineEnd < 0 ? text.size() : lineEnd + 1;
        const QByteArray bytes = fileBytes(QStringView(text).mid(begin, end - begin));
        if (file.write(bytes) != bytes.size())
            return false;
    }
    return commitWhole(file);
}

}  // namespace

void QBaseSubtitleFileCtrl::setAssFileScriptInfo(AssFileScriptInfo &script)
{
    m_script = script;
}

bool QBaseSubtitleFileCtrl::subtitleFileSave(std::vector<QBaseSubtitleInfo> lines,
                                             QString pathWithoutExtension, SubtitleFileType type)
{
    try {
        if (fitsIntoOneText(lines))
            return save(lines, pathWithoutExtension, type);
    } catch (const std::bad_alloc &) {
    }
    qWarning("The subtitles are too large for a file: %s", qUtf8Printable(pathWithoutExtension));
    return false;
}

bool QBaseSubtitleFileCtrl::save(std::vector<QBaseSubtitleInfo> &lines,
                                 const QString &pathWithoutExtension, SubtitleFileType type) const
{
    const auto before = [](const QBaseSubtitleInfo &a, const QBaseSubtitleInfo &b) {
        return std::tie(a.startTime, a.trackRow) < std::tie(b.startTime, b.trackRow);
    };
    if (!std::is_sorted(lines.begin(), lines.end(), before))
        std::stable_sort(lines.begin(), lines.end(), before);

    QString text;
    QString suffix;
    switch (type) {
    case SUBTITLE_SRT:
        text = srtText(lines);
        suffix = QStringLiteral("srt");
        break;
    case SUBTITLE_ASS:
        text = AssWriter(m_script.value_or(newScript(m_pictureSize)), m_pictureSize).text(lines);
        suffix = QStringLiteral("ass");
        break;
    case SUBTITLE_LRC:
        text = lrcText(lines);
        suffix = QStringLiteral("lrc");
        break;
    default:
        return false;
    }
    const QString path = QUiAnyUtiliy::uniqueFilePath(pathWithoutExtension, suffix);
    const bool isWritten = writeFile(path, text);
    if (!isWritten)
        qWarning("A subtitle file could not be written: %s", qUtf8Printable(path));
    return isWritten;
}

QString QBaseSubtitleFileCtrl::fileNameFromListName(QString name)
{
    constexpr int kMaxBytes = 200;
    const auto isEdge = [](QChar character) {
        return character.isSpace() || character == QLatin1Char('.');
    };
    const auto trim = [&](QString &text) {
        const auto first = std::find_if_not(text.cbegin(), text.cend(), isEdge);
        const auto last = std::find_if_not(text.crbegin(), text.crend(), isEdge).base();
        text = first < last ? text.mid(first - text.cbegin(), last - first) : QString();
    };

    for (QChar &character : name) {
        if (character == QLatin1Char('/') || character == QLatin1Char('\\') ||
            character == QLatin1Char(':') || character.category() == QChar::Other_Control)
            character = QLatin1Char('_');
    }
    trim(name);
    int bytes = 0;
    int length = 0;
    for (uint character : name.toUcs4()) {
        bytes += character < 0x80 ? 1 : character < 0x800 ? 2 : character < 0x10000 ? 3 : 4;
        if (bytes > kMaxBytes)
            break;
        length += QChar::requiresSurrogates(character) ? 2 : 1;
    }
    name.truncate(length);
    trim(name);
    return name.isEmpty() ? QStringLiteral("Subtitle") : name;
}

QString QBaseSubtitleFileCtrl::srtText(const std::vector<QBaseSubtitleInfo> &lines)
{
    QString out;
    int number = 0;
    for (const QBaseSubtitleInfo &line : lines) {
        out += QString::number(++number);
        out += QLatin1Char('\n');
        out += SubTiTleInfoTransform::formatSrtTime(line.startTime);
        out += QLatin1String(" --> ");
        out += SubTiTleInfoTransform::formatSrtTime(line.startTime + line.duration);
        out += QLatin1Char('\n');
        appendSrtText(line.text, out);
        out += QLatin1String("\n\n");
    }
    return out;
}

QString QBaseSubtitleFileCtrl::lrcText(const std::vector<QBaseSubtitleInfo> &lines)
{
    QString out;
    const auto appendLine = [&out](qint64 time, const QString &text) {
        out += QLatin1Char('[') + SubTiTleInfoTransform::formatLrcTime(time) + QLatin1Char(']') +
               text + QLatin1Char('\n');
    };
    const auto hasText = [](const QBaseSubtitleInfo &line) {
        return !line.text.trimmed().isEmpty();
    };
    auto line = std::find_if(lines.begin(), lines.end(), hasText);
    while (line != lines.end()) {
        appendLine(line->startTime,
                   line->text.split(QLatin1Char('\n'), Qt::SkipEmptyParts).join(QLatin1Char(' ')));
        const auto next = std::find_if(line + 1, lines.end(), hasText);
        const qint64 end = line->startTime + line->duration;
        if (next == lines.end() || next->startTime > end)
            appendLine(end, QString());
        line = next;
    }
    return out;
}
