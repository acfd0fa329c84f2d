#include "FontFamilies.h"
#include "OpacityPercent.h"
#include "QComboBoxEx.h"
#include "QMediaBlockChunk.h"
#include "QSubtitleProEditorCtrl.h"
#include "QSubtitleProEditorView.h"
#include "QVXBaseSlider.h"
#include "QVXColorButtonEx.h"
#include "QVXDateTimeEdit.h"
#include "QVXDoubleSpinBox.h"
#include "QVXTextEdit.h"
#include "SubTiTleInfoTransform.h"

#include <QButtonGroup>
#include <QLineEdit>
#include <QScopedValueRollback>

#include <algorithm>
#include <iterator>

namespace {

/// The list also takes its marked item from it. A number that is in no list is shown all the same.
void showItem(QComboBox *box, const QString &text)
{
    box->setCurrentIndex(box->findText(text, Qt::MatchFixedString));
    if (box->isEditable())
        box->setEditText(text);
}

void showPercent(QVXBaseSlider *slider, QVXDoubleSpinBox *spin, double percent)
{
    slider->setValue(percent);
    spin->setValue(percent);
}

void check(QButtonGroup *group, int id)
{
    group->setExclusive(false);  // else one of them always stays checked
    for (QAbstractButton *button : group->buttons())
        button->setChecked(group->id(button) == id);
    group->setExclusive(true);
}

}  // namespace

void QSubtitleProEditorView::setSubtitleProEditorCtrl(QSubtitleProEditorCtrl *ctrl)
{
    if (!ctrl)
        return;
    m_ctrl = ctrl;
    connect(ctrl, &QSubtitleProEditorCtrl::emitEndEditing, this,
            &QSubtitleProEditorView::finishEditing);
    connect(ctrl, &QSubtitleProEditorCtrl::emitRefreshProEditorUI, this,
            &QSubtitleProEditorView::InitSubtieleCtrlWgt);
    connect(ctrl, &QSubtitleProEditorCtrl::emitStartTiemChange, this,
            &QSubtitleProEditorView::OnEditStartTimeChange);
    connect(ctrl, &QSubtitleProEditorCtrl::emitEndTimeChange, this,
            &QSubtitleProEditorView::OnEditEndTimeChange);
    connect(this, &QSubtitleProEditorView::emitOnPlayPause, ctrl,
            &QSubtitleProEditorCtrl::emitOnPlayPause);
    connect(this, &QSubtitleProEditorView::emitSubtitleChange, ctrl,
            qOverload<>(&QSubtitleProEditorCtrl::refreshSubtitleData));
}

void QSubtitleProEditorView::InitSubtieleCtrlWgt(SubtitlePro pro)
{
    const QScopedValueRollback<bool> filling(m_filling, true);
    showText(pro.text);
    m_boldBtn->setChecked(pro.bBold);
    m_italicBtn->setChecked(pro.bItalic);
    m_underlineBtn->setChecked(pro.bUnderline);
    for (QComboBoxEx *box : {m_fontFamilyCmb, m_fontSizeCmb, m_outlineSizeCmb})
        showItem(box, shownText(box, pro));
    m_fontColorBtn->setColor(pro.fontColor);
    m_outlineColorBtn->setColor(pro.outlineColor);
    m_bgColorBtn->setColor(pro.bgColor);
    showOpacity(pro);
    showPercent(m_marginSlider, m_marginSpin, 0);
    check(m_positionGroup, 0);
    setCurPositionBtn(pro.alignment, pro.marginV * 100, pro.bUseAlignment);
    selectFocusedNumber();
}

void QSubtitleProEditorView::selectFocusedNumber()
{
    for (QVXDoubleSpinBox *spin : {m_fontAlphaSpin, m_bgAlphaSpin, m_marginSpin}) {
        if (spin->hasFocus())
            spin->selectAll();
    }
    for (const QComboBoxEx *box : {m_fontSizeCmb, m_outlineSizeCmb}) {
        if (box->hasFocus())
            box->lineEdit()->selectAll();
    }
}

QString QSubtitleProEditorView::shownText(const QComboBoxEx *box, const SubtitlePro &pro) const
{
    if (box == m_fontFamilyCmb)
        return correctDefaultFamilyName(pro.fontFamily);
    return QString::number(box == m_fontSizeCmb ? int(pro.fontSize + 0.5) : pro.outlineSize);
}

