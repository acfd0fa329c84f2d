// An export with all that the user sees of it, from the question for its name to the last message.
#include "FolderOpener.h"
#include "QExportFileDlg.h"
#include "QExportProgressDlg.h"
#include "QExportSubtitleFileThread.h"
#include "QMainWidget.h"
#include "QSubtitleListManager.h"
#include "QTLPlayManager.h"
#include "QTLPlayWidget.h"
#include "QVXMessageBox.h"

#include <QFileInfo>

void QMainWidget::OnActExportSubtitleFile()
{
    OnSaveTmpSubtitleList();
    const QString videoName = QFileInfo(m_mediaPath).baseName();
    QString name;
    SubtitleFileType type;
    {
        QExportFileDlg dialog(this);
        CenterDlg(dialog);
        dialog.setFileName(videoName);
        if (dialog.exec() != QDialog::Accepted)
            return;
        dialog.getExportFileInfo(name, type);
    }
    writeExport(name.isEmpty() ? videoName : name, videoName, type);
    showExportResult(type);
}

void QMainWidget::writeExport(const QString &name, const QString &videoName, SubtitleFileType type)
{
    m_exportThread = std::make_unique<QExportSubtitleFileThread>();
    if (m_playWidget->isHaveVideoAudio(true)) {
        const QMediaFormatInfo format = m_playManager->getMediaFormatInfo();
        m_exportThread->setPictureSize({format.width, format.height});
    }
    QExportProgressDlg progress(this);
    CenterDlg(progress);
    connect(m_exportThread.get(), &QExportSubtitleFileThread::emitExited, &progress,
            &QDialog::accept);
    connect(m_exportThread.get(), &QExportSubtitleFileThread::emitProgress, &progress,
            &QExportProgressDlg::OnProgressChange);
    connect(&progress, &QExportProgressDlg::emitStopExport, this, &QMainWidget::OnCancelExportFile);
    m_exportThread->startExportSubtitleFile(name, videoName, type);
    progress.exec();
    m_exportThread->stopExport();  // it still runs when the end of the program closed the dialog
}

void QMainWidget::OnCancelExportFile()
{
    if (!m_exportThread)
        return;
    QVXMessageBox question(this);
    question.setMessage(tr("Are you sure you want to stop?"));
    question.setMessageIcon(QVXMessageBox::WarningIcon);
    question.addButton(tr("Yes"), QVXMessageBox::YesResult, true);
    question.addButton(tr("No"), QVXMessageBox::NoResult, false);
    // An export that ends meanwhile leaves nothing to stop.
    connect(m_exportThread.get(), &QExportSubtitleFileThread::emitExited, &question,
            &QDialog::reject);
    if (question.exec() == QVXMessageBox::YesResult)
        m_exportThread->stopExport();
}

void QMainWidget::showExportResult(SubtitleFileType type)
{
    switch (m_exportThread->exportState()) {
    case QExportSubtitleFileThread::Done: {
        for (QSubtitleInfoList *list : m_lists->listsToExport())
            list->setExported(type == SUBTITLE_ASS);
        QVXMessageBox box(this);
        box.addButton(tr("Find Target"), 0, true);
        box.setMessage(tr("Export subtitles successfully!"));
        box.setMessageIcon(QVXMessageBox::SuccessIcon);
        if (box.exec() != QVXMessageBox::CloseResult)
            findTargetDir(m_exportThread->getDirPath());
        break;
    }
    case QExportSubtitleFileThread::Failed:
        QVXMessageBox::ShowMessage(this, tr("Export subtitles failed!"), QString(),
                                   QVXMessageBox::ErrorIcon,
                                   QVXMessageBox::OkButton | QVXMessageBox::FirstIsDefault);
        break;
    default:
        break;
    }
}

void QMainWidget::findTargetDir(QString path)
{
    FolderOpener::open(this, path);
}
