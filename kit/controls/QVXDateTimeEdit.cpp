#include "QVXDateTimeEdit.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QRegularExpression>
#include <QScopedValueRollback>

#include <algorithm>

namespace {

/// In milliseconds; 0 for parts of another kind.
int lengthOf(QDateTimeEdit::Section part)
{
    switch (part) {
    case QDateTimeEdit::HourSection:
        return 3600000;
    case QDateTimeEdit::MinuteSection:
        return 60000;
    case QDateTimeEdit::SecondSection:
        return 1000;
    case QDateTimeEdit::MSecSection:
        return 1;
    default:
        return 0;
    }
}

bool endsPart(QChar letter)
{
    return letter.isPunct() || letter == QLatin1Char(' ');
}

/// Whether `text` ends with all parts of a time. Any may be short.
bool endsWithWholeTime(const QString &text)
{
    static const QRegularExpression kWhole(QStringLiteral("(\\d{1,2}\\p{P}){3}\\d{1,3}\\s*$"),
                                           QRegularExpression::UseUnicodePropertiesOption);
    return kWhole.match(text).hasMatch();
}

}  // namespace

QVXDateTimeEdit::QVXDateTimeEdit(QWidget *parent)
    : DrawnSpinBox(parent)
{
    lineEdit()->installEventFilter(this);
    connect(this, &QDateTimeEdit::dateTimeChanged, this, [this] {
        if (!m_isTyping)  // but a step, or a time from outside
            m_typed.clear();
    });
}

/// The mouse may have come for the arrows. A click into the text chooses its part after this.
void QVXDateTimeEdit::focusInEvent(QFocusEvent *event)
{
    DrawnSpinBox::focusInEvent(event);
    m_typed.clear();
    if (event->reason() == Qt::MouseFocusReason)
        setCurrentSection(SecondSection);
}

QTime QVXDateTimeEdit::steppedTime(int steps) const
{
    const int length = lengthOf(currentSection());
    if (length == 0 || displayedSections() & DateSections_Mask)
        return QTime();
    const int now = time().msecsSinceStartOfDay();
    const int first = minimumTime().msecsSinceStartOfDay();
    const int last = maximumTime().msecsSinceStartOfDay();
    steps = std::clamp(steps, (first - now) / length, (last - now) / length);
    return QTime::fromMSecsSinceStartOfDay(now + steps * length);
}

void QVXDateTimeEdit::stepBy(int steps)
{
    const Section part = currentSection();
    interpretText();  // a part that was begun counts
    const QTime stepped = steppedTime(steps);
    if (stepped.isNull()) {
        DrawnSpinBox::stepBy(steps);
        return;
    }
    setTime(stepped);
    setSelectedSection(part);
}

QAbstractSpinBox::StepEnabled QVXDateTimeEdit::stepEnabled() const
{
    if (isReadOnly() || steppedTime(0).isNull())
        return DrawnSpinBox::stepEnabled();
    StepEnabled directions = StepNone;
    if (steppedTime(1) > time())
        directions |= StepUpEnabled;
    if (steppedTime(-1) < time())
        directions |= StepDownEnabled;
    return directions;
}

/// A time can be typed as it is shown, wherever the cursor stands: digits replace what there is,
/// and the separator after a complete part does not go on again.
void QVXDateTimeEdit::keyPressEvent(QKeyEvent *event)
{
    const QChar typed = event->text().isEmpty() ? QChar() : event->text().front();
    const QScopedValueRollback<bool> typing(m_isTyping, !event->matches(QKeySequence::Paste));
    if (typed.isDigit() && lineEdit()->cursorPosition() != m_typedTo)
        selectPart();
    const bool isBack =
        event->key() == Qt::Key_Backspace && m_advancedTo != NoSection && !m_typed.isEmpty();
    if (isBack)
        selectLastDigit();
    noteTyped(*event);
    const Section before = currentSection();
    const int kept = text().size() - lineEdit()->selectedText().size();
    const bool isSeparator = endsPart(typed) && text().contains(typed);
    const int place = lineEdit()->cursorPosition();
    if (endsPart(typed) && !isSeparator && place == m_typedTo && place < text().size()) {
        // Qt would drop the sign, and the next digit would join the part that was begun.
        QKeyEvent shown(QEvent::KeyPress, 0, Qt::NoModifier, text().at(place));
        DrawnSpinBox::keyPressEvent(&shown);
    } else if (!isSeparator || before != m_advancedTo || !lineEdit()->hasSelectedText()) {
        DrawnSpinBox::keyPressEvent(event);
    }
    if (typed.isNull())  // Shift comes before a colon
        return;
    m_advancedTo = typed.isDigit() && currentSection() != before ? currentSection() : NoSection;
    m_added = text().size() - kept;
    const bool isInPart = (typed.isDigit() || isBack) && !lineEdit()->hasSelectedText();
    m_typedTo = isInPart ? lineEdit()->cursorPosition() : -1;
}

/// For Backspace, behind a part that is complete: the field has gone on by itself. A zero that came
/// with the digit goes with it.
void QVXDateTimeEdit::selectLastDigit()
{
    setCurrentSectionIndex(currentSectionIndex() - 1);
    const int end = lineEdit()->cursorPosition() + sectionText(currentSection()).size();
    lineEdit()->setSelection(end, -m_added);
}

