#include "QInitCtrlStyle.h"

#include "PlainText.h"
#include "ProductColors.h"
#include "ProductInfo.h"
#include "QBaseDrawWidget.h"
#include "QComboBoxItemDelegate.h"
#include "QVXBaseButton.h"
#include "QVXCheckBox.h"
#include "QVXComboBox.h"
#include "QVXDoubleSpinBox.h"
#include "QVXInitStyleManager.h"
#include "QVXLineEdit.h"
#include "QVXMenu.h"
#include "QVXProjectPath.h"
#include "QVXRadioButton.h"
#include "QVXSDComboBox.h"
#include "QVXScrollBar.h"
#include "QVXSpinBox.h"

#include <QAbstractItemView>
#include <QFontMetrics>
#include <QGroupBox>
#include <QLabel>
#include <QTextEdit>

#include <algorithm>
#include <utility>

namespace {

const QColor kHandleGrey(204, 204, 204);

constexpr Qt::Alignment kLeftCentred = Qt::AlignLeft | Qt::AlignVCenter;
constexpr int kDropArrowWidth = 18;

QString picture(const char *name)
{
    return QVXProjectPath::getResourcePath() + QLatin1String("/image/common/") +
           QLatin1String(name);
}

/// Null for null and for another kind of control.
template <class Control>
Control *as(void *widget)
{
    return qobject_cast<Control *>(static_cast<QWidget *>(widget));
}

/// The drawn side of a window, which lies behind its Qt base.
QBaseDrawWidget *drawnSide(void *window)
{
    return dynamic_cast<QBaseDrawWidget *>(static_cast<QWidget *>(window));
}

QFont productFont(QFont font, int pixelSize)
{
    font.setFamily(QStringLiteral("helvetica neue"));
    font.setPixelSize(pixelSize);
    return font;
}

void initBackground(void *window, const char *image)
{
    if (QBaseDrawWidget *drawn = drawnSide(window)) {
        drawn->setBackgroundImage(picture(image), true);
        InitDlg(window);
    }
}

/// Frame and title of every dialog window.
void initWindow(QWidget *widget, QBaseDrawWidget *drawn, bool translucent)
{
    widget->setAttribute(Qt::WA_TranslucentBackground, translucent);
    widget->setWindowFlags(Qt::Dialog | Qt::FramelessWindowHint);
    drawn->setTitleRect(QRect(0, 1, 0, 0));
    drawn->setAlignment(Qt::AlignCenter);
    QPalette palette = widget->palette();
    palette.setColor(QPalette::WindowText, ProductColors::kInk);
    widget->setPalette(palette);
    QInitCtrlStyle::InitFont(widget, 13);
}

template <class SpinBox>
void initSpinBoxLook(SpinBox *box, int width, int height)
{
    box->setBackgroundImage(picture("context.png"));
    box->setUpAndDownBtnImage(picture("btn_up.png"), picture("btn_down.png"), true);
    box->resize(width, height);
    QInitCtrlStyle::InitFont(box, 13);
    QInitCtrlStyle::InitPalette(box, QPalette::Text, ProductColors::kInk);
}

/// What all combo boxes have in common.
template <class ComboBox>
void initComboBoxLook(ComboBox *box, int width, int height, const QString &image)
{
    box->setBackgroundImage(image.isEmpty() ? picture("cmb_common.png") : image);
    box->resize(width, height);
    box->setTextColor(ProductColors::kInk, ProductColors::kInk, ProductColors::kInk,
                      ProductColors::kGrey);
    QInitCtrlStyle::InitPalette(box, QPalette::WindowText, ProductColors::kInk);
    box->setBtnMode(true);
    box->setItemBorder(1, ProductColors::kLightBlue);
    box->setItemBgColor(ProductColors::kWhite);
    box->setItemSelectedColor(ProductColors::kBlue);
}

template <class ComboBox>
void initDropArrow(ComboBox *box)
{
    box->setButtonImage(picture("btn_arrow.png"), true);
    box->setBtnMargins(box->width() - kDropArrowWidth, -1, 0, 0);
}

void initPopupScrollBar(QComboBox *box)
{
    if (!box->view())
        return;
    auto *bar = new QVXScrollBar;
    QInitCtrlStyle::InitVxScrollBar(bar, 2);
    box->view()->setVerticalScrollBar(bar);
}

/// Of the longest start of the text that fits: at least one character, and none cut in two.
/// Characters are measured together, since kerning makes them narrower, but never many more than
/// fit.
int fittingLength(const QFontMetrics &metrics, const QStringRef &text, int width)
{
    const auto whole = [&text](int length) {
        const bool isInPair = length < text.size() && text.at(length).isLowSurrogate();
        return std::min(length + isInPair, text.size());
    };
    const auto fits = [&](int length) {
        return metrics.horizontalAdvance(text.left(whole(length)).toString()) <= width;
    };
    int fitting = 1;
    int tooLong = 64;
    while (fitting < text.size() && fits(tooLong))
        fitting = std::exchange(tooLong, 2 * tooLong);
    while (fitting < text.size() && tooLong - fitting > 1) {
        const int middle = (fitting + tooLong) / 2;
        (fits(middle) ? fitting : tooLong) = middle;
    }
    return whole(fitting);
}

}  // namespace

