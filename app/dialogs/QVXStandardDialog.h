#pragma once

#include "QVXDialog.h"

class QVXBaseButton;

/// Base of the program's dialogs: a frameless window that can carry title buttons in its top left
/// corner. A subclass makes the buttons it wants and connects them; it places its controls in
/// `resetControlLocation`, after those of this class. Made on the stack of the slot that opens it.
class QVXStandardDialog : public QVXDialog
{
    Q_OBJECT

public:
    explicit QVXStandardDialog(QWidget *parent = nullptr);

    // `image` is the full path of a strip of four cells. A former button is replaced.

    virtual void addCloseBtn(QString image, bool show);
    /// Disabled, for the look only: a dialog is neither minimised nor maximised.
    virtual void addMinBtn(QString image, bool show);
    virtual void addMaxBtn(QString image, bool show);
    /// Does nothing: no dialog can be maximised, so none has anything to restore.
    virtual void addRestoreBtn(QString, bool) {}

    /// Whether the title buttons keep clear of the product's transparent margins.
    virtual void setTransDlg(bool transparent) { m_transparent = transparent; }
    /// Does nothing: the title buttons have the same places in all dialogs.
    void setBtnOffest(int, int) {}

    void resetControlLocation() override;

protected:
    /// The close button that dialogs usually have. It ends them as Escape does.
    void addClosingBtn();

    /// Null until added.
    QVXBaseButton *closeBtn() const { return m_closeBtn; }

private:
    void replaceButton(QVXBaseButton *&button, const QString &image, bool show);

    QVXBaseButton *m_closeBtn = nullptr;  // these are null until added
    QVXBaseButton *m_minBtn = nullptr;
    QVXBaseButton *m_maxBtn = nullptr;
    bool m_transparent = true;
};
