#pragma once

#include "QVXStandardDialog.h"
#include "Ui_QPreferencesDlg.h"

#include <QList>

class QBasePreferWgt;
class QPreferBtn;

/// The preferences: pages one below the other. Only OK stores what they show.
class QPreferencesDlg : public QVXStandardDialog, private Ui::QPreferencesDlg
{
    Q_OBJECT

public:
    explicit QPreferencesDlg(QWidget *parent = nullptr);

    /// Below the former pages; the dialog owns it from now on. Null is ignored. The flag has no
    /// effect.
    void addPreferWgt(QBasePreferWgt *page, bool flag);
    /// Above the pages. With such buttons only the page of the chosen one is seen.
    void addPreferBtn(QPreferBtn *button);

    /// Whether the user has set everything back to the defaults.
    bool isResetAll() const { return m_resetAll; }

    void retranslateUi();
    void resetControlLocation() override;

public slots:
    void OnBtnOk();
    void OnBtnResetAll();
    /// For the button that sent the signal.
    void OnPreferBtn();
    void OnSelectBtn(int nIndex);
    /// Loads nothing: the choice of a language is only stored.
    void setLanguge(QString /*qmFile*/) {}

signals:
    // Never emitted: the general page has signals of its own for these.
    void emitAutoUpdate(bool bUpdate);
    void emitLangugeChangeSet(bool bChange);

protected:
    void paintEvent(QPaintEvent *event) override;
    void closeEvent(QCloseEvent *) override {}

private:
    void Init();
    void InitPages();
    void InitBtn();

    QVXBaseButton *m_reset = nullptr;

    QList<QBasePreferWgt *> m_pages;
    QList<QPreferBtn *> m_pageButtons;
    QPreferBtn *m_currentButton = nullptr;
    bool m_resetAll = false;
};
