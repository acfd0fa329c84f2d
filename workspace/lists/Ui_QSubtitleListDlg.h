#pragma once

class QDialog;
class QVXScrollAreaWgt;

/// The bare form of the list dialog: a scrolling column of rows. It belongs to the dialog, which
/// places it and gives it its look.
class Ui_QSubtitleListDlg
{
public:
    void setupUi(QDialog *dialog);

protected:
    QVXScrollAreaWgt *m_area = nullptr;
};

namespace Ui {
class QSubtitleListDlg : public Ui_QSubtitleListDlg
{
};
}  // namespace Ui
