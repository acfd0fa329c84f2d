#pragma once

#include <QObject>

/// Finds a program that is shipped inside this one's bundle, to talk to it.
class QVXEmployer : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    /// Socket on which the program `name` in `folder` listens; empty when it is not there.
    static QString InitEmployer(const QString &name, const QString &folder);
    /// Sets the path of the log file.
    static void InitLogInfo(const QString &name, const QString &version);
};
