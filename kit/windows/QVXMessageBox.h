#pragma once

#include "QVXDialog.h"
#include "QVXMessageBoxOption.h"

#include <vector>

class QVXBaseButton;

/// Modal box with a picture, a message and buttons. It finds its size and place when it is shown
/// first; a fixed size set before is kept.
class QVXMessageBox : public QVXDialog
{
    Q_OBJECT

public:
    enum Icon {
        NoIcon = 0,
        WarningIcon = 1,
        PlainIcon = 2,  // no picture either
        SuccessIcon = 3,
        ErrorIcon = 4,
        HelpIcon = 5,
    };

    /// Sum of these.
    using ButtonStyle = int;
    enum ButtonStyleFlag {
        OkButton = 1,
        CancelButton = 2,
        YesNoButtons = 4,
        FirstIsDefault = 8,
        /// No is the default, and Yes needs a `DeliberateAnswer`.
        YesLosesWork = 16,
    };

    /// What `exec` and `ShowMessage` return for the buttons of a style, and for any way to close
    /// the box without them.
    enum Result {
        OkResult = 0x400,
        YesResult = 0x4000,
        NoResult = 0x10000,
        CloseResult = 0x200000,
        CancelResult = 0x400000,
    };

    /// A box with the product name as title and no buttons but the one that closes it.
    explicit QVXMessageBox(QWidget *parent = nullptr);

    void setMessage(const QString &message);
    void setMessageIcon(Icon icon);
    /// A button to the right of the former ones; its click ends the box with `resultCode`. The
    /// default button stands out and answers Return.
    void addButton(const QString &text, int resultCode, bool isDefault);

    void reject() override;
    void setVisible(bool visible) override;

    /// Shows a message and waits for the answer. An empty title keeps the product name.
    static int ShowMessage(QWidget *parent, const QString &message, const QString &title, Icon icon,
                           ButtonStyle flags);

    /// Called for the options of every box made from now on; null for none.
    static void setOptionCallback(void (*callback)(QVXMessageBoxOption *));

    void resetControlLocation() override;

protected:
    virtual void drawIcon(QPainter &painter);
    virtual void drawMessage(QPainter &painter);
    /// The result of Escape, the close button and the window manager's close.
    virtual int closeResult() const { return CloseResult; }

    void paintEvent(QPaintEvent *event) override;

private:
    void initLook();
    void layOut();
    int messageLeft() const;
    /// Size of the message, wrapped at a width.
    QSize messageSize(int width) const;
    /// Top of something that stands in the middle between the bands.
    int centredTop(int height) const;

    QVXMessageBoxOption m_option;
    QString m_message;
    QImage m_icon;
    QVXBaseButton *m_closeButton;
    std::vector<QVXBaseButton *> m_buttons;
    bool m_laidOut = false;
};
