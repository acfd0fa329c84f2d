#include "QImportMediaFailDlg.h"

#include "PlaceBeside.h"
#include "ProductColors.h"
#include "QInitCtrlStyle.h"
#include "QVXBaseButton.h"
#include "QVXProjectPath.h"
#include "QVXTextEdit.h"
#include "QVXWidget.h"

#include <QLabel>

QImportMediaFailDlg::QImportMediaFailDlg(QWidget *parent)
    : QVXStandardDialog(parent)
    , m_icon(new QVXWidget(this))
    , m_message(new QLabel(this))
    , m_ok(new QVXBaseButton(this))
    , m_path(new QVXTextEdit(this))
{
    Init();
    InitCtrl();
}

void QImportMediaFailDlg::Init()
{
    QInitCtrlStyle::InitBg1(this);
    setFixedSize(417, 262);
    addClosingBtn();
}

void QImportMediaFailDlg::InitCtrl()
{
    const QString resources = QVXProjectPath::getResourcePath();
    QInitCtrlStyle::InitLabel(m_message, 13);
    m_message->setText(tr("Failed to open the file."));
    m_icon->setBackgroundImage(resources + QLatin1String("/pic/warning.png"), true);

    QInitCtrlStyle::InitVXButton(m_ok, 60, 25);
    m_ok->setText(tr("OK"));
    m_ok->setDefault(true);
    connect(m_ok, &QVXBaseButton::clicked, this, &QDialog::accept);

    m_path->setBackgroundImage(resources + QLatin1String("/image/common/edit.png"));
    m_path->textEdit()->setReadOnly(true);
    QInitCtrlStyle::InitFont(m_path, 13);
    QInitCtrlStyle::InitPalette(m_path, QPalette::Text, ProductColors::kInk);
}

void QImportMediaFailDlg::setFailedPath(const QString &path)
{
    m_path->textEdit()->setPlainText(path);
}

void QImportMediaFailDlg::resetControlLocation()
{
    QVXStandardDialog::resetControlLocation();
    m_icon->move(21, 43);
    m_message->adjustSize();
    placeBeside(m_icon, m_message, m_icon->geometry().right() + 10);
    const int top = (height() - 61) / 2 + 5;
    m_path->setGeometry(QRect(QPoint(m_icon->x(), top), QPoint(width() - 22, top + 60)));
    m_ok->move(width() - 21 - m_ok->width(), bandTop(m_ok));
}
