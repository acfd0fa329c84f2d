#pragma once

#include <QString>

class QWidget;
struct QVXMessageBoxOption;

/// Gives the widget kit the product's names, measures and message boxes, and remembers the folder
/// from which the user last opened a file and the one for exported files. GUI thread only.
class QInitProject
{
public:
    /// The product's font is that of `window`.
    static void InitProject(QWidget *window);
    static void InitMessageBox();
    static void releseProject();

    /// Stored at once; an empty path means the program's folder in the documents.
    static void setGlobalPath(QString path);
    static QString getGlobalPath();

    /// The folder for exported files. Any thread.
    static void setOutputPath(const QString &path);
    static QString getOutputPath();
    static QString defaultOutputPath();

private:
    static QString m_globalPath;  // empty until it was asked for or set
};

/// Look and texts of every message box.
void MessageBoxOptionCallback(QVXMessageBoxOption *option);
