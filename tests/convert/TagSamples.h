#pragma once

#include "TagTools.h"
#include "TestMedia.h"

/// Short sounds of the eight types, and the programs that judge them.
class TagSamples : public TestMedia
{
public:
    static QStringList extensions()
    {
        return {"wav", "wma", "mp3", "aac", "m4a", "ogg", "ape", "flac"};
    }

    /// A file with as few tags as ffmpeg will write. Each name is made once.
    QByteArray sound(const QString &name, const QString &options = {}, double seconds = 2) const
    {
        if (name.endsWith(".ape"))
            return TagTools::monkeysAudio();
        make(name, QString("-f lavfi -i anoisesrc=d=%1:r=22050:seed=1 %2 -bitexact %3")
                       .arg(seconds)
                       .arg(options, name.endsWith(".mp3") ? "-id3v2_version 0" : ""));
        return read(name);
    }

    /// A real picture of noise; as a PNG it has about `side` * `side` * 3 bytes.
    QByteArray cover(int side, const QString &extension = "png") const
    {
        const QString name = QString("cover%1.%2").arg(side).arg(extension);
        write("pixels", TagTools::noise(side * side * 3));
        make(name, QString("-f rawvideo -pix_fmt rgb24 -s %1x%1 -i pixels").arg(side));
        return read(name);
    }

    /// A sum of the packets. ffmpeg counts an APE tag into the last frame of Monkey's Audio.
    QByteArray packetSum(const QString &name) const
    {
        if (name.endsWith(".ape"))
            return read(name).left(TagTools::monkeysAudio().size());
        const QByteArray sum = run({"-i", name, "-map", "0:a", "-c", "copy", "-f", "md5", "-"});
        return sum.isEmpty() ? "unreadable " + read(name) : sum;
    }

    /// All that a program prints, with "FAILED" before it when it does not end with 0.
    QByteArray tool(const QString &program, const QStringList &arguments) const
    {
        QProcess process;
        process.setWorkingDirectory(path({}));
        process.setProcessChannelMode(QProcess::MergedChannels);
        process.start(program, arguments);
        const bool isOk = process.waitForFinished(120000) && process.exitCode() == 0;
        return (isOk ? "" : "FAILED ") + process.readAll();
    }

    /// What is wrong with the file for the tools of its own format.
    QByteArray complaints(const QString &name) const
    {
        if (name.endsWith(".flac"))
            return tool("flac", {"--test", "--silent", "--warnings-as-errors", name});
        if (name.endsWith(".ape"))
            return tool("ffprobe", {"-v", "error", name});
        const QByteArray pages = name.endsWith(".ogg") ? tool("ogginfo", {"-q", name}) : "";
        const bool isBad = pages.contains("FAILED") || pages.toLower().contains("warning");
        return (isBad ? pages : "") + tool("ffmpeg", {"-nostdin", "-v", "error", "-threads", "1",
                                                      "-i", name, "-f", "null", "-"});
    }

    /// `kind` is one of tag_judge.py.
    TagTools::Values readByMutagen(const QString &name, const QString &kind) const
    {
        TagTools::Values values;
        for (const QByteArray &line : mutagen({"read", kind, name}).split('\n')) {
            const QByteArrayList words = line.split(' ');
            if (words.size() == 2)
                values[words[0].toInt()] = QByteArray::fromHex(words[1]);
            else if (!line.isEmpty())
                values[kTagNoField] = line;
        }
        return values;
    }

    /// Returns its complaints.
    QByteArray writeByMutagen(const QString &name, const QString &kind,
                              const TagTools::Values &values) const
    {
        QStringList arguments = {"write", kind, name};
        for (auto value = values.begin(); value != values.end(); ++value) {
            arguments << QString::number(value.key());
            write(arguments.last(), value.value());
        }
        return mutagen(arguments);
    }

private:
    QByteArray mutagen(const QStringList &arguments) const
    {
        return tool("/usr/bin/python3",
                    QStringList{PROJECT_SOURCE_DIR "/tests/convert/tag_judge.py"} + arguments);
    }
};