void QInitCtrlStyle::InitProjectStyle()
{
    QVXInitStyleManager *styles = QVXInitStyleManager::getInstance();
    QVXProjectPalette palette = styles->projectPalette();
    palette.text = ProductColors::kInk;
    palette.disabledText = ProductColors::kGrey;
    palette.title = ProductColors::kInk;
    palette.highlight = ProductColors::kBlue;
    styles->setProjectPalette(palette);

    styles->setControlStyleFun(VX_UI::VXDialog, InitBg2, QStringLiteral("VXABOUT_DLG"));
    styles->setControlStyleFun(VX_UI::VXButton, InitVxCommonButton, QString());
    styles->setControlStyleFun(VX_UI::VXLineEdit, InitLineEdit, QString());
}

// Windows

void InitDlg(void *window)
{
    QBaseDrawWidget *drawn = drawnSide(window);
    if (!drawn)
        return;
    auto *widget = static_cast<QWidget *>(window);
    initWindow(widget, drawn, true);
    widget->setWindowTitle(ProductInfo::name());
    drawn->setMoveTopHeight(23);
    drawn->setStretchPolicy(0);
    const rectSize corner{58, 58};
    drawn->setGridViewInfo(corner, corner, corner, corner);
}

void QInitCtrlStyle::InitBg1(void *window)
{
    initBackground(window, "bg_1.png");
}

void QInitCtrlStyle::InitBg2(void *window)
{
    initBackground(window, "bg_2.png");
}

void QInitCtrlStyle::InitBg4(void *window)
{
    initBackground(window, "bg_3.png");
}

void QInitCtrlStyle::InitBg3(void *window)
{
    QBaseDrawWidget *drawn = drawnSide(window);
    if (!drawn)
        return;
    drawn->setBackgroundImage(
        QVXProjectPath::getResourcePath() + QLatin1String("/image/PlayerImage/play_dlg.png"), true);
    initWindow(static_cast<QWidget *>(window), drawn, false);
    drawn->setMoveTopHeight(22);
    drawn->setStretchWidth(2);
    const rectSize corner{50, 55};
    drawn->setGridViewInfo(corner, corner, corner, corner);
}

// Buttons

void QInitCtrlStyle::InitVxCommonButton(void *button)
{
    InitVXButton(button, 80, 25);
}

void QInitCtrlStyle::InitVXButton(void *button, int width, int height)
{
    if (auto *control = as<QVXBaseButton>(button)) {
        control->setButtonImage(picture("btn_common.png"), true);
        control->setTextColor(ProductColors::kInk, ProductColors::kInk, ProductColors::kInk,
                              ProductColors::kGrey);
        control->resize(width, height);
        InitFont(control, 13);
    }
}

