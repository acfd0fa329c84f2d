#include "SubtitleExport.h"

#include "FolderOpener.h"
#include "QExportFileDlg.h"
#include "QExportProgressDlg.h"
#include "QVXMessageBox.h"
#include "QVXWidget.h"

#include <QFileInfo>

SubtitleExport::SubtitleExport(QVXWidget *owner)
    : m_owner(owner)
{
}

void SubtitleExport::run(const QString &videoPath, const QSize &pictureSize)
{
    m_thread.setPictureSize(pictureSize);
    const QString videoName = QFileInfo(videoPath).baseName();
    QString name;
    SubtitleFileType type;
    {
        QExportFileDlg dialog(m_owner);
        m_owner->CenterDlg(dialog);
        dialog.setFileName(videoName);
        if (dialog.exec() != QDialog::Accepted)
            return;
        dialog.getExportFileInfo(name, type);
    }
    write(name.isEmpty() ? videoName : name, videoName, type);
    showResult();
}

void SubtitleExport::write(const QString &name, const QString &videoName, SubtitleFileType type)
{
    QExportProgressDlg progress(m_owner);
    m_owner->CenterDlg(progress);
    QObject::connect(&m_thread, &QExportSubtitleFileThread::emitExited, &progress,
                     &QDialog::accept);
    QObject::connect(&m_thread, &QExportSubtitleFileThread::emitProgress, &progress,
                     &QExportProgressDlg::OnProgressChange);
    QObject::connect(&progress, &QExportProgressDlg::emitStopExport, &progress,
                     [this] { OnCancelExportFile(); });
    m_thread.startExportSubtitleFile(name, videoName, type);
    progress.exec();
}

void SubtitleExport::OnCancelExportFile()
{
    QVXMessageBox question(m_owner);
    question.setMessage(tr("Are you sure you want to stop?"));
    question.setMessageIcon(QVXMessageBox::WarningIcon);
    question.addButton(tr("Yes"), QVXMessageBox::YesResult, true);
    question.addButton(tr("No"), QVXMessageBox::NoResult, false);
    // An export that ends meanwhile leaves nothing to stop.
    QObject::connect(&m_thread, &QExportSubtitleFileThread::emitExited, &question,
                     &QDialog::reject);
    if (question.exec() == QVXMessageBox::YesResult)
        m_thread.stopExport();
}

void SubtitleExport::showResult()
{
    switch (m_thread.exportState()) {
    case QExportSubtitleFileThread::Done: {
        QVXMessageBox box(m_owner);
        box.addButton(tr("Find Target"), 0, true);
        box.setMessage(tr("Export subtitles successfully!"));
        box.setMessageIcon(QVXMessageBox::SuccessIcon);
        if (box.exec() != QVXMessageBox::CloseResult)
            FolderOpener::open(m_owner, m_thread.getDirPath());
        break;
    }
    case QExportSubtitleFileThread::Failed:
        QVXMessageBox::ShowMessage(m_owner, tr("Export subtitles failed!"), QString(),
                                   QVXMessageBox::ErrorIcon,
                                   QVXMessageBox::OkButton | QVXMessageBox::FirstIsDefault);
        break;
    default:
        break;
    }
}
