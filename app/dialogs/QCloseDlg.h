#pragma once

#include "QVXStandardDialog.h"

class QVXCheckBox;
class QVXRadioButton;

/// Asks whether closing the main window ends the program or only minimises it. Neither is chosen
/// until the caller or the user does so.
class QCloseDlg : public QVXStandardDialog
{
    Q_OBJECT

public:
    explicit QCloseDlg(QWidget *parent = nullptr);

    /// Background and size.
    void Init();

    void setSelectCloseRadio(bool exit);
    /// Whether "Exit" is chosen.
    bool isCloseDlg() const;
    /// Whether the question is to be asked no more.
    bool isNoShowThisDlg() const;

    void resetControlLocation() override;

public slots:
    /// Chooses the button that sent the signal.
    void OnClickRadio();

private:
    void InitCtrl();

    QVXRadioButton *m_minimise;
    QVXRadioButton *m_exit;
    QVXCheckBox *m_noReminder;
    QVXBaseButton *m_ok;
};
