#pragma once

class QWidget;

/// The way windows of the program disappear.
class QDialogColseAnimation
{
public:
    /// Fades the window out in 400 ms, then closes it. A call while that runs has no effect.
    static void ColseTransparentAnimation(QWidget &window);
    static bool isRunning(const QWidget &window);
    /// A window that is fading out stays; others are left alone.
    static void keepOpen(QWidget &window);
};
