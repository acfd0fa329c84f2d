#include "FieldKeys.h"
#include "FontFamilies.h"
#include "OpacityPercent.h"
#include "QComboBoxEx.h"
#include "QMediaBlockChunk.h"
#include "QSubtitleProCommands.h"
#include "QSubtitleProEditorCtrl.h"
#include "QSubtitleProEditorView.h"
#include "QTrackView.h"
#include "QVXBaseSlider.h"
#include "QVXColorButtonEx.h"
#include "QVXDateTimeEdit.h"
#include "QVXDoubleSpinBox.h"
#include "QVXTLUndoManager.h"
#include "QVXTextEdit.h"
#include "QVXTimeLineWgt.h"
#include "SubTiTleInfoTransform.h"
#include "SubtitleBlock.h"
#include "UndoPause.h"
#include "VXTLMediaTimeChangeCommand.h"

#include <QApplication>
#include <QButtonGroup>
#include <QColorDialog>
#include <QGuiApplication>
#include <QInputMethod>
#include <QKeyEvent>
#include <QLineEdit>
#include <QScopedValueRollback>
#include <QUndoStack>

#include <utility>

namespace {

/// Apart from what is to be made again.
bool sameProperties(const SubtitlePro &a, const SubtitlePro &b)
{
    return a.text == b.text && a.fontColor == b.fontColor && a.fontFamily == b.fontFamily &&
           a.fontSize == b.fontSize && a.bBold == b.bBold && a.bItalic == b.bItalic &&
           a.bUnderline == b.bUnderline && a.outlineColor == b.outlineColor &&
           a.outlineSize == b.outlineSize && a.fontAlpha == b.fontAlpha && a.bgColor == b.bgColor &&
           a.bgAlpha == b.bgAlpha && a.bUseAlignment == b.bUseAlignment &&
           a.alignment == b.alignment && a.marginV == b.marginV;
}

qint64 endOf(const VXTLMediaTimeInfo &times)
{
    return times.start + times.duration;
}

/// The fields show whole milliseconds, blocks may lie between them.
bool looksEqual(qint64 a, qint64 b)
{
    constexpr int kMillisecond = 1000;
    return a / kMillisecond == b / kMillisecond;
}

bool looksEqual(const VXTLMediaTimeInfo &a, const VXTLMediaTimeInfo &b)
{
    return looksEqual(a.start, b.start) && looksEqual(endOf(a), endOf(b));
}

/// A click that misses a field gives the keyboard to the ground between them. These keys would then
/// change the film.
bool isForMissedField(const QEvent &event)
{
    if (event.type() != QEvent::ShortcutOverride && event.type() != QEvent::KeyPress)
        return false;
    const auto &key = static_cast<const QKeyEvent &>(event);
    const auto forCommands = Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier;
    return key.matches(QKeySequence::SelectAll) || key.matches(QKeySequence::Delete) ||
           (FieldKeys::isReturn(key) && !(key.modifiers() & forCommands));
}

/// A time typed into a field, during one visit of the keyboard. The next one typed there corrects
/// it and is applied to `base`, too.
class TypedTimeCommand : public VXTLMediaTimeChangeCommand
{
public:
    TypedTimeCommand(QVXTimeLineWgt *timeline, QMediaBlockChunk *block,
                     const VXTLMediaTimeInfo &before, const VXTLMediaTimeInfo &base,
                     const QVXDateTimeEdit *field, int visit)
        : VXTLMediaTimeChangeCommand(timeline, block, before, block->getCurrtTimeInfo(), 0)
        , m_block(block->identity())
        , m_base(base)
        , m_field(field)
        , m_visit(visit)
    {
    }

    bool isOf(const QMediaBlockChunk &block, const QVXDateTimeEdit *field, int visit) const
    {
        return m_block == block.identity() && m_field == field && m_visit == visit;
    }
    const VXTLMediaTimeInfo &base() const { return m_base; }

private:
    quint64 m_block;
    VXTLMediaTimeInfo m_base;
    const QVXDateTimeEdit *m_field;
    int m_visit;
};

}  // namespace

