#include "QExportSubtitleFileThread.h"

#include "QBaseSubtitleFileCtrl.h"
#include "QInitProject.h"
#include "QSubtitleListManager.h"
#include "QVXProjectPath.h"

#include <QDir>

#include <chrono>

namespace {

/// Below the output folder; with a number when the name is taken.
QString freeFolder(const QString &name)
{
    const QString wanted = QInitProject::getOutputPath() + QLatin1Char('/') + name;
    QString folder = wanted;
    for (int number = 1; QFileInfo::exists(folder); ++number)
        folder = QStringLiteral("%1 (%2)").arg(wanted, QString::number(number));
    return folder + QLatin1Char('/');
}

bool writeList(const QSubtitleInfoList &list, const QString &folder, SubtitleFileType type,
               const QSize &pictureSize)
{
    QBaseSubtitleFileCtrl writer;
    writer.setPictureSize(pictureSize);
    if (AssFileScriptInfo *script = list.getASSFileScriptInfo())
        writer.setAssFileScriptInfo(*script);
    std::vector<QBaseSubtitleInfo> lines;
    list.getShowData(lines);
    const QString name = QBaseSubtitleFileCtrl::fileNameFromListName(list.getName());
    return writer.subtitleFileSave(std::move(lines), folder + name, type);
}

}  // namespace

QExportSubtitleFileThread::QExportSubtitleFileThread(QObject *parent)
    : QThread(parent)
{
}

QExportSubtitleFileThread::~QExportSubtitleFileThread()
{
    stopExport();
}

void QExportSubtitleFileThread::startExportSubtitleFile(QString dirName, QString,
                                                        SubtitleFileType type)
{
    stopExport();
    m_stop = false;
    m_state = Running;
    m_dirName = dirName;
    m_type = type;
    start();
}

bool QExportSubtitleFileThread::stopExport()
{
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        m_stop = true;
    }
    m_stopped.notify_all();
    return wait();
}

QString QExportSubtitleFileThread::getDirPath() const
{
    QString path = m_dirName.isEmpty() ? QInitProject::getOutputPath() : m_dirName;
    QVXProjectPath::formatPath(path);
    return path;
}

void QExportSubtitleFileThread::run()
{
    emit emitProgress(20);
    const bool isWritten = SaveFile();
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        m_state = m_stop ? Stopped : isWritten ? Done : Failed;
    }
    emit emitProgress(100);
    emit emitFinished(m_state);
    emit emitExited();
}

bool QExportSubtitleFileThread::SaveFile()
{
    QString folder = freeFolder(QBaseSubtitleFileCtrl::fileNameFromListName(m_dirName));
    if (!pathToDir(folder))
        return false;
    m_dirName = folder;
    const bool isWritten = writeLists();
    if (!isWritten)
        QDir().rmdir(folder);  // only when it is empty: it would just take the name
    return isWritten;
}

bool QExportSubtitleFileThread::pathToDir(QString &path)
{
    QVXProjectPath::formatPath(path);
    return QDir().mkpath(path);
}

bool QExportSubtitleFileThread::writeLists()
{
    const QSubtitleListManager *registry =
        QSubtitleListManager::getSubtitleListManagerObject(nullptr);
    const std::vector<QSubtitleInfoList *> lists = registry->listsToExport();
    const int count = registry->GetItemCount();
    int written = 0;
    for (const QSubtitleInfoList *list : lists) {
        if (!writeList(*list, m_dirName, m_type, m_pictureSize))
            return false;
        emit emitProgress(20 + 80 * ++written / count);
        if (isStoppedInPause())
            break;
    }
    return !lists.empty();
}

bool QExportSubtitleFileThread::isStoppedInPause()
{
    // Without it most exports would be over before the user has seen what happens.
    std::unique_lock<std::mutex> lock(m_mutex);
    return m_stopped.wait_for(lock, std::chrono::seconds(1), [this] { return m_stop; });
}
