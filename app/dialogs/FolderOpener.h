#pragma once

#include <QString>

class QWidget;

/// Shows folders in the desktop's file manager, for the buttons beside a path. GUI thread only.
class FolderOpener
{
public:
    /// Says so first when there is no such folder.
    static void open(QWidget *parent, const QString &path);
};