void QSubtitleProEditorView::InitConnections()
{
    using View = QSubtitleProEditorView;
    connect(m_textEdit, &QVXTextEdit::textChanged, this, &View::subtitleTextChange);
    connect(m_textEdit->baseTextEdit(), &QVXBaseTextEdit::editingFinished, this,
            &View::textEditEnd);

    for (QVXBaseButton *button : {m_boldBtn, m_italicBtn, m_underlineBtn})
        connect(button, &QVXBaseButton::clicked, this, &View::OnBtnFontStyle);
    for (QVXColorButtonEx *button : {m_fontColorBtn, m_outlineColorBtn, m_bgColorBtn})
        connect(button, &QVXColorButtonEx::clicked, this, &View::OnBtnSubtitleColor);
    for (QComboBoxEx *box : {m_fontFamilyCmb, m_fontSizeCmb, m_outlineSizeCmb})
        connect(box, qOverload<int>(&QComboBox::activated), this, &View::OnSubtitleCmb);
    // After the list's own connection: a typed number that the list has is chosen there.
    for (QComboBoxEx *box : {m_fontSizeCmb, m_outlineSizeCmb})
        connect(box->lineEdit(), &QLineEdit::editingFinished, this, &View::cmbEditFinished);
    connect(m_positionGroup, &QButtonGroup::idClicked, this, &View::OnRadioPosition);

    for (QVXBaseSlider *slider : {m_fontAlphaSlider, m_bgAlphaSlider, m_marginSlider}) {
        connect(slider, &QVXBaseSlider::sendPressEvent, this, &View::OnSubtitleSliderStart);
        connect(slider, &QVXBaseSlider::valueChanged, this, &View::OnSubtitleSlider);
        connect(slider, &QVXBaseSlider::sendReleseEvent, this, &View::OnSubtitleSliderEnd);
    }
    for (QVXDoubleSpinBox *spin : {m_fontAlphaSpin, m_bgAlphaSpin, m_marginSpin}) {
        connect(spin, qOverload<double>(&QDoubleSpinBox::valueChanged), this,
                &View::OnSubtitleDbSpinBox);
        connect(spin, &QDoubleSpinBox::editingFinished, this, &View::OnSubTitleDbSpinBoxEnd);
    }
    for (QVXDateTimeEdit *field : {m_startTimeEdit, m_endTimeEdit}) {
        connect(field, &QDateTimeEdit::timeChanged, this, &View::subtitleTimeChange);
        connect(field, &QDateTimeEdit::editingFinished, this, &View::finishEditing);
    }
    // Return leaves the keyboard in the field, and so does a look at another program.
    connect(qApp, &QApplication::focusChanged, this,
            [this](const QWidget *from, const QWidget *to) {
                const bool isBack = !from && qobject_cast<const QVXDateTimeEdit *>(to);
                if (to && !isBack)
                    ++m_timeVisit;
            });
}

void QSubtitleProEditorView::setUndoManager(QVXTLUndoManager *manager)
{
    m_undoManager = manager;
}

QMediaBlockChunk *QSubtitleProEditorView::currentBlock() const
{
    return m_ctrl ? m_ctrl->getCurBkChunk() : nullptr;
}

SubtitlePro QSubtitleProEditorView::currentPro() const
{
    SubtitlePro pro;
    if (m_ctrl)
        m_ctrl->getSubtitleInfo(pro);
    return pro;
}

// Steps

void QSubtitleProEditorView::beginPropertyEdit(const QWidget *control, const QString &name)
{
    if (m_propertyEdit && m_propertyEdit->control == control)
        return;
    if (m_undoManager && !m_applying)
        m_undoManager->finishGesture();
    pushPendingSteps();
    PropertyEdit edit{control, name, currentBlock(), {}, currentPro()};
    if (QSubtitleProEditorCtrl::readLine(edit.block, edit.line))
        m_propertyEdit = edit;
}

