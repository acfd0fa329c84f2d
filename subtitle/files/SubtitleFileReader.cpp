#include "SubtitleFileReader.h"

#include "AssReader.h"
#include "LrcReader.h"
#include "RowStart.h"
#include "SrtReader.h"

#include <QFile>
#include <QFileInfo>

SubtitleFileReader::Result SubtitleFileReader::readFile(const QString &path, SubtitleFileType type,
                                                        SubtitleFileData &data,
                                                        const std::function<bool()> &stopped,
                                                        int videoHeightPx)
{
    const QFileInfo info(path);
    if (!info.isFile() || info.size() > kMaxBytes)  // opening a named pipe would block for ever
        return ReadFailed;
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return ReadFailed;
    QByteArray bytes = file.readAll();
    if (file.error() != QFileDevice::NoError || bytes.size() > kMaxBytes)
        return ReadFailed;
    if (stopped && stopped())
        return ReadStopped;
    const QString text = decode(bytes);
    bytes.clear();
    return readText(text, type, data, stopped, videoHeightPx);
}

SubtitleFileReader::Result SubtitleFileReader::readText(const QString &text, SubtitleFileType type,
                                                        SubtitleFileData &data,
                                                        const std::function<bool()> &stopped,
                                                        int videoHeightPx)
{
    SubtitleFileData read;
    Result result = ReadFailed;
    switch (type) {
    case SUBTITLE_SRT:
        result = SrtReader(text, stopped).read(read);
        break;
    case SUBTITLE_ASS:
        result = AssReader(videoHeightPx).read(text, read, stopped);
        break;
    case SUBTITLE_LRC:
        result = LrcReader(text, stopped).read(read);
        break;
    }
    if (result == ReadFailed && QStringView(text).trimmed().isEmpty())
        result = ReadOk;  // as an exported list without lines is written
    if (result == ReadOk) {
        RowStart::setIn(read);
        data = std::move(read);
    }
    return result;
}
