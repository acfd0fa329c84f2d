#pragma once

#include "DisabledUntilCalm.h"

class QAbstractButton;

/// Protects an answer that loses work: it is disabled until the hand is calm. Of the keys only
/// Escape counts until then, and a key that is held never does.
class DeliberateAnswer : public DisabledUntilCalm
{
    Q_OBJECT

public:
    /// To be made before the question is shown, which owns it.
    explicit DeliberateAnswer(QAbstractButton &answer);

    bool eventFilter(QObject *watched, QEvent *event) override;
};
