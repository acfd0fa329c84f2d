#pragma once

#include <QString>

#include <map>

class QWidget;

/// What a delegate draws inside a cell with the help of a widget.
enum controlType : int {
    PushButtonControl = 0,   // a QVXStyleButton
    ProgressBarControl = 1,  // shows QChunkControlAttribute::value
};

/// How one widget appears in the cells of one record.
struct QChunkControlAttribute
{
    bool hidden = false;     // neither drawn nor clickable
    double value = 0.0;      // of a progress bar, drawn as a whole number
    bool hoverOnly = false;  // drawn only in the row under the mouse
    bool enabled = true;     // reacts to hover and press
    QString toolTipText;     // replaces the widget's own tool tip unless empty
    controlType type = PushButtonControl;
};

/// The cell widgets of one record with their attributes. The widgets are keys only, never owned.
class QChunkControl
{
public:
    /// Registers `widget`; one that is known already starts again with fresh attributes.
    void addControl(QWidget *widget, controlType type);

    /// For changing in place; null for a widget that was never registered.
    QChunkControlAttribute *getControlAttribute(QWidget *widget);

private:
    std::map<QWidget *, QChunkControlAttribute> m_controls;
};
