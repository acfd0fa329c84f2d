#pragma once

#include <QWidget>

namespace KeyboardFocus {

/// Whether a control has to show that it has the focus. Only users who move it by keys look for it.
inline bool isShown(const QWidget &control)
{
    return control.hasFocus() && control.window()->testAttribute(Qt::WA_KeyboardFocusChange);
}

}  // namespace KeyboardFocus
