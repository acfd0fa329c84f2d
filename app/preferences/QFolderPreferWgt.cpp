#include "QFolderPreferWgt.h"

#include "FolderOpener.h"
#include "QInitCtrlStyle.h"
#include "QInitProject.h"
#include "QVXBaseButton.h"
#include "QVXLineEdit.h"
#include "QVXProjectPath.h"

#include <QFileDialog>
#include <QLabel>

namespace {

QString formatted(QString path)
{
    QVXProjectPath::formatPath(path);
    return path;
}

}  // namespace

QFolderPreferWgt::QFolderPreferWgt(QWidget *parent)
    : QBasePreferWgt(parent)
    , m_label(new QLabel(this))
    , m_edit(new QVXLineEdit(this))
    , m_change(new QVXBaseButton(this))
    , m_open(new QVXBaseButton(this))
{
    setMaximumHeight(100);
    InitCtrl();
    retranslateUi();
    InitOutPath();
}

void QFolderPreferWgt::InitCtrl()
{
    const QString images = QVXProjectPath::getResourcePath() + QLatin1String("/image/");
    addTitleLab(getTagName(), 14);
    QInitCtrlStyle::InitLabel(m_label, 13);
    QInitCtrlStyle::InitLineEdit(m_edit, 215, 22);
    m_edit->setReadOnly(true);
    m_edit->setBackgroundImage(images + QLatin1String("Menu/edit_path.png"));
    m_change->setButtonImage(images + QLatin1String("Menu/btn_selFolder.png"), true);
    m_open->setButtonImage(images + QLatin1String("Toolbar/btn_open.png"), true);
    connect(m_change, &QVXBaseButton::clicked, this, &QFolderPreferWgt::OnChangePath);
    connect(m_open, &QVXBaseButton::clicked, this, &QFolderPreferWgt::OnOpenLocationDir);
}

void QFolderPreferWgt::InitOutPath()
{
    SetOutPath(QInitProject::getOutputPath());
}

void QFolderPreferWgt::retranslateUi()
{
    QInitCtrlStyle::InitLabelSize(m_label, 120, tr("File Location:"), Qt::ElideMiddle);
    m_open->setToolTip(tr("Open"));
}

void QFolderPreferWgt::resetControlLocation()
{
    QBasePreferWgt::resetControlLocation();
    m_label->move(55, titleLab()->geometry().bottom() + 25);
    placeAfter(m_label, m_edit);
    placeAfter(m_edit, m_change, 0);  // covers the field's right edge
    placeAfter(m_change, m_open, 15);
}

void QFolderPreferWgt::SetOutPath(QString path)
{
    m_path = formatted(path);
    m_edit->setText(m_path);
    m_edit->setCursorPosition(0);  // the start of a long path is seen
}

void QFolderPreferWgt::OnChangePath()
{
    const QString path = formatted(
        QFileDialog::getExistingDirectory(this, tr("Save to"), m_path, QFileDialog::ShowDirsOnly));
    if (!path.isEmpty() && isWritableDir(path))
        SetOutPath(path);
}

void QFolderPreferWgt::OnOpenLocationDir()
{
    FolderOpener::open(this, m_path);
}

void QFolderPreferWgt::saveSetting()
{
    if (formatted(QInitProject::getOutputPath()) == m_path)
        return;
    QInitProject::setOutputPath(m_path);
    emit emitPathChange();
}

void QFolderPreferWgt::resetDefault()
{
    SetOutPath(QInitProject::defaultOutputPath());
}
