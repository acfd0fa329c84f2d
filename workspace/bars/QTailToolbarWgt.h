#pragma once

#include "QVXWidget.h"

class QLabel;
class QSubtitleListDlg;
class QVXBaseButton;
class QVXLineEdit;
class WorkspaceCommands;

/// Toolbar at the bottom of the workspace: the current subtitle list, the folder for exported
/// files and the export. Lists are managed in a popup above their button.
class QTailToolbarWgt : public QVXWidget
{
    Q_OBJECT

public:
    explicit QTailToolbarWgt(WorkspaceCommands *parent);

    /// Makes the folder when it is missing and stores it in the settings.
    void SetOutPath(QString path);

    void retranslateUi();
    void resetControlLocation() override;

public slots:
    /// Takes the folder from the settings.
    void InitPath();
    void OnChangePath();
    void OnOpenLocationDir();

    void OnHaveSubtitleShow(bool bHave);
    void OnHaveSelectSubtitleShow(bool bSelected);
    void OnSubtitleList();
    void OnSubtitleListOperat(bool bCurChange);
    void OnSubtitleListDelete();
    void setListBtnText(QString text);

signals:
    /// A list was chosen, renamed or deleted; true when another one may be current now.
    void emitSubtitleOperat(bool bCurChange);
    void emitCanExportFile(bool bCan);

private:
    void InitCtrl();
    void initLook();
    void showListName(bool wanted);
    void placeListDialog();

    WorkspaceCommands *m_workspace;
    QVXBaseButton *m_changeFolder;
    QVXBaseButton *m_openFolder;
    QVXLineEdit *m_path;
    QLabel *m_pathLabel;
    QVXBaseButton *m_list;
    QLabel *m_listLabel;
    QVXBaseButton *m_export;
    QSubtitleListDlg *m_listDialog = nullptr;  // child; made anew each time it opens
    QString m_outPath;
};
