#pragma once

#include <QRectF>

/// One box on the picture: a rectangle that is turned about its centre, and what may be done with
/// it. A plain value.
class QVXGOGestureSetting
{
public:
    QVXGOGestureSetting() = default;
    QVXGOGestureSetting(const QVXGOGestureSetting &) = default;
    QVXGOGestureSetting &operator=(const QVXGOGestureSetting &) = default;
    virtual ~QVXGOGestureSetting() = default;

    /// A text box: its font scale follows its size.
    bool m_bSizeCheck = false;
    bool m_bKeyframe = false;
    QRectF m_rect;        // fractions of the picture; may lie outside of it
    qint32 m_nAngle = 0;  // degrees, clockwise, any value
    // How the content lies after the box was dragged through itself.
    bool m_bHalfTurn = false;
    bool m_bMirror = false;
    double m_dScaleX = 100;  // of the font, in percent
    double m_dScaleY = 100;
    /// A text box without a size; it can be selected, but not changed.
    bool m_bEmptySize = false;
    bool m_bRotateEnable = true;
    /// Handles at the corners only.
    bool m_bCornerOnly = false;
    quint64 m_id = 0;  // of what the box stands for; 0: there is no box
};
