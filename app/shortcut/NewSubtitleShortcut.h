#pragma once

#include <QKeySequence>

/// The key that makes a new subtitle line, as the user has stored it. GUI thread only.
struct NewSubtitleShortcut
{
    Qt::Key key = Qt::Key_Return;
    Qt::KeyboardModifiers modifiers = Qt::NoModifier;

    static NewSubtitleShortcut read();
    void save() const;

    /// As it takes effect: a key of the keypad is the same as its twin, Enter as Return.
    NewSubtitleShortcut withoutKeypad() const;
    /// As the menu has it.
    QKeySequence sequence() const;
    /// With the names that the keyboards of this system bear.
    QString text() const;
};
