#pragma once

#include <QObject>

/// To be made when a click closes a window: if it is the first of a double click, the second does
/// nothing. It would go to what was behind the window. Deletes itself at the next click.
class ClosingClick : public QObject
{
    Q_OBJECT

public:
    explicit ClosingClick(QObject *owner);

    bool eventFilter(QObject *object, QEvent *event) override;
};
