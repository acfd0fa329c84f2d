#include "QTailToolbarWgt.h"

#include "FolderOpener.h"
#include "ProductColors.h"
#include "QInitCtrlStyle.h"
#include "QInitProject.h"
#include "QSubtitleItemWgt.h"
#include "QSubtitleListDlg.h"
#include "QSubtitleListManager.h"
#include "QVXBaseButton.h"
#include "QVXLineEdit.h"
#include "QVXProjectPath.h"
#include "WorkspaceCommands.h"

#include <QDir>
#include <QFileDialog>
#include <QLabel>

namespace {

constexpr int kLabelWidth = 120;
constexpr int kListArrowWidth = 30;  // with the room before the text

QSubtitleListManager *registry()
{
    return QSubtitleListManager::getSubtitleListManagerObject(nullptr);
}

}  // namespace

QTailToolbarWgt::QTailToolbarWgt(WorkspaceCommands *parent)
    : QVXWidget(parent)
    , m_workspace(parent)
    , m_changeFolder(new QVXBaseButton(this))
    , m_openFolder(new QVXBaseButton(this))
    , m_path(new QVXLineEdit(this))
    , m_pathLabel(new QLabel(this))
    , m_list(new QVXBaseButton(this))
    , m_listLabel(new QLabel(this))
    , m_export(new QVXBaseButton(this))
{
    setBackgrounColor(ProductColors::kBar);
    initLook();
    InitCtrl();
    retranslateUi();
    InitPath();
}

void QTailToolbarWgt::initLook()
{
    for (QLabel *label : {m_pathLabel, m_listLabel})
        QInitCtrlStyle::InitLabel(label, 14);

    // The pictures give the buttons their size.
    const QString folder = QVXProjectPath::getResourcePath("image/Toolbar/");
    m_changeFolder->setButtonImage(folder + "btn_selFolder.png", true);
    m_openFolder->setButtonImage(folder + "btn_open.png", true);
    QInitCtrlStyle::InitVXButton(m_list, 160, 25);
    m_list->setButtonImage(folder + "btn_list.png", true);
    m_list->setAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    m_list->setTextRect({10, 0, 0, 0});
    QInitCtrlStyle::InitVXButton(m_export, 110, 34);
    m_export->setButtonImage(folder + "btn_export.png", true);
    const QColor white = ProductColors::kWhite;
    m_export->setTextColor(white, white, white, white);
    QInitCtrlStyle::InitFont(m_export, 14);

    QInitCtrlStyle::InitLineEdit(m_path, 217, 22);
    m_path->setBackgroundImage(folder + "edit_path.png");
    QInitCtrlStyle::InitPalette(m_path, QPalette::WindowText, ProductColors::kInk);
    m_path->setReadOnly(true);
    m_path->setTextMargins(10, 0, 10, 0);
}

void QTailToolbarWgt::InitCtrl()
{
    m_export->setEnabled(false);
    showListName(false);

    connect(m_changeFolder, &QVXBaseButton::clicked, this, &QTailToolbarWgt::OnChangePath);
    connect(m_openFolder, &QVXBaseButton::clicked, this, &QTailToolbarWgt::OnOpenLocationDir);
    connect(registry(), &QSubtitleListManager::emitHaveSubtitleList, this,
            &QTailToolbarWgt::OnHaveSubtitleShow);
    connect(registry(), &QSubtitleListManager::emitSelectSubtitleList, this,
            &QTailToolbarWgt::OnHaveSelectSubtitleShow);
    // In this order: the popup shows the lists as they are after the last edit.
    connect(m_list, &QVXBaseButton::clicked, m_workspace,
            &WorkspaceCommands::OnSaveTmpSubtitleList);
    connect(m_list, &QVXBaseButton::clicked, this, &QTailToolbarWgt::OnSubtitleList);
    connect(this, &QTailToolbarWgt::emitSubtitleOperat, m_workspace,
            &WorkspaceCommands::OnSubtitleListOperat);
    connect(m_export, &QVXBaseButton::clicked, m_workspace,
            &WorkspaceCommands::OnActExportSubtitleFile);
}

void QTailToolbarWgt::retranslateUi()
{
    QInitCtrlStyle::InitLabelSize(m_pathLabel, kLabelWidth, tr("File Location:"), Qt::ElideMiddle);
    QInitCtrlStyle::InitLabelSize(m_listLabel, kLabelWidth, tr("Subtitle List:"), Qt::ElideMiddle);
    m_openFolder->setToolTip(tr("Open"));
    m_export->setText(tr("Export"));
}

