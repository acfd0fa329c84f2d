// Opening a video, which replaces the one before with all its subtitles.
#include "MediaSuffixes.h"
#include "QImportFileMainWgt.h"
#include "QImportFileThread.h"
#include "QInitProject.h"
#include "QMainWidget.h"
#include "QMediaPlayControlWgt.h"
#include "QProIndicatorDlg.h"
#include "QSubtitleListManager.h"
#include "QSubtitleProEditorView.h"
#include "QTLPlayManager.h"
#include "QTLPlayWidget.h"
#include "QTLToolBarWgt.h"
#include "QTextToSubtitles.h"
#include "QTrackView.h"
#include "QVXBaseSlider.h"
#include "QVXMessageBox.h"
#include "QVXProjectPath.h"
#include "QVXTimeLineWgt.h"

#include <QApplication>
#include <QFileDialog>
#include <QScopedValueRollback>

#include <algorithm>

void QMainWidget::OnActImportMediaFile()
{
    if (m_mediaPath.isEmpty() ||
        isConfirmed(tr("Switching videos will result in the loss of previously edited data."),
                    tr("Open File")))
        OnAddMedaiFile(askForFile(QLatin1String(MediaSuffixes::kVideo)));
}

bool QMainWidget::hasUnexportedWork()
{
    m_proView->finishEditing();
    const QWidgetList windows = QApplication::topLevelWidgets();
    return m_lists->hasEditedList() ||
           std::any_of(windows.begin(), windows.end(), [](const QWidget *window) {
               const auto *dialog = qobject_cast<const QTextToSubtitles *>(window);
               return dialog && dialog->hasText();
           });
}

bool QMainWidget::isClosingConfirmed()
{
    if (m_isClosingAsked)
        return false;
    const QScopedValueRollback<bool> asked(m_isClosingAsked, true);
    return !hasUnexportedWork() ||
           QVXMessageBox::ShowMessage(
               this, tr("Closing the program will result in the loss of previously edited data."),
               tr("Close"), QVXMessageBox::HelpIcon,
               QVXMessageBox::YesNoButtons | QVXMessageBox::YesLosesWork) ==
               QVXMessageBox::YesResult;
}

bool QMainWidget::isConfirmed(const QString &question, const QString &title)
{
    return QVXMessageBox::ShowMessage(this, question, title, QVXMessageBox::HelpIcon,
                                      QVXMessageBox::YesNoButtons |
                                          QVXMessageBox::FirstIsDefault) ==
           QVXMessageBox::YesResult;
}

/// The next question begins in the folder of this answer, after a cancelled one in the program's
/// own. Empty when there is none.
QString QMainWidget::askForFile(const QString &suffixes)
{
    QString name = QFileDialog::getOpenFileName(
        this, QString(), QInitProject::getGlobalPath(),
        tr("All Supported Formats(%1);; All Files(*.*)").arg(suffixes));
    QVXProjectPath::formatPath(name);
    QInitProject::setGlobalPath(name.isEmpty() ? QString() : QFileInfo(name).absolutePath());
    return name;
}

void QMainWidget::OnDrgFile()
{
    const QStringList files = m_importPanel->getFileList();
    if (files.isEmpty())
        return;
    QString name = files.first();
    QVXProjectPath::formatPath(name);
    QInitProject::setGlobalPath(QFileInfo(name).absolutePath());
    OnAddMedaiFile(name);
}

void QMainWidget::OnAddMedaiFile(QString path)
{
    if (path.isEmpty())
        return;
    OnProjectReCreate();

    QImportFileThread import(nullptr);
    QProIndicatorDlg dialog(this);
    CenterDlg(dialog);
    connect(&import, &QImportFileThread::emitExited, &dialog, &QWidget::close);
    import.startImportFile(path, m_playManager->playObject());
    dialog.exec();
    if (import.OperatState() == QImportFileThread::StateRunning)
        import.OnStopImportFile();

    switch (import.OperatState()) {
    case QImportFileThread::StateDone: {
        QMediaFormatInfo format;
        import.getMediaFormatInfo(format);
        m_playManager->setMediaFormatInfo(format);
        takeOpenedVideo(path);
        if (import.lacksSubtitles())
            showWarning(tr("Not all of this video could be read. It may have more subtitles."));
        break;
    }
    case QImportFileThread::StateFailed:
        giveUpVideo();
        showWarning(tr("Failed to open the file."));
        break;
    default:
        giveUpVideo();
        break;
    }
}

/// Everything of the last video goes but its subtitle lists.
void QMainWidget::OnProjectReCreate()
{
    OnRefreshSubtitleChunk();
    m_playManager->recreateRefresh();
    m_playControl->resetUi();
}

/// The player has opened the video, and the registry holds its subtitles.
void QMainWidget::takeOpenedVideo(const QString &path)
{
    m_playManager->refreshPlayObject(true);
    m_timelineToolbar->SliderScale()->setValue(0);
    // The widget's own answer is the length of the timeline, which is only found out here.
    m_timeline->setTimelineFixedMode(m_playWidget->QBasePlayWidget::playDuration());
    m_mediaPath = path;
    OnShowAddMedia(true);
    trackView()->setFocus();

    if (m_lists->GetItemCount() == 0)
        m_lists->AddSubtitleList({}, -1, QString());
    m_lists->setCurItem(0);
    OnSubtitleListOperat(true);
    InitBkChunkPixel();
}

void QMainWidget::giveUpVideo()
{
    // Without a video the command that leaves the full screen is off.
    if (m_fullScreen)
        playExitFullScreen();
    m_mediaPath.clear();
    m_lists->ClearItems();
    m_playManager->recreateRefresh();
    m_timeline->setTimelineFixedMode(0);
    OnShowAddMedia(false);
}

void QMainWidget::showWarning(const QString &text)
{
    QVXMessageBox::ShowMessage(this, text, QString(), QVXMessageBox::WarningIcon,
                               QVXMessageBox::OkButton | QVXMessageBox::FirstIsDefault);
}
