#include "QSubtitleProEditorView.h"

#include "FontFamilies.h"
#include "PlaceBeside.h"
#include "ProductColors.h"
#include "QComboBoxEx.h"
#include "QInitCtrlStyle.h"
#include "QVXBaseSlider.h"
#include "QVXColorButtonEx.h"
#include "QVXDateTimeEdit.h"
#include "QVXDoubleSpinBox.h"
#include "QVXProjectPath.h"
#include "QVXTextEdit.h"

#include <QApplication>
#include <QButtonGroup>
#include <QFontDatabase>
#include <QIntValidator>
#include <QLabel>
#include <QLineEdit>
#include <QMouseEvent>

namespace {

constexpr int kMargin = 20;
constexpr int kFirstControl = 100;  // x, right of the labels
constexpr int kFirstSlider = 96;    // their bars begin inset

QString picture(const char *name)
{
    return QVXProjectPath::getResourcePath(QLatin1String("/image/") + QLatin1String(name));
}

template <class Control>
void setTextColors(Control *control)
{
    QPalette palette = control->palette();
    palette.setColor(QPalette::Text, ProductColors::kInk);
    palette.setColor(QPalette::Disabled, QPalette::Text, ProductColors::kGrey);
    control->setPalette(palette);
}

void initSwatch(QVXColorButtonEx *button)
{
    button->setButtonImage(picture("image/context.png"), true);
    button->resize(22, 22);
}

void initStyleButton(QVXBaseButton *button, const char *name)
{
    button->setButtonImage(picture(name), true);
    button->setCheckable(true);
}

void initPercent(QVXBaseSlider *slider, int width, QVXDoubleSpinBox *spin)
{
    slider->setTopImage(picture("common/slider_top.png"));
    slider->setBottomImage(picture("common/slider_bottom.png"));
    slider->setBtnImage(picture("common/slider_btn.png"));
    slider->resize(width, 16);
    slider->setOffset(5, 10);
    slider->setFormat(QString());
    slider->setRange(0, 100);

    QInitCtrlStyle::InitDVXSpinBox(spin);
    spin->setRange(0, 100);
    spin->setSingleStep(1);
    spin->setDecimals(0);
    spin->setTextMargins(5, 0, 0, 0);
    setTextColors(spin);
}

/// A field that is left with a number out of range shows the former one again.
class NumberValidator : public QIntValidator
{
public:
    NumberValidator(int minimum, int maximum, std::function<QString()> former, QObject *parent)
        : QIntValidator(minimum, maximum, parent)
        , m_former(std::move(former))
    {
    }

    void fixup(QString &input) const override { input = m_former(); }

private:
    std::function<QString()> m_former;
};

int right(const QWidget *widget)
{
    return widget->geometry().right();
}

int bottom(const QWidget *widget)
{
    return widget->geometry().bottom();
}

void placeLabel(QLabel *label, const QWidget *neighbour)
{
    label->adjustSize();
    placeBeside(neighbour, label, kMargin);
}

}  // namespace

QSubtitleProEditorView::QSubtitleProEditorView(QWidget *parent)
    : QVXWidget(parent)
    , m_lblDuration(new QLabel(this))
    , m_startTimeEdit(new QVXDateTimeEdit(this))
    , m_lblTilde(new QLabel(QStringLiteral("~"), this))
    , m_endTimeEdit(new QVXDateTimeEdit(this))
    , m_textEdit(new QVXTextEdit(this))
    , m_lblFont(new QLabel(this))
    , m_fontColorBtn(new QVXColorButtonEx(this))
    , m_fontFamilyCmb(new QComboBoxEx(this))
    , m_fontSizeCmb(new QComboBoxEx(this))
    , m_boldBtn(new QVXBaseButton(this))
    , m_italicBtn(new QVXBaseButton(this))
    , m_underlineBtn(new QVXBaseButton(this))
    , m_lblOutline(new QLabel(this))
    , m_outlineColorBtn(new QVXColorButtonEx(this))
    , m_outlineSizeCmb(new QComboBoxEx(this))
    , m_lblFontOpacity(new QLabel(this))
    , m_fontAlphaSlider(new QVXBaseSlider(this))
    , m_fontAlphaSpin(new QVXDoubleSpinBox(this))
    , m_lblBackground(new QLabel(this))
    , m_bgColorBtn(new QVXColorButtonEx(this))
    , m_lblBgOpacity(new QLabel(this))
    , m_bgAlphaSlider(new QVXBaseSlider(this))
    , m_bgAlphaSpin(new QVXDoubleSpinBox(this))
    , m_lblPosition(new QLabel(this))
    , m_positionWgt(new QVXWidget(this))
    , m_positionGroup(new QButtonGroup(this))
    , m_marginSlider(new QVXBaseSlider(this))
    , m_marginSpin(new QVXDoubleSpinBox(this))
{
    setBackgrounColor(Qt::white);
    setFocusPolicy(Qt::StrongFocus);
    for (QLabel *label : {m_lblDuration, m_lblTilde, m_lblFont, m_lblOutline, m_lblFontOpacity,
                          m_lblBackground, m_lblBgOpacity, m_lblPosition}) {
        QInitCtrlStyle::InitLabel(label, 13);
    }
    InitTimeEdits();
    InitTextEdit();
    InitFontControls();
    InitOutlineControls();
    InitBackgroundControls();
    InitPositionControls();
    retranslateUi();
    InitConnections();
}

