#pragma once

#include <QObject>

/// While it lives, a key that is held triggers a shortcut without auto-repeat only once.
///
/// That is Qt's task, but X reports the repeats as releases and presses, and Qt knows them only
/// when it gets both at once. On a busy machine it takes half of them for keys that are pressed
/// anew.
class HeldKeys : public QObject
{
    Q_OBJECT

public:
    HeldKeys();

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    // The last release: a hand cannot press the key again within the same millisecond.
    int m_releasedKey = 0;
    ulong m_releaseTime = 0;

    bool m_isRepeat = false;  // of the key that was pressed last
};