void QInitCtrlStyle::InitVXButton1(void *button, int width, int height)
{
    if (auto *control = as<QVXBaseButton>(button)) {
        control->setButtonImage(picture("btn_common1.png"), true);
        control->setTextColor(ProductColors::kWhite, ProductColors::kWhite, ProductColors::kWhite,
                              ProductColors::kWhite);
        control->resize(width, height);
        InitFont(control, 13);
    }
}

void QInitCtrlStyle::InitTabBtn(void *button)
{
    if (auto *control = as<QVXBaseButton>(button)) {
        control->setButtonImage(picture("btn_tab.png"), true);
        control->setTextColor(ProductColors::kInk, ProductColors::kInk, ProductColors::kBlue,
                              ProductColors::kGrey);
        InitFont(control, 13);
        control->setCheckable(true);
    }
}

void QInitCtrlStyle::InitCheckBox(void *box)
{
    if (auto *control = as<QVXCheckBox>(box)) {
        control->setCheckImage(picture("btn_check.png"), picture("btn_uncheck.png"),
                               picture("btn_partially.png"), false);
        InitFont(control, 13);
        InitPalette(control, QPalette::WindowText, ProductColors::kInk);
    }
}

void QInitCtrlStyle::InitRadio(void *button)
{
    if (auto *control = as<QVXRadioButton>(button)) {
        control->setCheckImage(picture("Edit_selections_yes.png"),
                               picture("Edit_selections_no.png"), false, false);
        InitFont(control, 13);
        InitPalette(control, QPalette::WindowText, ProductColors::kInk);
    }
}

// Fields

void QInitCtrlStyle::InitLineEdit(void *edit)
{
    InitLineEdit(edit, 150, 20);
}

void QInitCtrlStyle::InitLineEdit(void *edit, int width, int height)
{
    if (auto *control = as<QVXLineEdit>(edit)) {
        control->setBackgroundImage(picture("context.png"));
        control->resize(width, height);
        InitFont(control, 12);
        InitPalette(control, QPalette::Text, ProductColors::kInk);
        QPalette palette = control->palette();
        palette.setColor(QPalette::Disabled, QPalette::Text, ProductColors::kGrey);
        control->setPalette(palette);
        control->setTextMargins(10, 0, 10, 0);  // the image brings others
    }
}

void QInitCtrlStyle::InitTextEdit(QTextEdit *edit)
{
    edit->setLineWrapMode(QTextEdit::NoWrap);
    edit->setAcceptRichText(false);
    edit->setTabChangesFocus(true);
    const auto scrollBar = [](Qt::Orientation orientation) {
        auto *bar = new QVXScrollBar(orientation);
        InitVxScrollBar(bar, 2);
        return bar;
    };
    edit->setVerticalScrollBar(scrollBar(Qt::Vertical));
    edit->setHorizontalScrollBar(scrollBar(Qt::Horizontal));
}

void QInitCtrlStyle::InitSpinBox(void *box, int width, int height)
{
    if (auto *control = as<QVXSpinBox>(box)) {
        initSpinBoxLook(control, width, height);
        control->setDrawTextMargins(5, 0, 19, 1);
    }
}

void QInitCtrlStyle::InitDVXSpinBox(void *box)
{
    if (auto *control = as<QVXDoubleSpinBox>(box)) {
        initSpinBoxLook(control, 60, 22);
        control->setSingleStep(0.1);
        control->setTextMargins(8, 0, 8, 0);
        control->setWheelEnablePolicy(QVXBaseRectImageDraw::WheelWithFocus);
        control->setFocusPolicy(Qt::StrongFocus);
    }
}

// Lists and menus

