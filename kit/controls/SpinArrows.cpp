#include "SpinArrows.h"

#include "QVXBaseButton.h"

#include <QAbstractSpinBox>

SpinArrows::SpinArrows(QAbstractSpinBox *owner, std::function<void(int)> step)
    : QObject(owner)
    , m_owner(owner)
    , m_step(std::move(step))
    , m_up(makeButton(1))
    , m_down(makeButton(-1))
{
}

QVXBaseButton *SpinArrows::makeButton(int steps)
{
    auto *button = new QVXBaseButton(m_owner);
    button->setFocusPolicy(Qt::NoFocus);
    button->setAutoRepeat(true);
    button->hide();
    connect(button, &QVXBaseButton::pressed, this, [this, steps] {
        // Listeners ignore changes of a spin box that is not being edited.
        m_owner->setFocus(Qt::MouseFocusReason);
        m_step(steps);
    });
    return button;
}

bool SpinArrows::setImages(const QString &up, const QString &down, bool nineGrid)
{
    const bool loaded =
        m_up->setButtonImage(up, nineGrid) && m_down->setButtonImage(down, nineGrid);
    m_up->setVisible(loaded);
    m_down->setVisible(loaded);
    return loaded;
}

void SpinArrows::place()
{
    // Outwards from the middle, less a pixel of frame at the edges.
    const int x = m_owner->width() - m_up->width();
    const int middle = m_owner->height() / 2;
    m_up->move(x, middle - m_up->height());
    m_down->move(x, middle);
}

int SpinArrows::textMargin() const
{
    return m_up->isHidden() ? 0 : m_up->width() * 2 / 3;
}
