#pragma once

#include <Qt>

/// The key that makes a new subtitle line, as the user has stored it. GUI thread only.
struct NewSubtitleShortcut
{
    Qt::Key key = Qt::Key_Return;
    Qt::KeyboardModifiers modifiers = Qt::NoModifier;

    static NewSubtitleShortcut read();
    void save() const;
};