// Output folder

void QTailToolbarWgt::InitPath()
{
    SetOutPath(QInitProject::getOutputPath());
}

void QTailToolbarWgt::SetOutPath(QString path)
{
    QVXProjectPath::formatPath(path);
    m_path->setText(path);
    m_path->setCursorPosition(0);
    m_outPath = path;
    QDir().mkpath(path);  // an export that cannot write there says so
    QInitProject::setOutputPath(path);
}

void QTailToolbarWgt::OnChangePath()
{
    const QString path = QFileDialog::getExistingDirectory(this, tr("Save to"), m_outPath,
                                                           QFileDialog::ShowDirsOnly);
    if (!path.isEmpty())
        SetOutPath(path);
}

void QTailToolbarWgt::OnOpenLocationDir()
{
    FolderOpener::open(this, m_path->text());
}

// Subtitle lists

void QTailToolbarWgt::setListBtnText(QString text)
{
    QInitCtrlStyle::InitBtnTextSize(m_list, m_list->width() - kListArrowWidth, text,
                                    Qt::ElideMiddle);
}

void QTailToolbarWgt::showListName(bool wanted)
{
    const QSubtitleInfoList *current = registry()->getCurItem();
    setListBtnText(wanted && current ? current->getName() : tr("No subtitle"));
}

void QTailToolbarWgt::OnHaveSubtitleShow(bool bHave)
{
    showListName(bHave);
}

void QTailToolbarWgt::OnHaveSelectSubtitleShow(bool bSelected)
{
    showListName(bSelected);
    const bool canExport =
        bSelected || (QSubtitleListManager::IsKeepAllSubtitle && registry()->GetItemCount() > 0);
    m_export->setEnabled(canExport);
    emit emitCanExportFile(canExport);
}

void QTailToolbarWgt::OnSubtitleListOperat(bool bCurChange)
{
    showListName(true);
    emit emitSubtitleOperat(bCurChange);
}

void QTailToolbarWgt::OnSubtitleList()
{
    delete m_listDialog;
    m_listDialog = new QSubtitleListDlg(this);
    const QSubtitleInfoList *current = registry()->getCurItem();
    for (int index = 0; index < registry()->GetItemCount(); ++index) {
        const QSubtitleInfoList *list = registry()->GetItem(index);
        if (!list)
            continue;
        auto *row = new QSubtitleItemWgt(this);
        row->setSelected(list == current);
        row->setName(list->getName());
        row->setIndex(list->getIndex());
        m_listDialog->AddSubtitleItemWgt(row);
    }
    connect(m_listDialog, &QSubtitleListDlg::emitSubtitleItemOperat, this,
            &QTailToolbarWgt::OnSubtitleListOperat);
    connect(m_listDialog, &QSubtitleListDlg::emitSubtitleDelete, this,
            &QTailToolbarWgt::OnSubtitleListDelete);
    showListName(true);
    placeListDialog();
    m_listDialog->show();
    if (current)
        m_listDialog->setSliderPosition(current->getIndex());
}

void QTailToolbarWgt::OnSubtitleListDelete()
{
    if (m_listDialog)
        placeListDialog();
}

void QTailToolbarWgt::placeListDialog()
{
    m_listDialog->move(m_list->mapToGlobal({0, -m_listDialog->height()}));
}

void QTailToolbarWgt::resetControlLocation()
{
    const auto place = [this](QWidget *control, int left) {
        control->move(left, height() / 2 - control->height() / 2);
    };
    place(m_export, width() - 20 - m_export->width());
    place(m_listLabel, 19);
    place(m_list, m_listLabel->x() + m_listLabel->width() + 7);

    // The field and its button stand in the middle as one group.
    m_path->resize(width() < 1090 ? 217 : width() / 5, 22);
    place(m_path, width() / 2 - m_path->width() / 2 - m_changeFolder->width() / 2 + 6);
    place(m_changeFolder, m_path->x() + m_path->width() - 1);
    place(m_openFolder, m_changeFolder->x() + m_changeFolder->width() + 14);
    place(m_pathLabel, m_path->x() - 6 - m_pathLabel->width());
}
