#pragma once

#include "CheckPictures.h"

#include <QPaintEvent>

/// One of Qt's check buttons, drawn from images; without them it looks as Qt draws it. It takes the
/// size of its picture and text until somebody gives it another one.
template <class Button>
class PicturedButton : public Button
{
public:
    explicit PicturedButton(QWidget *parent)
        : Button(parent)
        , m_pictures(this, [this] { return Button::sizeHint(); })
    {
    }

    /// Hides that of Qt, which would leave the old size.
    void setText(const QString &text)
    {
        Button::setText(text);
        m_pictures.fitOwner();
    }

    QSize sizeHint() const override { return m_pictures.sizeHint(); }

    QSize minimumSizeHint() const override
    {
        return m_pictures.isLoaded() ? m_pictures.sizeHint() : Button::minimumSizeHint();
    }

protected:
    virtual Qt::CheckState shownState() const = 0;

    bool hitButton(const QPoint &position) const override
    {
        return m_pictures.isLoaded() ? m_pictures.contains(position) : Button::hitButton(position);
    }

    void paintEvent(QPaintEvent *event) override
    {
        if (m_pictures.isLoaded())
            m_pictures.paint(shownState());
        else
            Button::paintEvent(event);
    }

    void changeEvent(QEvent *event) override
    {
        Button::changeEvent(event);
        if (event->type() == QEvent::FontChange)
            m_pictures.fitOwner();
    }

    CheckPictures m_pictures;
};
