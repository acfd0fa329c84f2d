#include "SubtitleTestTools.h"

#include <QFile>
#include <QProcess>
#include <QTest>

#include <cmath>

QBaseSubtitleInfo SubtitleTestTools::line(const QString &text, qint64 start, qint64 duration)
{
    QBaseSubtitleInfo line;
    line.text = text;
    line.startTime = start;
    line.duration = duration;
    return line;
}

QStringList SubtitleTestTools::described(const std::vector<QBaseSubtitleInfo> &lines)
{
    QStringList result;
    for (const QBaseSubtitleInfo &line : lines) {
        result += QStringLiteral("%1+%2|").arg(line.startTime).arg(line.duration) +
                  QString(line.text).replace(QLatin1Char('\n'), QLatin1Char('/'));
    }
    return result;
}

void SubtitleTestTools::compare(const QBaseSubtitleInfo &actual, const QBaseSubtitleInfo &expected)
{
    QStringList different;
    const auto text = [&](const char *name, const QString &a, const QString &b) {
        if (a != b)
            different += QStringLiteral("%1: \"%2\" for \"%3\"").arg(name, a, b);
    };
    const auto number = [&](const char *name, double a, double b, double tolerance = 0.0) {
        if (!(std::abs(a - b) <= tolerance))
            different +=
                QStringLiteral("%1: %2 for %3").arg(name).arg(a, 0, 'g', 12).arg(b, 0, 'g', 12);
    };
    text("text", actual.text, expected.text);
    number("beginsAtLeft", actual.beginsAtLeft, expected.beginsAtLeft);
    text("fontFamily", actual.fontFamily, expected.fontFamily);
    number("startTime", actual.startTime, expected.startTime);
    number("duration", actual.duration, expected.duration);
    number("fontSize", actual.fontSize, expected.fontSize, 0.01);
    number("scaleX", actual.scaleX, expected.scaleX, 0.01);
    number("scaleY", actual.scaleY, expected.scaleY, 0.01);
    number("bold", actual.bold, expected.bold);
    number("italic", actual.italic, expected.italic);
    number("underline", actual.underline, expected.underline);
    number("fontColor", actual.fontColor, expected.fontColor);
    number("outlineColor", actual.outlineColor, expected.outlineColor);
    number("backColor", actual.backColor, expected.backColor);
    number("boxColor", actual.boxColor, expected.boxColor);
    number("outlineWidth", actual.outlineWidth, expected.outlineWidth, 0.01);
    number("useAlignment", actual.useAlignment, expected.useAlignment);
    number("alignment", actual.alignment, expected.alignment);
    number("marginH", actual.marginH, expected.marginH, 0.001);
    number("marginV", actual.marginV, expected.marginV, 0.001);
    number("posX", actual.posX, expected.posX, 0.0001);
    number("posY", actual.posY, expected.posY, 0.0001);
    number("posAnchor", actual.posAnchor, expected.posAnchor);
    number("angle", actual.angle, expected.angle);
    number("layer", actual.layer, expected.layer);
    QVERIFY2(different.isEmpty(), qPrintable(different.join(", ")));
}

bool SubtitleTestTools::writeFile(const QString &path, const QByteArray &bytes)
{
    QFile file(path);
    return file.open(QIODevice::WriteOnly) && file.write(bytes) == bytes.size();
}

QByteArray SubtitleTestTools::readFile(const QString &path)
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

QByteArray SubtitleTestTools::run(const QString &program, const QStringList &arguments,
                                  const QByteArray &input)
{
    QProcess process;
    process.start(program, arguments);
    process.write(input);
    process.closeWriteChannel();
    if (!process.waitForFinished(120000) || process.exitStatus() != QProcess::NormalExit ||
        process.exitCode() != 0) {
        qWarning("%s failed: %s", qPrintable(program),
                 process.readAllStandardError().right(2000).constData());
        return QByteArray();
    }
    const QByteArray output = process.readAllStandardOutput();
    return output.isNull() ? QByteArray("") : output;
}
