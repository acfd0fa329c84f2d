#pragma once

#include "QVXBaseProgress.h"

#include <array>

/// Horizontal slider: a progress bar whose value the user changes with a handle.
class QVXBaseSlider : public QVXBaseProgress
{
    Q_OBJECT

public:
    explicit QVXBaseSlider(QWidget *parent = nullptr);

    /// Strip of four cells: normal, hover, pressed, disabled. A missing file changes nothing.
    void setBtnImage(const QString &file);
    /// Room between the widget's edges and the ends of the bar, at least half the handle's width.
    void setOffset(int start, int end);

signals:
    /// A left press on bar or handle. The value is still the old one.
    void sendPressEvent(QMouseEvent *event);
    void sendReleseEvent(QMouseEvent *event);
    /// After a change by the user, never by code: the value as a part of the range.
    void sendProgressValue(double part);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void leaveEvent(QEvent *event) override;

private:
    QSize handleSize() const { return m_handle[0].size() / 2; }
    QRect handleRect() const;
    void applyOffset();
    void moveHandle(int x);
    void endDrag(QMouseEvent *event);
    void setHovered(bool hovered);

    std::array<QImage, 4> m_handle;
    int m_startOffset = 0;
    int m_endOffset = 0;
    bool m_hovered = false;
    bool m_dragged = false;
    int m_mouseX = 0;  // of the last press or move that was used
    int m_grip = 0;    // from the handle's centre to the place where it was taken
};
