#pragma once

#include "QVXProjectPalette.h"

#include <QPair>
#include <QString>

#include <map>

class QWidget;

namespace VX_UI {

/// Kinds of controls that the product dresses through the registry; any other number may be used.
enum VXControlStyleType : int {
    VXButton = 2,
    VXLineEdit = 12,
    VXDialog = 23,
};

}  // namespace VX_UI

/// Functions that give controls their look, by kind of control and tag name. GUI thread only.
class QVXInitStyleManager
{
public:
    /// Takes the address of the control's `QWidget`.
    using StyleFunction = void (*)(void *);

    static QVXInitStyleManager *getInstance();

    /// Registers or replaces. An empty tag means "Common", here and below.
    void setControlStyleFun(VX_UI::VXControlStyleType type, StyleFunction function,
                            const QString &tag);
    /// Dresses the widget when a function is registered for it. The note has no influence.
    void InitStyle(QWidget *widget, VX_UI::VXControlStyleType type, const QString &tag,
                   const QString &note) const;

    QVXProjectPalette projectPalette() const { return m_palette; }
    void setProjectPalette(const QVXProjectPalette &palette) { m_palette = palette; }

private:
    QVXInitStyleManager() = default;

    std::map<QPair<int, QString>, StyleFunction> m_functions;
    QVXProjectPalette m_palette;
};
