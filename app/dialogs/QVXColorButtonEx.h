#pragma once

#include "QVXBaseButton.h"

/// Image button that shows a colour.
class QVXColorButtonEx : public QVXBaseButton
{
    Q_OBJECT

public:
    explicit QVXColorButtonEx(QWidget *parent = nullptr);

    /// 0xAARRGGBB, here and below.
    void setColor(int color);
    int getColor() const { return m_color; }

    static QColor converColor(int color) { return QColor::fromRgba(QRgb(color)); }

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    int m_color = 0;
};
