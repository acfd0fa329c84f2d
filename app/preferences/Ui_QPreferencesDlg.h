#pragma once

class QDialog;
class QHBoxLayout;
class QScrollArea;
class QVBoxLayout;
class QVXBaseButton;

/// The bare form of the preferences: a row for page buttons above a scrolling column of pages, and
/// the two buttons that end the dialog. All of it belongs to the dialog, which gives it its look.
class Ui_QPreferencesDlg
{
public:
    void setupUi(QDialog *dialog);

protected:
    QHBoxLayout *m_buttonRow = nullptr;
    QScrollArea *m_scrollArea = nullptr;
    QVBoxLayout *m_pageLayout = nullptr;
    QVXBaseButton *m_ok = nullptr;
    QVXBaseButton *m_cancel = nullptr;
};

namespace Ui {
class QPreferencesDlg : public Ui_QPreferencesDlg
{
};
}  // namespace Ui