/// Backspace takes back the last key; any other than those for a time begins a new one.
void QVXDateTimeEdit::noteTyped(const QKeyEvent &event)
{
    static const QRegularExpression kFull(QStringLiteral("\\d{3}$"));
    const QChar typed = event.text().isEmpty() ? QChar() : event.text().front();
    if (typed.isDigit() || endsPart(typed)) {
        const bool isComplete = m_advancedTo != NoSection || m_typed.contains(kFull);
        if (typed.isDigit() && !takeThreeParts(isComplete) && isComplete)
            m_typed.clear();  // what went before is complete
        if (m_typed.isEmpty()) {
            m_typedFrom = currentSection();
            m_typedOver = time();
        }
        m_typed += typed.isDigit() ? QString::number(typed.digitValue()) : QString(typed);
        takeWholeTime();
    } else if (event.key() == Qt::Key_Backspace) {
        m_typed.chop(1);
    } else if (event.key() != Qt::Key_Shift && event.key() != Qt::Key_AltGr) {
        m_typed.clear();
    }
}

/// Who types all parts means the whole time, wherever the cursor stood. The first digit of the last
/// part tells so, and is still to come.
void QVXDateTimeEdit::takeWholeTime()
{
    // Blanks are also pressed to hear the film: between them no part may be left out.
    // Milliseconds typed just before are no tens of the hours.
    static const QRegularExpression kWhole(
        QStringLiteral("(?|(0?\\d|(?<![\\d\\p{P}])[12]\\d|)\\p{P}(\\d{0,2})\\p{P}(\\d{0,2})\\p{P}"
                       "|\\b(\\d{1,2}) (\\d{1,2}) (\\d{1,2}) )\\d$"));
    const QRegularExpressionMatch parts = kWhole.match(m_typed);
    if (!parts.hasMatch() || isReadOnly())
        return;
    const auto part = [&parts](int index, int before) {
        return parts.capturedLength(index) > 0 ? parts.capturedRef(index).toInt() : before;
    };
    const QTime whole(part(1, m_typedOver.hour()), part(2, m_typedOver.minute()),
                      part(3, m_typedOver.second()), m_typedOver.msec());
    if (!whole.isValid())
        return;
    setTime(whole);
    setSelectedSection(MSecSection);
}

/// From the seconds on there is no room for three parts, so they begin with the hours. If those
/// can't be hours, or the last part gets a third digit, they end with milliseconds instead. The
/// digit is still to come. False if there are no three parts.
bool QVXDateTimeEdit::takeThreeParts(bool isThirdDigit)
{
    // With equal separators: "5:30.5" ends with a fraction.
    static const QRegularExpression kThree(
        QStringLiteral("(?<![\\d\\p{P}])(\\d{1,2})(\\p{P})(\\d{1,2})\\2(\\d{0,2})$"));
    const QRegularExpressionMatch parts = kThree.match(m_typed);
    if (!parts.hasMatch() || isReadOnly() ||
        (m_typedFrom != SecondSection && m_typedFrom != MSecSection))
        return false;
    const int first = parts.capturedRef(1).toInt();
    const int second = parts.capturedRef(3).toInt();
    const QString last = parts.captured(4);
    const QTime fromHours(first, second, m_typedOver.second(), m_typedOver.msec());
    if (isThirdDigit || !fromHours.isValid()) {
        setTime(QTime(m_typedOver.hour(), first, second));
        setSelectedSection(MSecSection);
        lineEdit()->insert(last);
    } else if (last.isEmpty()) {
        setTime(fromHours);
        setSelectedSection(SecondSection);
    }
    return true;
}

/// A whole time that is pasted into one of its parts doesn't fit there and replaces them all.
QValidator::State QVXDateTimeEdit::validate(QString &text, int &position) const
{
    const QValidator::State state = DrawnSpinBox::validate(text, position);
    // Another program may take its time to answer, so it is asked only for a whole time.
    if (state != QValidator::Invalid || m_isTyping || !endsWithWholeTime(text.left(position)))
        return state;
    for (const auto mode : {QClipboard::Clipboard, QClipboard::Selection}) {
        const QString pasted = QGuiApplication::clipboard()->text(mode);
        if (!endsWithWholeTime(pasted) || !text.leftRef(position).endsWith(pasted))
            continue;
        QString whole = pasted.trimmed();
        for (QChar &letter : whole) {
            if (!letter.isDigit())
                letter = QLatin1Char(':');
        }
        int end = whole.size();
        const QValidator::State wholeState = DrawnSpinBox::validate(whole, end);
        if (wholeState == QValidator::Invalid)
            return state;
        text = whole;
        position = end;
        return wholeState;
    }
    return state;
}

/// For the first digit: Qt takes it only where one is missing or selected.
void QVXDateTimeEdit::selectPart()
{
    QLineEdit *edit = lineEdit();
    const QString selected = edit->selectedText();
    // Not by their letters: typed digits may be of another shape than those shown.
    if (selected.isEmpty() && text().size() != textFromDateTime(dateTime()).size())
        return;
    if (!selected.isEmpty()) {
        if (std::all_of(selected.begin(), selected.end(), [](QChar c) { return c.isDigit(); }))
            return;
        edit->setCursorPosition(edit->selectionStart());
    }
    setSelectedSection(currentSection());
}

bool QVXDateTimeEdit::eventFilter(QObject *object, QEvent *event)
{
    if (event->type() == QEvent::MouseButtonPress) {
        m_typedTo = -1;
        m_typed.clear();
    }
    return DrawnSpinBox::eventFilter(object, event);
}