void QInitCtrlStyle::InitSDVXCombox(QVXSDComboBox *box, int width, int height, const QString &image)
{
    if (!box)
        return;
    initComboBoxLook(box, width, height, image);
    initDropArrow(box);
    InitFont(box, 12);
    InitFont(box->view(), 12);
    box->setDrawTextMargins(5, 3, 19, 1);
    box->QVXBaseRectImageDraw::setAlignment(kLeftCentred);
    box->setWheelEnablePolicy(QVXBaseRectImageDraw::WheelWithFocus);
    box->setItemTextColor(ProductColors::kInk, ProductColors::kWhite);
    box->setItemHeight(22);
    box->setItemTextMargins(5, 0, 8, 0);
    box->comboBoxItemDelegate()->setAlignment(kLeftCentred);
    box->comboBoxItemDelegate()->setItemHoverColor(ProductColors::kBlue);
    box->setMaxVisibleItems(20);
    initPopupScrollBar(box);
}

void QInitCtrlStyle::InitVXCombox1(void *box, int width, int height, const QString &image)
{
    auto *control = as<QVXComboBox>(box);
    if (!control)
        return;
    QFont itemFont = control->font();
    itemFont.setPixelSize(13);
    initComboBoxLook(control, width, height, image);
    initDropArrow(control);
    InitFont(control, 13);
    control->setDrawTextMargins(8, 0, 20, 1);
    control->setItemFont(itemFont);
    control->setItemTextColor(ProductColors::kInk, ProductColors::kWhite, ProductColors::kWhite,
                              ProductColors::kInk);
    control->setItemHeight(22);
    control->setItemAlignment(kLeftCentred);
    control->setItemTextMargins(8, 0, 8, 0);
    control->setPopupOffestPoint(QPoint(-3, 0));
    initPopupScrollBar(control);
}

void QInitCtrlStyle::InitVXCombox2(void *box, int width, int height)
{
    auto *control = as<QVXComboBox>(box);
    if (!control)
        return;
    QFont itemFont = control->font();
    itemFont.setPixelSize(13);
    initComboBoxLook(control, width, height, QString());
    InitFont(control, 13);
    control->setItemFont(itemFont);
    control->setItemTextColor(ProductColors::kInk);
    control->setItemHeight(24);
    control->setMaxVisibleItems(20);
}

void QInitCtrlStyle::InitVxMenu(void *menu)
{
    auto *control = as<QVXMenu>(menu);
    if (!control)
        return;
    control->setRadioImage(picture("menu_check.png"));
    control->setCheckStateImage(picture("menu_check.png"), picture("menu_uncheck.png"));
    control->setFrameWidth(1);
    control->setFrameColor(ProductColors::kLightBlue);
    control->setAreaColor(ProductColors::kWhite);
    control->setSeparatorColor(ProductColors::kLightBlue);
    control->setItemHeight(20);
    control->setItemColor(ProductColors::kWhite);
    control->setItemTextColor(ProductColors::kInk);
    control->setItemSelectColor(ProductColors::kBlue);
    control->setItemTextSelectColor(ProductColors::kWhite);
    control->setItemEabledColor(ProductColors::kWhite);
    control->setItemTextEabledColor(ProductColors::kGrey);
}

void QInitCtrlStyle::InitVxScrollBar(void *bar, int inset)
{
    auto *control = as<QVXScrollBar>(bar);
    if (!control)
        return;
    QVXScrollBarStyleAttribute attribute;
    attribute.grooveColor = ProductColors::kWhite;
    attribute.expandedGrooveColor = ProductColors::kWhite;
    attribute.lineButtonColor = ProductColors::kWhite;
    attribute.handleColor = kHandleGrey;
    attribute.handlePressedColor = kHandleGrey;
    attribute.handleHoverColor = kHandleGrey;
    attribute.alwaysExpanded = true;
    attribute.handleInset = inset;
    control->setStyleAttribute(attribute);
}

// Labels and groups

