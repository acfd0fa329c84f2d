#pragma once

#include "QBaseSubtitleInfo.h"

#include <QByteArray>
#include <QStringList>

#include <vector>

/// What the tests of subtitle files share.
namespace SubtitleTestTools {

/// A line with a text and times in milliseconds.
QBaseSubtitleInfo line(const QString &text, qint64 start, qint64 duration);

/// "start+duration|text" for each line, "\n" shown as "/".
QStringList described(const std::vector<QBaseSubtitleInfo> &lines);

/// Fails the running test with the name of each value in which the lines differ.
void compare(const QBaseSubtitleInfo &actual, const QBaseSubtitleInfo &expected);

bool writeFile(const QString &path, const QByteArray &bytes);
QByteArray readFile(const QString &path);

/// Runs a program to its end and answers its output. On failure the test's log tells the errors and
/// the output is a null array.
QByteArray run(const QString &program, const QStringList &arguments,
               const QByteArray &input = QByteArray());

}  // namespace SubtitleTestTools
