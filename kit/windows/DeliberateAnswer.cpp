#include "DeliberateAnswer.h"

#include <QAbstractButton>
#include <QKeyEvent>

DeliberateAnswer::DeliberateAnswer(QAbstractButton &answer)
    : DisabledUntilCalm(answer)
{
    begin();
}

bool DeliberateAnswer::eventFilter(QObject *watched, QEvent *event)
{
    DisabledUntilCalm::eventFilter(watched, event);
    if (event->type() != QEvent::KeyPress)
        return false;
    const auto *key = static_cast<const QKeyEvent *>(event);
    return key->key() != Qt::Key_Escape && (!isCalm() || key->isAutoRepeat());
}
