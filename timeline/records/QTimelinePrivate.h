#pragma once

#include <QString>

class QFont;
class QScrollBar;

/// The scale between time and pixels that all parts of one timeline share. Positions count from
/// time 0, before any scrolling.
class QTimelinePrivate
{
public:
    void setSecondPixelLen(double pixels) { m_secondPixelLen = pixels; }
    double getSecondPixelLen() const { return m_secondPixelLen; }
    /// The scroll bar that ruler and tracks share; its owner keeps it.
    void setViewHScorllBar(QScrollBar *scrollBar) { m_viewHScrollBar = scrollBar; }
    QScrollBar *getViewHScorllBar() const { return m_viewHScrollBar; }
    /// Length of the whole timeline; 0 when it follows its blocks.
    void setFixedTimeLength(qint64 length) { m_fixedTimeLength = length; }
    qint64 fixedTimeLength() const { return m_fixedTimeLength; }

    qint64 PosConvertTime(int x) const;
    /// The exact position, for lengths and drawing between pixels.
    double timeConvertPos(qint64 time) const;
    /// The pixel column in which `time` is drawn, well within the range of an int.
    int timeConvertVisiblePos(qint64 time) const;

    /// The whole pixel nearest to a position.
    static int visiblePixel(double position);

    static bool equalDouble(double a, double b);

    /// "01:02:03.456"; a negative time counts as 0.
    static QString timeConvertSting(qint64 time);
    /// Breaks a text of tips into lines of this width, at blanks if it can.
    static QString splitStringline(const QString &text, const QFont &font, int widthPx = 200);
    /// The first `maxLines` lines, followed by "..." when there are more.
    static QString cutStringLine(const QString &text, int maxLines);

private:
    double m_secondPixelLen = 2.0;
    QScrollBar *m_viewHScrollBar = nullptr;
    qint64 m_fixedTimeLength = 0;
};