void QSubtitleProEditorView::endPropertyEdit(bool evenUnchanged)
{
    if (!m_propertyEdit)
        return;
    const PropertyEdit edit = *std::exchange(m_propertyEdit, std::nullopt);
    if (m_applying || edit.block != currentBlock())
        return;
    const SubtitlePro pro = currentPro();
    const bool isChanged = !sameProperties(edit.pro, pro);
    // Changed and taken back: the writes in between may have given all colours one opacity.
    if (!isChanged)
        m_ctrl->restoreLine(edit.block, edit.line);
    if (isChanged || evenUnchanged) {
        pushStep(
            new QSubtitleProCommands(this, m_ctrl->getTimeLineWgt(), edit.block, edit.line, pro),
            QStringLiteral("Subtitle Info--") + edit.name);
    }
}

void QSubtitleProEditorView::editAtOnce(const QWidget *control, const QString &name,
                                        const std::function<void(QSubtitleProEditorCtrl &)> &change)
{
    if (!m_ctrl)
        return;
    pushPendingSteps();
    beginPropertyEdit(control, name);
    change(*m_ctrl);
    emit emitSubtitleChange();
    endPropertyEdit();
}

QUndoStack *QSubtitleProEditorView::undoStack() const
{
    return m_undoManager ? m_undoManager->undoStack() : nullptr;
}

void QSubtitleProEditorView::pushStep(QUndoCommand *step, const QString &text) const
{
    QUndoStack *stack = undoStack();
    if (!stack) {
        delete step;
        return;
    }
    step->setText(text);
    stack->push(step);
}

void QSubtitleProEditorView::finishEditing()
{
    readFocusedField();
    pushPendingSteps();
    forgetTyping();
}

/// What is typed into the fields is applied, and no longer theirs to undo.
void QSubtitleProEditorView::forgetTyping()
{
    for (QLineEdit *edit : findChildren<QLineEdit *>())
        FieldKeys::forgetTyping(*edit);
}

/// Fields leave the key for undo to the application when they have no typing to take back. A value
/// changed by the arrows is no step yet, and without any step the key would do nothing.
bool QSubtitleProEditorView::event(QEvent *event)
{
    if (event->type() == QEvent::ShortcutOverride &&
        static_cast<QKeyEvent *>(event)->matches(QKeySequence::Undo))
        finishEditing();
    if (hasFocus() && isForMissedField(*event)) {
        event->accept();
        return true;
    }
    return QVXWidget::event(event);
}

void QSubtitleProEditorView::pushPendingSteps()
{
    OnTimeEditFinish();
    endPropertyEdit();
}

/// Fields that still have the focus keep a number to themselves until it is complete, and input
/// methods the words that are being composed.
void QSubtitleProEditorView::readFocusedField()
{
    if (m_applying || !currentBlock())
        return;
    QGuiApplication::inputMethod()->commit();
    if (auto *field = qobject_cast<QAbstractSpinBox *>(focusWidget()))
        field->interpretText();
    for (QComboBoxEx *box : {m_fontSizeCmb, m_outlineSizeCmb}) {
        if (box->hasFocus() && box->lineEdit()->hasAcceptableInput())
            takeNumberOf(box);
    }
}

void QSubtitleProEditorView::setCurSubtitlePro(QMediaBlockChunk *bkChunk, SubtitlePro pro)
{
    // Text and box may have any size after the step.
    pro.bLayoutChanged = true;
    pro.bBgChanged = true;
    applyToLine(bkChunk, [&] { m_ctrl->refreshSubtitleData(bkChunk, pro); });
}

void QSubtitleProEditorView::setCurSubtitlePro(QMediaBlockChunk *bkChunk, SubtitlePro pro, double x,
                                               double y)
{
    QBaseSubtitleInfo *line = subtitleLine(bkChunk);
    if (!line || !m_ctrl)
        return;
    line->setPosition(x, y);
    setCurSubtitlePro(bkChunk, pro);
}

