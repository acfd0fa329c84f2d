#pragma once

#include <QColor>
#include <QImage>
#include <QMargins>
#include <QRect>
#include <QString>

#include <array>

class QEvent;
class QMouseEvent;
class QPaintEvent;
class QPainter;
class QWidget;

/// The drawn side of edit-like controls: a strip of four cells (normal, hover, pressed or checked,
/// disabled) as background, an icon and a text. Second base of a widget class, which overrides
/// Qt's handlers and calls the functions `...EventDraw` in them. GUI thread only.
class QVXBaseRectImageDraw
{
public:
    /// When the mouse wheel changes the control's value.
    enum WheelPolicy {
        WheelAlways = 0,
        WheelNever = 1,
        WheelWithFocus = 2,
    };

    /// `owner` is the widget that this object is a base of; null draws and reacts to nothing.
    explicit QVXBaseRectImageDraw(QWidget *owner);
    virtual ~QVXBaseRectImageDraw();
    QVXBaseRectImageDraw(const QVXBaseRectImageDraw &) = delete;
    QVXBaseRectImageDraw &operator=(const QVXBaseRectImageDraw &) = delete;

    /// Drops the former image; false when there is no such file.
    bool setBackgroundImage(const QString &file);
    /// Whether a background image is set.
    bool isCustomDraw() const { return !m_cells[0].isNull(); }

    /// Background, icon and text; nothing without a background image.
    void paintEvent(QPaintEvent *event);

    void setDrawText(const QString &text);
    QString drawText() const { return m_text; }
    void setTextDrawable(bool drawable) { m_textDrawable = drawable; }
    void setAlignment(Qt::Alignment alignment);
    Qt::Alignment alignment() const { return m_alignment; }
    void setDrawTextMargins(int left, int top, int right, int bottom);
    void setDrawTextMargins(const QMargins &margins);
    QMargins drawTextMargins() const { return m_textMargins; }
    void setTextColor(const QColor &normal, const QColor &hover, const QColor &pressed,
                      const QColor &disabled);

    /// At double density; null drops the icon.
    void setRectIcon(const QImage &icon);
    void setIconRect(const QRect &rect) { m_iconRect = rect; }

    /// Whether background and text follow hover and press, or only the enabled state.
    void setBtnMode(bool on) { m_btnMode = on; }
    bool isBtnMode() const { return m_btnMode; }
    /// Whether the icon is a strip of four cells that follows the state.
    void setIconBtnMode(bool on) { m_iconBtnMode = on; }
    bool IsIconBtnMode() const { return m_iconBtnMode; }
    /// A checked control shows the third cell and, in button mode, the third text colour.
    void setCheckState(bool checked);

    void mousePressEventDraw(QMouseEvent *event);
    void mouseReleaseEventDraw(QMouseEvent *event);
    void enterEventDraw(QEvent *event);
    void leaveEventDraw(QEvent *event);
    void changeEventDraw(QEvent *event);
    void resetBtnState();

    /// With `WheelWithFocus` the wheel doesn't bring the focus either.
    void setWheelEnablePolicy(WheelPolicy policy);
    WheelPolicy getWheelEnablePolicy() const { return m_wheelPolicy; }
    /// Whether the policy lets the wheel change the value now.
    bool isWheelEnabled() const;

protected:
    virtual void drawBackgroundImage(QPainter &painter);
    virtual void drawIcon(QPainter &painter);
    virtual void drawRectText(QPainter &painter);

private:
    enum State { Normal, Hover, Pressed, Disabled };

    State state() const;
    void setState(State state);
    void repaintOwner();

    QWidget *m_owner;
    std::array<QImage, 4> m_cells;
    std::array<QColor, 4> m_textColors{Qt::black, Qt::black, Qt::black, Qt::black};
    QString m_text;
    bool m_textDrawable = true;
    Qt::Alignment m_alignment = Qt::AlignLeft | Qt::AlignVCenter;
    QMargins m_textMargins;
    QImage m_icon;
    QRect m_iconRect;
    State m_state = Normal;
    bool m_btnMode = false;
    bool m_iconBtnMode = false;
    bool m_checked = false;
    WheelPolicy m_wheelPolicy = WheelAlways;
};
