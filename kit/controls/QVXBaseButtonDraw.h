#pragma once

#include <QColor>
#include <QImage>
#include <QRect>
#include <QString>

#include <array>

class QAbstractButton;
class QPainter;

/// The drawn side of an image button: a strip of four cells (normal, hover, pressed or checked,
/// disabled) and the text on it. Second base of a button class. GUI thread only.
class QVXBaseButtonDraw
{
public:
    /// `owner` is the button that this object is a base of.
    explicit QVXBaseButtonDraw(QAbstractButton *owner);
    virtual ~QVXBaseButtonDraw();
    QVXBaseButtonDraw(const QVXBaseButtonDraw &) = delete;
    QVXBaseButtonDraw &operator=(const QVXBaseButtonDraw &) = delete;

    /// Takes the strip, gives the button the size of one cell and the text the whole button. A
    /// missing file changes nothing and gives false.
    bool setButtonImage(const QString &file, bool nineGrid);
    bool setButtonImage(const QImage &strip, bool nineGrid);
    bool hasButtonImage() const { return !m_cells[0].isNull(); }

    /// The third colour is also that of a checked button.
    void setTextColor(const QColor &normal, const QColor &hover, const QColor &pressed,
                      const QColor &disabled);
    void setAlignment(Qt::Alignment alignment);
    /// A width of 0 reaches to the button's right edge, a height of 0 is the button's height.
    void setTextRect(const QRect &rect);

    /// Whether entering the button brings back the arrow cursor.
    void setEnterIsChangeMouse(bool change) { m_enterIsChangeMouse = change; }

protected:
    void drawButton(QPainter &painter) const;
    void enterButton();

private:
    int state() const;

    QAbstractButton *m_owner;
    std::array<QImage, 4> m_cells;
    bool m_nineGrid = false;
    std::array<QColor, 4> m_textColors{Qt::black, Qt::black, Qt::black, Qt::black};
    Qt::Alignment m_alignment = Qt::AlignCenter;
    QRect m_textRect;
    bool m_enterIsChangeMouse = true;
};
