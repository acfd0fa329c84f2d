#include "QVXDateTimeEdit.h"

#include <algorithm>

QVXDateTimeEdit::QVXDateTimeEdit(QWidget *parent)
    : DrawnSpinBox(parent)
{
    lineEdit()->installEventFilter(this);
}

/// A time can be typed as it is shown, wherever the cursor stands: digits replace what there is,
/// and the separator after a complete part does not go on again.
void QVXDateTimeEdit::keyPressEvent(QKeyEvent *event)
{
    const QChar typed = event->text().isEmpty() ? QChar() : event->text().front();
    if (typed.isDigit() && lineEdit()->cursorPosition() != m_typedTo)
        selectPart();
    const Section before = currentSection();
    const bool isSeparator =
        (typed.isPunct() || typed == QLatin1Char(' ')) && text().contains(typed);
    if (!isSeparator || before != m_advancedTo || !lineEdit()->hasSelectedText())
        DrawnSpinBox::keyPressEvent(event);
    if (typed.isNull())  // Shift comes before a colon
        return;
    m_advancedTo = typed.isDigit() && currentSection() != before ? currentSection() : NoSection;
    const bool isInPart = typed.isDigit() && !lineEdit()->hasSelectedText();
    m_typedTo = isInPart ? lineEdit()->cursorPosition() : -1;
}

/// For the first digit: Qt takes it only where one is missing or selected.
void QVXDateTimeEdit::selectPart()
{
    QLineEdit *edit = lineEdit();
    const QString selected = edit->selectedText();
    if (selected.isEmpty() && text() != textFromDateTime(dateTime()))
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
    if (event->type() == QEvent::MouseButtonPress)
        m_typedTo = -1;
    return DrawnSpinBox::eventFilter(object, event);
}
