#pragma once

#include <QPalette>
#include <QString>

class QFontMetrics;
class QLabel;
class QTextEdit;
class QVXSDComboBox;

/// The look of every control of the program: pictures, fonts, colours and sizes. Whoever makes a
/// control calls its function directly afterwards. A `void *` is the address of the control's
/// QWidget; null, or another kind of control, is left as it is. GUI thread only.
class QInitCtrlStyle
{
public:
    /// Sets the product's colours and registers the functions that the kit looks up by name.
    static void InitProjectStyle();

    // Backgrounds of frameless windows. They resize the window, so fix its size afterwards.
    static void InitBg1(void *window);
    static void InitBg2(void *window);  // with a rule above the button band
    static void InitBg3(void *window);  // dark
    static void InitBg4(void *window);  // without a button band

    static void InitVxCommonButton(void *button);
    static void InitVXButton(void *button, int width, int height);
    /// The button that confirms a dialog.
    static void InitVXButton1(void *button, int width, int height);
    static void InitTabBtn(void *button);

    static void InitLineEdit(void *edit);
    static void InitLineEdit(void *edit, int width, int height);
    /// For plain text whose lines are not wrapped, with the program's scroll bars.
    static void InitTextEdit(QTextEdit *edit);
    static void InitSpinBox(void *box, int width, int height);
    static void InitDVXSpinBox(void *box);

    static void InitCheckBox(void *box);
    static void InitRadio(void *button);

    static void InitVxMenu(void *menu);
    /// `inset` is taken off both long sides of the handle.
    static void InitVxScrollBar(void *bar, int inset);

    /// `image` is the full path of another frame than the usual one.
    static void InitSDVXCombox(QVXSDComboBox *box, int width, int height,
                               const QString &image = QString());
    /// Call it before the items are added.
    static void InitVXCombox1(void *box, int width, int height, const QString &image = QString());
    static void InitVXCombox2(void *box, int width, int height);

    static void InitGroup(void *box);
    static void InitLabel(void *label, int pixelSize);
    static void InitLabel1(void *label, int pixelSize);  // white

    static void InitFont(void *widget, int pixelSize);
    /// The role in all colour groups. Disabled window text becomes grey whatever the role is.
    static void InitPalette(void *widget, QPalette::ColorRole role, const QColor &color);

    /// The text with line breaks, so that no line is wider than `width`.
    static QString ProcessingText(const QFontMetrics &metrics, const QString &text, int width);
    /// The text, elided when it is wider than `width` in the program's default font.
    static QString InitStringLen(const QString &text, int width, Qt::TextElideMode mode,
                                 int pixelSize);
    /// Shows the elided text; the whole one becomes the tool tip when it does not fit.
    static void InitBtnTextSize(void *button, int width, const QString &text,
                                Qt::TextElideMode mode);
    /// The same, and the label takes the size of its text.
    static void InitLabelSize(QLabel *label, int width, const QString &text,
                              Qt::TextElideMode mode);
    /// As wide as the text and `extra`, at least `minWidth`.
    static void InitBtnSize(void *button, int minWidth, int extra);
};

/// What the backgrounds 1, 2 and 4 share: a frameless window with a title and round corners.
void InitDlg(void *window);

QString InitStringLen(const QString &text, int width, Qt::TextElideMode mode, int pixelSize);