void QSubtitleProEditorView::showText(const QString &text)
{
    const QMediaBlockChunk *block = currentBlock();
    const quint64 identity = block ? block->identity() : 0;
    // The same text of the same line keeps its cursor and its own undo steps. Plain: a line may
    // look like mark-up.
    if (identity != m_shownBlock || text != editedText())
        m_textEdit->textEdit()->setPlainText(text);
    m_shownBlock = identity;
}

QString QSubtitleProEditorView::editedText() const
{
    return QVXBaseTextEdit::plainText(m_textEdit->textEdit()->document()->toRawText());
}

void QSubtitleProEditorView::showOpacity(const SubtitlePro &pro)
{
    showPercent(m_fontAlphaSlider, m_fontAlphaSpin, OpacityPercent::fromAlpha(pro.fontAlpha));
    showPercent(m_bgAlphaSlider, m_bgAlphaSpin, OpacityPercent::fromAlpha(pro.bgAlpha));
}

bool QSubtitleProEditorView::setCurPositionBtn(int align, double marginPercent, bool useAlign)
{
    const QScopedValueRollback<bool> filling(m_filling, true);
    const bool known = align >= 1 && align <= 9;
    const bool middleRow = align >= 4 && align <= 6;
    const bool hasMargin = known && useAlign && !middleRow;
    m_marginSlider->setEnabled(hasMargin);
    m_marginSpin->setEnabled(hasMargin);
    if (!known) {
        check(m_positionGroup, 0);
        return false;
    }
    if (useAlign)
        check(m_positionGroup, align);
    if (!middleRow)
        showPercent(m_marginSlider, m_marginSpin, useAlign ? marginPercent : 0);
    return true;
}

void QSubtitleProEditorView::resetEditorWgt()
{
    if (m_ctrl)
        m_ctrl->setCurSelectItme(nullptr);
    const QScopedValueRollback<bool> filling(m_filling, true);
    check(m_positionGroup, 0);
    showText(QString());
    showTime(m_startTimeEdit, 0);
    showTime(m_endTimeEdit, 0);
    for (QVXBaseButton *button : {m_boldBtn, m_italicBtn, m_underlineBtn})
        button->setChecked(false);
    showItem(m_fontFamilyCmb, QStringLiteral("Arial Unicode MS"));
    showItem(m_fontSizeCmb, QString());
    showItem(m_outlineSizeCmb, QString());
    constexpr int kInvisible = 0x00FFFFFF;
    m_fontColorBtn->setColor(m_fontColorBtn->getColor() & kInvisible);
    m_outlineColorBtn->setColor(kInvisible);
    m_bgColorBtn->setColor(kInvisible);
    showPercent(m_fontAlphaSlider, m_fontAlphaSpin, 0);
    showPercent(m_bgAlphaSlider, m_bgAlphaSpin, 0);
    showPercent(m_marginSlider, m_marginSpin, 0);
}

void QSubtitleProEditorView::showTime(QVXDateTimeEdit *field, qint64 time)
{
    const QScopedValueRollback<bool> filling(m_filling, true);
    // While the user types, the block follows the field and not the other way round.
    if (!m_timeEdit || m_timeEdit->field != field)
        field->setTime(SubTiTleInfoTransform::intConvertToTime(time));
}

void QSubtitleProEditorView::OnEditStartTimeChange(qint64 time)
{
    showTime(m_startTimeEdit, time);
}

void QSubtitleProEditorView::OnEditEndTimeChange(qint64 time)
{
    showTime(m_endTimeEdit, time);
}

bool QSubtitleProEditorView::hasEditorFoucus() const
{
    const QWidget *fields[] = {m_startTimeEdit, m_endTimeEdit,   m_textEdit->textEdit(),
                               m_marginSpin,    m_fontAlphaSpin, m_bgAlphaSpin,
                               m_fontFamilyCmb, m_fontSizeCmb,   m_outlineSizeCmb};
    return std::any_of(std::begin(fields), std::end(fields),
                       [](const QWidget *field) { return field->hasFocus(); });
}

void QSubtitleProEditorView::OnSelectedEditText()
{
    m_textEdit->textEdit()->selectAll();
    m_textEdit->textEdit()->setFocus(Qt::OtherFocusReason);
}
