#pragma once

#include "QExportSubtitleFileThread.h"

#include <QCoreApplication>

class QVXWidget;

/// One export with all that the user sees of it, from the question for its name to the message at
/// its end. The timeline has been written back into the current list before. GUI thread only.
class SubtitleExport
{
    Q_DECLARE_TR_FUNCTIONS(SubtitleExport)

public:
    explicit SubtitleExport(QVXWidget *owner);

    /// Returns when the user has read the message. The video proposes the name; `pictureSize` is
    /// the one that it is displayed in.
    void run(const QString &videoPath, const QSize &pictureSize = QSize());

private:
    void write(const QString &name, const QString &videoName, SubtitleFileType type);
    void OnCancelExportFile();
    void showResult();

    QVXWidget *m_owner;
    QExportSubtitleFileThread m_thread;
};