void QSubtitleProEditorView::restoreSubtitleLine(QMediaBlockChunk *bkChunk,
                                                 const QBaseSubtitleInfo &line)
{
    applyToLine(bkChunk, [&] { m_ctrl->restoreLine(bkChunk, line); });
}

void QSubtitleProEditorView::applyToLine(QMediaBlockChunk *block,
                                         const std::function<void()> &change)
{
    if (!block || !m_ctrl)
        return;
    const QScopedValueRollback<bool> applying(m_applying, true);
    change();
    if (block == currentBlock()) {
        m_ctrl->setCurSelectItme(block);
        m_ctrl->refreshGesture(block);
    }
}

// Controls

void QSubtitleProEditorView::subtitleTextChange(const QString &)
{
    const QString text = editedText();  // that of the signal has lost blanks that do not break
    if (m_filling || !m_ctrl || text == currentPro().text)
        return;
    beginPropertyEdit(m_textEdit, QStringLiteral("Text"));
    // The place of a text depends on how it has grown. Redo knows only its beginning and its end.
    if (m_propertyEdit)
        *subtitleLine(m_propertyEdit->block) = m_propertyEdit->line;
    m_ctrl->setText(text);
    emit emitSubtitleChange();
}

void QSubtitleProEditorView::textEditEnd()
{
    pushPendingSteps();
}

void QSubtitleProEditorView::OnBtnFontStyle()
{
    const auto *button = static_cast<QVXBaseButton *>(sender());
    const bool on = button->isChecked();
    editAtOnce(button, QStringLiteral("Btn"), [&](QSubtitleProEditorCtrl &ctrl) {
        if (button == m_boldBtn)
            ctrl.setBold(on);
        else if (button == m_italicBtn)
            ctrl.setItalic(on);
        else
            ctrl.setUnderLine(on);
    });
}

void QSubtitleProEditorView::OnBtnSubtitleColor()
{
    auto *button = static_cast<QVXColorButtonEx *>(sender());
    // The opacity has controls of its own.
    const QColor before = QColor::fromRgb(QRgb(button->getColor()));
    const QColor picked = QColorDialog::getColor(before, this);
    if (!picked.isValid() || picked.rgb() == before.rgb())
        return;
    const auto *opacity = button == m_bgColorBtn ? m_bgAlphaSpin : m_fontAlphaSpin;
    const int color = SubTiTleInfoTransform::setAlpha(int(picked.rgb()),
                                                      OpacityPercent::toAlpha(opacity->value()));
    button->setColor(color);
    editAtOnce(button, QStringLiteral("Color"), [&](QSubtitleProEditorCtrl &ctrl) {
        if (button == m_fontColorBtn)
            ctrl.setFontColor(color);
        else if (button == m_outlineColorBtn)
            ctrl.setOutlineColor(color);
        else
            ctrl.setBgColor(color);
    });
}

void QSubtitleProEditorView::OnSubtitleCmb(int index)
{
    const auto *box = static_cast<QComboBoxEx *>(sender());
    takeListText(box, box->itemText(index), QStringLiteral("Cmb"));
}

void QSubtitleProEditorView::cmbEditFinished()
{
    takeNumberOf(sender() == m_fontSizeCmb->lineEdit() ? m_fontSizeCmb : m_outlineSizeCmb);
    forgetTyping();
}

/// The digits may be those of the user's country, in which the list finds none of its entries.
void QSubtitleProEditorView::takeNumberOf(QComboBoxEx *box)
{
    bool isNumber = false;
    const QString number = QString::number(box->locale().toInt(box->currentText(), &isNumber));
    if (!isNumber)
        return;
    if (number != box->currentText()) {
        const int index = box->findText(number);
        if (index >= 0)
            box->setCurrentIndex(index);
        box->setEditText(number);
    }
    takeListText(box, number, QStringLiteral("cmb_edit"));
}

