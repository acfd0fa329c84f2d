#pragma once

#include "DrawnSpinBox.h"

#include <QDateTimeEdit>

/// Edit for dates and times, drawn from images. Arrows, wheel and keys step the part that was
/// chosen since the field has the keyboard focus, before that the seconds.
class QVXDateTimeEdit : public DrawnSpinBox<QDateTimeEdit>
{
    Q_OBJECT

public:
    explicit QVXDateTimeEdit(QWidget *parent = nullptr);

    /// A time goes on over the full minute and hour.
    void stepBy(int steps) override;
    QValidator::State validate(QString &text, int &position) const override;

protected:
    StepEnabled stepEnabled() const override;
    void focusInEvent(QFocusEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    /// As many whole steps away as the range has room for; null where only Qt knows the length of a
    /// step, as of a month.
    QTime steppedTime(int steps) const;
    void selectPart();
    void selectLastDigit();
    void noteTyped(const QKeyEvent &event);
    void takeWholeTime();
    bool takeThreeParts(bool isThirdDigit);

    /// Where the field has gone by itself with the last character, which completed a part.
    Section m_advancedTo = NoSection;
    /// Place of the cursor after the last digit, while its part can take another one.
    int m_typedTo = -1;
    int m_added = 0;  // letters that the last key added to the text

    bool m_isTyping = false;          // while a key is handled, but none that pastes
    QString m_typed;                  // in one go
    Section m_typedFrom = NoSection;  // where that began
    QTime m_typedOver;                // the time before it
};
