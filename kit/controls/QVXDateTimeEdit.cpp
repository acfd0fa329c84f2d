#include "QVXDateTimeEdit.h"

QVXDateTimeEdit::QVXDateTimeEdit(QWidget *parent)
    : DrawnSpinBox(parent)
{
}

/// A time can be typed as it is shown: the separator after a complete part does not go on again.
void QVXDateTimeEdit::keyPressEvent(QKeyEvent *event)
{
    const QChar typed = event->text().isEmpty() ? QChar() : event->text().front();
    const Section before = currentSection();
    const bool isSeparator =
        (typed.isPunct() || typed == QLatin1Char(' ')) && text().contains(typed);
    if (!isSeparator || before != m_advancedTo || !lineEdit()->hasSelectedText())
        DrawnSpinBox::keyPressEvent(event);
    if (!typed.isNull())  // Shift comes before a colon
        m_advancedTo = typed.isDigit() && currentSection() != before ? currentSection() : NoSection;
}