void QSubtitleProEditorView::takeListText(const QComboBoxEx *box, const QString &text,
                                          const QString &name)
{
    // Also called for a field that was only left, which shows a rounded size. A family may be shown
    // in place of one that the system lacks.
    const SubtitlePro pro = currentPro();
    const bool isLacking = box == m_fontFamilyCmb && installedFamilyName(pro.fontFamily).isEmpty();
    const QString former = isLacking ? pro.fontFamily : shownText(box, pro);
    if (!m_ctrl || text.isEmpty() || text == former)
        return;
    editAtOnce(box, name, [&](QSubtitleProEditorCtrl &ctrl) {
        if (box == m_fontFamilyCmb)
            ctrl.setFontFamily(text);
        else if (box == m_fontSizeCmb)
            ctrl.setFontSize(text.toInt());
        else
            ctrl.setOutlineSize(text.toInt());
    });
}

void QSubtitleProEditorView::OnRadioPosition(int id)
{
    const SubtitlePro old = currentPro();
    setCurPositionBtn(id, old.marginV * 100, true);
    if (old.bUseAlignment && old.alignment == id)
        return;
    editAtOnce(m_positionWgt, QStringLiteral("Position"),
               [id](QSubtitleProEditorCtrl &ctrl) { ctrl.setAlignment(id); });
}

void QSubtitleProEditorView::OnSubtitleSliderStart(QMouseEvent *)
{
    beginPropertyEdit(static_cast<QWidget *>(sender()), QStringLiteral("Slider"));
}

void QSubtitleProEditorView::OnSubtitleSlider(double value)
{
    if (m_filling)
        return;
    const auto *slider = static_cast<QWidget *>(sender());
    beginPropertyEdit(slider, QStringLiteral("Slider"));
    changePercent(slider, value);
}

/// A click is a step also when it leaves the value as it is.
void QSubtitleProEditorView::OnSubtitleSliderEnd(QMouseEvent *)
{
    endPropertyEdit(true);
}

void QSubtitleProEditorView::OnSubtitleDbSpinBox(double value)
{
    if (m_filling)
        return;
    const auto *spin = static_cast<QWidget *>(sender());
    beginPropertyEdit(spin, QStringLiteral("SpinBox"));
    changePercent(spin, value);
}

/// Also called when the field opens its own menu, whose "Undo" is for the digits.
void QSubtitleProEditorView::OnSubTitleDbSpinBoxEnd()
{
    const QWidget *popup = QApplication::activePopupWidget();
    if (popup && static_cast<QWidget *>(sender())->isAncestorOf(popup->parentWidget()))
        return;
    pushPendingSteps();
    forgetTyping();
}

void QSubtitleProEditorView::changePercent(const QObject *control, double percent)
{
    const auto follow = [&](QVXBaseSlider *slider, QVXDoubleSpinBox *spin) {
        const QScopedValueRollback<bool> filling(m_filling, true);
        if (control == slider)
            spin->setValue(percent);
        else if (control == spin)
            slider->setValue(percent);
        return control == slider || control == spin;
    };
    if (follow(m_fontAlphaSlider, m_fontAlphaSpin))
        fontOpacityChange(percent);
    else if (follow(m_bgAlphaSlider, m_bgAlphaSpin))
        backgroundOpacityChange(percent);
    else if (follow(m_marginSlider, m_marginSpin))
        marginChange(percent);
}

void QSubtitleProEditorView::fontOpacityChange(double percent)
{
    if (!m_ctrl)
        return;
    const int alpha = OpacityPercent::toAlpha(percent);
    for (QVXColorButtonEx *button : {m_fontColorBtn, m_outlineColorBtn})
        button->setColor(SubTiTleInfoTransform::setAlpha(button->getColor(), alpha));
    m_ctrl->setFontAlpha(alpha);
    emit emitSubtitleChange();
}

void QSubtitleProEditorView::backgroundOpacityChange(double percent)
{
    if (!m_ctrl)
        return;
    const int alpha = OpacityPercent::toAlpha(percent);
    m_bgColorBtn->setColor(SubTiTleInfoTransform::setAlpha(m_bgColorBtn->getColor(), alpha));
    m_ctrl->setBgAlpha(alpha);
    emit emitSubtitleChange();
}

