#pragma once

#include "QVXStandardDialog.h"

#include <QList>

class QBasePreferWgt;
class QHBoxLayout;
class QPreferBtn;
class QScrollArea;
class QVBoxLayout;

/// The preferences: pages one below the other. Only OK stores what they show.
class QPreferencesDlg : public QVXStandardDialog
{
    Q_OBJECT

public:
    explicit QPreferencesDlg(QWidget *parent = nullptr);

    /// Below the former pages; the dialog owns it from now on. Null is ignored.
    void addPreferWgt(QBasePreferWgt *page);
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

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    void Init();
    void InitPages();
    void InitBtn();

    QHBoxLayout *m_buttonRow = nullptr;
    QScrollArea *m_scrollArea = nullptr;
    QVBoxLayout *m_pageLayout = nullptr;
    QVXBaseButton *m_cancel = nullptr;
    QVXBaseButton *m_ok = nullptr;
    QVXBaseButton *m_reset = nullptr;

    QList<QBasePreferWgt *> m_pages;
    QList<QPreferBtn *> m_pageButtons;
    QPreferBtn *m_currentButton = nullptr;
    bool m_resetAll = false;
};
