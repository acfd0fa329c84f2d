#pragma once

#include "QBasePreferWgt.h"

class QVXBaseButton;
class QVXLineEdit;

/// The folder for exported files.
class QFolderPreferWgt : public QBasePreferWgt
{
    Q_OBJECT

public:
    explicit QFolderPreferWgt(QWidget *parent = nullptr);

    void retranslateUi() override;
    void saveSetting() override;
    QString getTagName() const override { return tr("Folders"); }
    int getWgtHeight() const override { return 90; }
    void resetDefault() override;
    void resetControlLocation() override;

    /// Shows a folder; `saveSetting` stores it.
    void SetOutPath(QString path);

signals:
    /// The stored folder changed.
    void emitPathChange();

public slots:
    /// Lets the user choose a folder. One that cannot be written to is not taken.
    void OnChangePath();
    void OnOpenLocationDir();

private:
    void InitCtrl();
    void InitOutPath();

    QLabel *m_label;
    QVXLineEdit *m_edit;
    QVXBaseButton *m_change;
    QVXBaseButton *m_open;
    QString m_path;
};
