#include "QImportFileMainWgt.h"

#include "ProductColors.h"
#include "QInitCtrlStyle.h"
#include "QVXBaseButton.h"
#include "QVXProjectPath.h"

#include <QDropEvent>
#include <QLabel>
#include <QMimeData>
#include <QUrl>

QImportFileMainWgt::QImportFileMainWgt(QWidget *parent)
    : QVXWidget(parent)
    , m_hint(new QLabel(this))
    , m_import(new QVXBaseButton(this))
{
    setBackgrounColor(ProductColors::kWhite);
    init();
    setMouseTracking(true);
    setAcceptDrops(true);
}

void QImportFileMainWgt::init()
{
    QInitCtrlStyle::InitLabel(m_hint, 15);
    QInitCtrlStyle::InitPalette(m_hint, QPalette::WindowText, ProductColors::kHint);
    m_import->setButtonImage(QVXProjectPath::getResourcePath("image/btn_none.png"), true);
    retranslateUi();
    connect(m_import, &QVXBaseButton::clicked, this, &QImportFileMainWgt::emitImportMediaFile);
}

void QImportFileMainWgt::retranslateUi()
{
    m_hint->setText(tr("Add or Drag files here to start editing"));
    m_hint->adjustSize();
}

void QImportFileMainWgt::resetControlLocation()
{
    m_import->move((width() - m_import->width()) / 2, (height() - m_import->height()) / 2 - 40);
    m_hint->move((width() - m_hint->width()) / 2, m_import->y() + m_import->height() + 24);
}

void QImportFileMainWgt::dragEnterEvent(QDragEnterEvent *event)
{
    if (event->mimeData()->hasUrls())
        event->acceptProposedAction();
}

void QImportFileMainWgt::dropEvent(QDropEvent *event)
{
    const QList<QUrl> urls = event->mimeData()->urls();
    if (urls.isEmpty())
        return;
    m_droppedFiles.clear();
    for (const QUrl &url : urls)
        m_droppedFiles.append(url.toLocalFile());
    emit emitDragMediaFile();
}
