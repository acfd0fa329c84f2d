#pragma once

#include "QVXStandardDialog.h"
#include "Ui_QSubtitleListDlg.h"

#include <vector>

class DisabledUntilCalm;
class QBaseSubtitleItemWgt;
class QVXCheckBox;

/// Popup with a row for each subtitle list of the video. It works on the registry directly and
/// closes when the user goes elsewhere.
class QSubtitleListDlg : public QVXStandardDialog, private Ui::QSubtitleListDlg
{
    Q_OBJECT

public:
    explicit QSubtitleListDlg(QWidget *parent = nullptr);

    /// Takes the row, below the others.
    void AddSubtitleItemWgt(QBaseSubtitleItemWgt *row);
    /// Scrolls to the row of a list.
    void setSliderPosition(int index);
    void clearWgtList() {}

    void resetControlLocation() override;

public slots:
    void OnSelectItem();
    void OnDeleteItem();
    void OnChangeItemName();
    void OnBtnWebsite();

signals:
    /// After every change of the lists; true when another one may be current now.
    void emitSubtitleItemOperat(bool bCurChange);
    /// A list was deleted, others are left.
    void emitSubtitleDelete();
    /// To the rows: end renaming.
    void emitChangeNameFinish();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    bool event(QEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void Init();
    void InitArea();
    int indexOfSender() const;
    void deleteList(int index);
    bool isDeletionConfirmed(int index);
    void awaitKeyboard(bool isAwaited);
    void takeKeyboardBack(const QWindow *owner);
    void leave();

    QVXBaseButton *m_website;
    QVXCheckBox *m_keepAll;
    std::vector<QBaseSubtitleItemWgt *> m_rows;
    DisabledUntilCalm *m_rowsAfterDeletion;  // another is under the mouse then
    bool m_isDeleting = false;               // other dialogs take the keyboard, but the popup stays
    bool m_isKeyboardAwaited = false;
};
