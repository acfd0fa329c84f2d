#pragma once

#include <QAbstractButton>

/// The button below `parent` with this text, else with this tool tip. Null when there is none.
template <class Button = QAbstractButton>
Button *buttonNamed(const QWidget &parent, const QString &name,
                    Qt::FindChildOptions where = Qt::FindChildrenRecursively)
{
    Button *tipped = nullptr;
    for (Button *button : parent.findChildren<Button *>(QString(), where)) {
        if (button->text() == name)
            return button;
        if (!tipped && button->toolTip() == name)
            tipped = button;
    }
    return tipped;
}