QSubtitleProEditorView::~QSubtitleProEditorView()
{
    // The controls go after this, and the one with the focus still tells that it is left.
    for (const QWidget *control : findChildren<QWidget *>())
        control->disconnect(this);
    qApp->disconnect(this);
}

void QSubtitleProEditorView::setTabStopBeforeText(QWidget *widget)
{
    setTabOrder(m_endTimeEdit, widget);
}

/// From the times Tab leads to the text, past the widget that stands between: what is typed next
/// would be commands there.
bool QSubtitleProEditorView::focusNextPrevChild(bool next)
{
    if (!next || focusWidget() != m_endTimeEdit)
        return QVXWidget::focusNextPrevChild(next);
    m_textEdit->textEdit()->setFocus(Qt::TabFocusReason);
    return true;
}

void QSubtitleProEditorView::InitTimeEdits()
{
    for (QVXDateTimeEdit *edit : {m_startTimeEdit, m_endTimeEdit}) {
        edit->setDisplayFormat(QStringLiteral("hh:mm:ss:zzz"));
        edit->setDateTime(QDateTime::fromMSecsSinceEpoch(0, Qt::UTC));
        edit->setBackgroundImage(picture("common/context.png"));
        edit->setUpAndDownBtnImage(picture("common/btn_up.png"), picture("common/btn_down.png"),
                                   true);
        edit->setTextMargins(10, 0, 10, 0);
        edit->setWheelEnablePolicy(QVXBaseRectImageDraw::WheelWithFocus);
        QInitCtrlStyle::InitFont(edit, 13);
        setTextColors(edit);
        edit->resize(120, 22);
    }
}

void QSubtitleProEditorView::InitTextEdit()
{
    m_textEdit->setBackgroundImage(picture("common/context.png"));
    m_textEdit->setEditMargins(5, 2, 5, 2);
    QInitCtrlStyle::InitFont(m_textEdit, 13);
    setTextColors(m_textEdit);

    QTextEdit *edit = m_textEdit->textEdit();
    QPalette palette = edit->palette();
    palette.setColor(QPalette::PlaceholderText, ProductColors::kHint);
    palette.setColor(QPalette::Disabled, QPalette::PlaceholderText, ProductColors::kGrey);
    edit->setPalette(palette);
    QInitCtrlStyle::InitTextEdit(edit);
}

void QSubtitleProEditorView::InitFontControls()
{
    initSwatch(m_fontColorBtn);

    QInitCtrlStyle::InitSDVXCombox(m_fontFamilyCmb, 96, 22);
    m_fontFamilyCmb->setItemWidth(m_fontFamilyCmb->width() + 120);
    QStringList &families = systemFontFamilies();
    const QString usual = QStringLiteral("Arial Unicode MS");
    if (findSystemFontName1(families, usual).isEmpty())
        m_fontFamilyCmb->addItem(usual);
    m_fontFamilyCmb->addItems(families);

    QInitCtrlStyle::InitSDVXCombox(m_fontSizeCmb, 50, 22);
    InitNumberBox(m_fontSizeCmb, 6, 144);
    for (const int size : QFontDatabase::standardSizes())
        m_fontSizeCmb->addItem(QString::number(size));

    initStyleButton(m_boldBtn, "Editor/btn_blod.png");
    initStyleButton(m_italicBtn, "Editor/btn_Italic.png");
    initStyleButton(m_underlineBtn, "Editor/btn_underline.png");
}

void QSubtitleProEditorView::InitOutlineControls()
{
    initSwatch(m_outlineColorBtn);
    QInitCtrlStyle::InitSDVXCombox(m_outlineSizeCmb, 50, 22);
    InitNumberBox(m_outlineSizeCmb, 0, 10);
    for (int size = 0; size <= 10; ++size)
        m_outlineSizeCmb->addItem(QString::number(size));
    initPercent(m_fontAlphaSlider, 195, m_fontAlphaSpin);
    m_fontAlphaSpin->setSuffix(QStringLiteral("%"));
}

void QSubtitleProEditorView::InitNumberBox(QComboBoxEx *box, int minimum, int maximum)
{
    box->setEditable(true);
    box->InitMacStyle();
    box->setButtonImage(picture("Toolbar/btn_edit_arrow.png"), true);
    box->setTextColor(ProductColors::kInk, ProductColors::kInk, ProductColors::kInk,
                      ProductColors::kGrey);
    // What is typed counts as it stands: nothing is completed, and the list keeps its items.
    box->setInsertPolicy(QComboBox::NoInsert);
    box->setCompleter(nullptr);
    box->lineEdit()->setAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    box->lineEdit()->setValidator(new NumberValidator(
        minimum, maximum, [this, box] { return shownText(box, currentPro()); }, box));
}

