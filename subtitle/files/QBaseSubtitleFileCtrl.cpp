#include "QBaseSubtitleFileCtrl.h"

#include "AssWriter.h"
#include "QUiAnyUtiliy.h"
#include "SubTiTleInfoTransform.h"

#include <QSaveFile>

#include <algorithm>
#include <tuple>

namespace {

/// Byte-order mark and CRLF: what players on every system take for a text file in UTF-8.
QByteArray fileBytes(const QString &text)
{
    const QByteArray utf8 = text.toUtf8();
    QByteArray bytes;
    bytes.reserve(utf8.size() + static_cast<int>(std::count(utf8.begin(), utf8.end(), '\n')) + 3);
    bytes += "\xEF\xBB\xBF";
    for (char byte : utf8) {
        if (byte == '\n')
            bytes += '\r';
        if (byte != '\r')
            bytes += byte;
    }
    return bytes;
}

/// Many readers end a cue at an empty line: inside a text it becomes a no-break space.
void appendSrtText(const QString &text, QString &out)
{
    const QChar end = QLatin1Char('\n');
    for (int i = 0; i < text.size(); ++i) {
        if (text.at(i) == end && (i == 0 || text.at(i - 1) == end))
            out += QChar(QChar::Nbsp);
        out += text.at(i);
    }
    if (text.endsWith(end))
        out += QChar(QChar::Nbsp);
}

bool writeFile(const QString &path, const QByteArray &bytes)
{
    QSaveFile file(path);
    return file.open(QIODevice::WriteOnly) && file.write(bytes) == bytes.size() && file.commit();
}

}  // namespace

void QBaseSubtitleFileCtrl::setAssFileScriptInfo(AssFileScriptInfo &script)
{
    m_script = script;
}

bool QBaseSubtitleFileCtrl::subtitleFileSave(std::vector<QBaseSubtitleInfo> lines,
                                             QString pathWithoutExtension, SubtitleFileType type)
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
        text = AssWriter(m_script).text(lines);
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
    const bool isWritten = writeFile(path, fileBytes(text));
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
    out.reserve(static_cast<int>(std::min<std::size_t>(lines.size() * 80, 1 << 30)));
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
