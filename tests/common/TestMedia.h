#pragma once

#include <QProcess>
#include <QSize>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <QTest>
#include <QtEndian>
#include <QtMath>

/// Media files that the tests make themselves with the ffmpeg program, in a folder of their own.
/// They are so small that more threads would only wait for each other.
class TestMedia
{
public:
    QString path(const QString &name) const { return m_folder.filePath(name); }

    /// The file made by "ffmpeg ARGUMENTS name"; arguments are separated by blanks.
    QByteArray make(const QString &name, const QString &arguments) const
    {
        if (!QFile::exists(path(name)))
            run(arguments.split(' ', Qt::SkipEmptyParts) << "-threads"
                                                         << "1" << path(name));
        return path(name).toUtf8();
    }

    /// A copy of an MP4 file whose pictures are to be shown turned clockwise, as telephones note
    /// it, and mirrored from left to right before. The options of ffmpeg for that differ between
    /// its versions.
    QByteArray turn(const QString &from, int degrees, const QString &name,
                    bool mirrored = false) const
    {
        QByteArray file = read(from);
        const int track = file.indexOf("tkhd");
        if (track < 0 || file.size() < track + 44 + 9 * 4) {
            qCritical() << "no track to turn in" << from;
            return path(name).toUtf8();
        }
        char *const matrix = file.data() + track + 44;
        const auto put = [matrix](int index, double value) {
            qToBigEndian(qint32(qRound(value) * 0x10000), matrix + 4 * index);
        };
        const double angle = qDegreesToRadians(double(degrees));
        const int right = mirrored ? -1 : 1;
        put(0, right * qCos(angle));
        put(1, right * qSin(angle));
        put(3, -qSin(angle));
        put(4, qCos(angle));
        return write(name, file);
    }

    /// A copy of an MP4 file that shows only a stretch of its pictures, in milliseconds, as
    /// telephones trim films: the others stay in it.
    QByteArray trim(const QString &from, int start, int length, const QString &name) const
    {
        QByteArray file = read(from);
        const int scale = file.indexOf("mdhd") + 16;  // ticks in a second
        const int edit = file.indexOf("elst") + 12;
        if (scale < 16 || edit < 12 || file.size() < qMax(scale, edit) + 8) {
            qCritical() << "nothing to trim in" << from;
            return path(name).toUtf8();
        }
        const qint64 ticks = qFromBigEndian<qint32>(file.constData() + scale);
        qToBigEndian(qint32(length), file.data() + edit);
        qToBigEndian(qint32(start * ticks / 1000), file.data() + edit + 4);
        return write(name, file);
    }

    /// What ffmpeg writes to its standard output.
    QByteArray run(const QStringList &arguments) const
    {
        return run("ffmpeg", QStringList{"-nostdin", "-y"} + arguments);
    }

    /// When each picture of a medium with 25 in a second shows, in microseconds from its start.
    QVector<qint64> pictureTimes(const QString &file) const
    {
        const QString answer = run("ffprobe", {"-select_streams", "v:0", "-show_entries",
                                               "frame=best_effort_timestamp_time:format=start_time",
                                               "-of", "default=nokey=1:noprint_wrappers=1", file});
        QStringList lines = answer.split('\n', Qt::SkipEmptyParts);
        const double start = lines.takeLast().toDouble();  // of the container
        QVector<qint64> times;
        for (const QString &line : lines) {
            bool known = false;
            const double time = line.toDouble(&known);
            const qint64 next = times.isEmpty() ? 0 : times.last() + 40000;
            times << (known ? qRound64((time - start) * 1e6) : next);
        }
        return times;
    }

    /// The pictures of a file as ffmpeg decodes them; format "yuv420p" or "bgra".
    QVector<QByteArray> picturesOf(const QString &file, const QString &format, QSize size) const
    {
        const QByteArray all = run({"-threads", "1", "-i", file, "-fps_mode", "passthrough", "-f",
                                    "rawvideo", "-pix_fmt", format, "-"});
        const int half = (size.width() + 1) / 2 * ((size.height() + 1) / 2);
        const int length = format == "bgra" ? size.width() * size.height() * 4
                                            : size.width() * size.height() + 2 * half;
        QVector<QByteArray> pictures;
        for (int offset = 0; offset + length <= all.size(); offset += length)
            pictures << all.mid(offset, length);
        return pictures;
    }

    QByteArray write(const QString &name, const QByteArray &content) const
    {
        QFile file(path(name));
        if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size())
            qCritical() << "cannot write" << name;
        return path(name).toUtf8();
    }

    QByteArray read(const QString &name) const
    {
        QFile file(path(name));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

protected:
    QByteArray run(const QString &program, const QStringList &arguments) const
    {
        QProcess process;
        process.setWorkingDirectory(m_folder.path());
        process.start(program, QStringList{"-v", "error"} + arguments);
        if (!process.waitForFinished(120000) || process.exitCode() != 0)
            qCritical().noquote() << program << arguments << process.readAllStandardError();
        return process.readAllStandardOutput();
    }

private:
    QTemporaryDir m_folder;
};
