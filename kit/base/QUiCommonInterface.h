#pragma once

#include <QtGlobal>

#include <string>

/// Services of the desktop and the system.
class QUiCommonInterface
{
public:
    /// Opens the folder of a file in the desktop's file manager.
    static void showFileInFolder(const std::string &utf8Path);

    /// Suspends the calling thread; the time is taken as an unsigned 32-bit count. Any thread.
    static void Sleep(qint64 microseconds);
};