void QInitCtrlStyle::InitGroup(void *box)
{
    if (auto *control = as<QGroupBox>(box)) {
        InitFont(control, 12);
        InitPalette(control, QPalette::WindowText, ProductColors::kInk);
        control->setStyleSheet(
            QStringLiteral("QGroupBox{border:1px solid %1; border-radius:5px;margin-top:2ex;}"
                           "QGroupBox::title {color: %2;subcontrol-origin: margin;"
                           "subcontrol-position: top left;left:%3px;padding:0px;}")
                .arg(ProductColors::kLightBlue.name(), ProductColors::kInk.name())
                .arg(5));
    }
}

void QInitCtrlStyle::InitLabel(void *label, int pixelSize)
{
    if (auto *control = as<QLabel>(label)) {
        InitFont(control, pixelSize);
        InitPalette(control, QPalette::WindowText, ProductColors::kInk);
        control->show();
    }
}

void QInitCtrlStyle::InitLabel1(void *label, int pixelSize)
{
    if (auto *control = as<QLabel>(label)) {
        InitFont(control, pixelSize);
        QPalette palette = control->palette();
        palette.setColor(QPalette::WindowText, ProductColors::kWhite);
        control->setPalette(palette);
    }
}

void QInitCtrlStyle::InitFont(void *widget, int pixelSize)
{
    if (auto *control = static_cast<QWidget *>(widget))
        control->setFont(productFont(control->font(), pixelSize));
}

void QInitCtrlStyle::InitPalette(void *widget, QPalette::ColorRole role, const QColor &color)
{
    if (auto *control = static_cast<QWidget *>(widget)) {
        QPalette palette = control->palette();
        palette.setColor(role, color);
        palette.setColor(QPalette::Disabled, QPalette::WindowText, ProductColors::kGrey);
        control->setPalette(palette);
    }
}

// Texts

QString QInitCtrlStyle::ProcessingText(const QFontMetrics &metrics, const QString &text, int width)
{
    QStringList lines;
    int start = 0;
    do {
        lines.append(text.mid(start, fittingLength(metrics, text.midRef(start), width)));
        start += lines.last().size();
    } while (start < text.size());
    return lines.join(QLatin1Char('\n'));
}

QString QInitCtrlStyle::InitStringLen(const QString &text, int width, Qt::TextElideMode mode,
                                      int pixelSize)
{
    QFont font;
    font.setPixelSize(pixelSize);
    const QFontMetrics metrics(font);
    return metrics.horizontalAdvance(text) > width ? metrics.elidedText(text, mode, width) : text;
}

QString InitStringLen(const QString &text, int width, Qt::TextElideMode mode, int pixelSize)
{
    return QInitCtrlStyle::InitStringLen(text, width, mode, pixelSize);
}

namespace {

/// What fits of the text. The whole one becomes the tool tip.
QString elided(QWidget *control, int width, const QString &text, Qt::TextElideMode mode)
{
    const QFontMetrics metrics = control->fontMetrics();
    const int needed = metrics.horizontalAdvance(text);
    control->setToolTip(needed < width ? QString() : PlainText::inToolTip(text));
    // Qt elides by fractions of a pixel, also a text of just this width.
    return needed > width ? metrics.elidedText(text, mode, width) : text;
}

}  // namespace

void QInitCtrlStyle::InitBtnTextSize(void *button, int width, const QString &text,
                                     Qt::TextElideMode mode)
{
    if (auto *control = as<QAbstractButton>(button))
        control->setText(PlainText::onButton(elided(control, width, text, mode)));
}

void QInitCtrlStyle::InitLabelSize(QLabel *label, int width, const QString &text,
                                   Qt::TextElideMode mode)
{
    if (label) {
        label->setTextFormat(Qt::PlainText);
        label->setText(elided(label, width, text, mode));
        label->adjustSize();
    }
}

void QInitCtrlStyle::InitBtnSize(void *button, int minWidth, int extra)
{
    if (auto *control = as<QAbstractButton>(button)) {
        const int text = control->fontMetrics().horizontalAdvance(control->text());
        control->resize(std::max(text + extra, minWidth), control->height());
    }
}
