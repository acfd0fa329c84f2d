#pragma once

#include "QBasePreferWgt.h"

class QVXBaseButton;
class QVXCheckBox;
class QVXComboBox;

/// Updates, closing, language and reminders. The language is only stored and its row hidden: the
/// program has no translations yet.
class GeneralWidget : public QBasePreferWgt
{
    Q_OBJECT

public:
    explicit GeneralWidget(QWidget *parent = nullptr);

    void retranslateUi() override;
    void saveSetting() override;
    QString getTagName() const override { return tr("General"); }
    int getWgtHeight() const override { return 160; }
    void resetDefault() override;

    /// Whether another language is chosen than the stored one.
    bool getChangeLanguage() const;

    /// Brings all questions back that the user has switched off.
    static void ResetConfig();

signals:
    void sendUpdate(bool automatic);
    /// The translation file of the language just chosen.
    void sendLanguageName(const QString &file);
    /// The stored language changed.
    void emitLangugeChangeSet(bool bChange);

public slots:
    void OnBtnReset() { m_resetReminders = true; }
    void languageChange(int index);

private:
    void InitBtn();
    void InitCtrl();
    void InitLanguage();

    QLabel *m_languageLabel;
    QLabel *m_updateLabel;
    QLabel *m_closeLabel;
    QLabel *m_resetLabel;
    QVXComboBox *m_language;
    QVXCheckBox *m_update;
    QVXComboBox *m_close;
    QVXBaseButton *m_reset;

    // As stored when the page was made.
    int m_storedLanguage = 0;
    bool m_storedUpdate = false;
    bool m_storedExit = false;

    bool m_resetReminders = false;
};