void QSubtitleProEditorView::marginChange(double percent)
{
    if (!m_ctrl || !m_positionGroup->checkedButton())
        return;
    m_ctrl->setMarginV(percent / 100);
    emit emitSubtitleChange();
}

// Times

void QSubtitleProEditorView::subtitleTimeChange(QTime time)
{
    const auto *field = static_cast<QVXDateTimeEdit *>(sender());
    QMediaBlockChunk *block = currentBlock();
    if (m_filling || !block)
        return;
    if (!m_timeEdit || m_timeEdit->field != field) {
        pushPendingSteps();
        m_timeEdit =
            TimeEdit{field, block, block->getCurrtTimeInfo(), timesBeforeTyping(*field, *block)};
    }
    // All changes of this edit become one step when it is finished.
    const UndoPause pause(m_undoManager);
    const VXTLMediaTimeInfo &before = m_timeEdit->before;
    const bool isStart = field == m_startTimeEdit;
    const qint64 edge = SubTiTleInfoTransform::timeConvertToInt(time);
    if (looksEqual(edge, isStart ? before.start : endOf(before))) {
        restoreTimes(block, before);  // no edit: the field tells its time at every Return
        return;
    }
    restoreTimes(block, m_timeEdit->base);  // a time that is only passed leaves no trace
    if (isStart)
        m_ctrl->OnStartTimeChange(edge, false);
    else
        m_ctrl->OnEndTimeChange(edge, false);
}

/// Whoever corrects a time that is already a step gets what he would have got at once. After any
/// other step the line or its neighbours may lie elsewhere.
VXTLMediaTimeInfo QSubtitleProEditorView::timesBeforeTyping(const QVXDateTimeEdit &field,
                                                            const QMediaBlockChunk &block) const
{
    const QUndoStack *stack = undoStack();
    const auto *last =
        stack ? dynamic_cast<const TypedTimeCommand *>(stack->command(stack->index() - 1))
              : nullptr;
    const bool isCorrection = last && last->isOf(block, &field, m_timeVisit);
    return isCorrection ? last->base() : block.getCurrtTimeInfo();
}

void QSubtitleProEditorView::restoreTimes(QMediaBlockChunk *block, const VXTLMediaTimeInfo &times)
{
    QVXTimeLineWgt *timeline = m_ctrl->getTimeLineWgt();
    if (timeline && block->getCurrtTimeInfo() != times)
        timeline->trackViewView()->refreshMediaTimeInfo(&times, block, BlockMoved);
}

void QSubtitleProEditorView::OnTimeEditFinish()
{
    if (!m_timeEdit)
        return;
    const TimeEdit edit = *std::exchange(m_timeEdit, std::nullopt);
    QVXTimeLineWgt *timeline = m_ctrl ? m_ctrl->getTimeLineWgt() : nullptr;
    if (m_applying || edit.block != currentBlock() || !timeline)
        return;
    const VXTLMediaTimeInfo after = edit.block->getCurrtTimeInfo();
    const bool isChanged = !looksEqual(edit.before, after);
    if (isChanged) {
        pushStep(new TypedTimeCommand(timeline, edit.block, edit.before, edit.base, edit.field,
                                      m_timeVisit),
                 QStringLiteral("TL Info--Time"));
    } else {
        const UndoPause pause(m_undoManager);
        restoreTimes(edit.block, edit.before);
    }
    // The neighbours may have stopped the block before the typed time.
    OnEditStartTimeChange(edit.block->getBlockStartTime());
    OnEditEndTimeChange(edit.block->getBlockStartTime() + edit.block->getBlockDuration());
    const qint64 end = endOf(edit.before);
    if (isChanged && after.start != edit.before.start && endOf(after) != end)
        emit emitLineMoved(edit.before.start, end);
}
