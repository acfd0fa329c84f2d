#pragma once

#include <QProgressBar>

/// A progress bar that a delegate paints into cells, as it does with a `QVXStyleButton`.
class QVXStyleProgress : public QProgressBar
{
    Q_OBJECT

public:
    using QProgressBar::QProgressBar;
};
