#pragma once

#include <QObject>

#include <functional>

class QAbstractSpinBox;
class QVXBaseButton;

/// The two image buttons at the right edge of a drawn spin box, one above, one below its middle.
class SpinArrows : public QObject
{
    Q_OBJECT

public:
    /// `step` changes the value by 1 or -1; it is called after the spin box got the keyboard focus.
    SpinArrows(QAbstractSpinBox *owner, std::function<void(int)> step);

    /// False when one of the strips is missing.
    bool setImages(const QString &up, const QString &down, bool nineGrid);
    void place();

    /// Width at the right edge that texts must leave free. The outer thirds of an arrow picture are
    /// empty, so a text may reach into the left one.
    int textMargin() const;

private:
    QVXBaseButton *makeButton(int steps);

    QAbstractSpinBox *m_owner;
    std::function<void(int)> m_step;
    QVXBaseButton *m_up;
    QVXBaseButton *m_down;
};
