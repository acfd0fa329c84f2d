#include "Ui_QSubtitleListDlg.h"

#include "QVXScrollAreaWgt.h"

#include <QDialog>

void Ui_QSubtitleListDlg::setupUi(QDialog *dialog)
{
    dialog->resize(627, 343);
    m_area = new QVXScrollAreaWgt(dialog);
}