void QSubtitleProEditorView::InitBackgroundControls()
{
    initSwatch(m_bgColorBtn);
    initPercent(m_bgAlphaSlider, 195, m_bgAlphaSpin);
    m_bgAlphaSpin->setSuffix(QStringLiteral("%"));
}

void QSubtitleProEditorView::InitPositionControls()
{
    m_positionWgt->setBackgrounColor(Qt::white);
    for (int index = 0; index < 9; ++index) {
        auto *button = new QVXBaseButton(m_positionWgt);
        button->resize(15, 15);
        initStyleButton(button, "Editor/btn_position.png");
        m_positionGroup->addButton(button, index + 1);
        m_positionBtns[size_t(index)] = button;
        // The frames overlap by a pixel; the first row is the lowest.
        const int width = button->width() - 1;
        const int height = button->height() - 1;
        button->move(index % 3 * width, (2 - index / 3) * height);
        m_positionWgt->resize(3 * width + 1, 3 * height + 1);
    }
    initPercent(m_marginSlider, 119, m_marginSpin);
}

void QSubtitleProEditorView::retranslateUi()
{
    m_lblDuration->setText(tr("Duration:"));
    m_lblFont->setText(tr("Font:"));
    m_lblOutline->setText(tr("Outline:"));
    m_lblFontOpacity->setText(tr("Opacity:"));
    m_lblBackground->setText(tr("Background:"));
    m_lblBgOpacity->setText(tr("Opacity:"));
    m_lblPosition->setText(tr("Position:"));
    m_boldBtn->setToolTip(tr("Bold"));
    m_italicBtn->setToolTip(tr("Italic"));
    m_underlineBtn->setToolTip(tr("Underline"));
    m_textEdit->textEdit()->setPlaceholderText(tr("Please enter subtitle content here"));
}

void QSubtitleProEditorView::resetControlLocation()
{
    const auto placeRight = [this](const QWidget *neighbour, QWidget *widget) {
        placeBeside(neighbour, widget, width() - kMargin - widget->width());
    };

    m_startTimeEdit->move(kFirstControl, 18);
    m_endTimeEdit->move(width() - kMargin - m_endTimeEdit->width(), 18);
    placeLabel(m_lblDuration, m_startTimeEdit);
    m_lblTilde->adjustSize();
    const int gap = m_endTimeEdit->x() - right(m_startTimeEdit) - m_lblTilde->width();
    placeBeside(m_startTimeEdit, m_lblTilde, right(m_startTimeEdit) + gap / 2);
    m_textEdit->setGeometry(kMargin, bottom(m_endTimeEdit) + 17, width() - 2 * kMargin, 50);

    m_fontColorBtn->move(kFirstControl, bottom(m_textEdit) + 15);
    placeLabel(m_lblFont, m_fontColorBtn);
    placeBeside(m_fontColorBtn, m_fontFamilyCmb, right(m_fontColorBtn) + 10);
    placeBeside(m_fontColorBtn, m_fontSizeCmb, right(m_fontFamilyCmb) + 10);
    placeRight(m_fontColorBtn, m_underlineBtn);
    m_italicBtn->move(m_underlineBtn->x() - 13 - m_italicBtn->width(), m_underlineBtn->y());
    m_boldBtn->move(m_italicBtn->x() - 13 - m_boldBtn->width(), m_underlineBtn->y());

    m_outlineColorBtn->move(kFirstControl, bottom(m_fontColorBtn) + 16);
    placeLabel(m_lblOutline, m_outlineColorBtn);
    placeBeside(m_outlineColorBtn, m_outlineSizeCmb, right(m_outlineColorBtn) + 10);
    m_fontAlphaSlider->move(kFirstSlider, bottom(m_outlineColorBtn) + 19);
    placeLabel(m_lblFontOpacity, m_fontAlphaSlider);
    placeRight(m_fontAlphaSlider, m_fontAlphaSpin);

    m_bgColorBtn->move(kFirstControl, bottom(m_outlineColorBtn) + 68);
    placeLabel(m_lblBackground, m_bgColorBtn);
    m_bgAlphaSlider->move(kFirstSlider, bottom(m_bgColorBtn) + 18);
    placeLabel(m_lblBgOpacity, m_bgAlphaSlider);
    placeRight(m_bgAlphaSlider, m_bgAlphaSpin);

    m_positionWgt->move(kFirstControl, bottom(m_bgColorBtn) + 61);
    m_lblPosition->adjustSize();
    m_lblPosition->move(kMargin, m_positionWgt->y());
    placeBeside(m_positionWgt, m_marginSlider, right(m_bgAlphaSlider) - m_marginSlider->width());
    placeRight(m_positionWgt, m_marginSpin);
}

void QSubtitleProEditorView::mousePressEvent(QMouseEvent *event)
{
    QVXWidget::mousePressEvent(event);
    // Presses on labels and on disabled controls come here as well.
    if (event->button() == Qt::LeftButton && !childAt(event->pos()))
        emit emitOnPlayPause();
}
