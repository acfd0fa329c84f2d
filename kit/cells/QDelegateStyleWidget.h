#pragma once

#include "FusionProxyStyle.h"

#include <QImage>

#include <array>

/// Paints the push button of a `QVXStyleButton` from one of four pictures: normal, hover, pressed,
/// disabled. Without pictures the button looks like any other.
class QDelegateStyleWidget : public FusionProxyStyle
{
    Q_OBJECT

public:
    using Cells = std::array<QImage, 4>;

    explicit QDelegateStyleWidget(QWidget *button);

    void setCells(const Cells &cells) { m_cells = cells; }
    void setNineGrid(bool on) { m_nineGrid = on; }

    void drawControl(ControlElement element, const QStyleOption *option, QPainter *painter,
                     const QWidget *widget = nullptr) const override;
    virtual void DrawButton(const QStyleOption *option, QPainter *painter,
                            const QWidget *widget) const;
    virtual void DrawBackground(const QStyleOption *option, QPainter *painter,
                                const QWidget *widget) const;
    /// Draws nothing: these buttons show no text.
    virtual void DrawBottonText(const QStyleOption *, QPainter *, const QWidget *) const {}

private:
    Cells m_cells;
    bool m_nineGrid = false;
};
