#pragma once

#include <QImage>
#include <QWidget>

/// Horizontal progress bar, drawn from a picture for its track and one for its fill. Both keep
/// their own height and stand in the middle of the widget.
class QVXBaseProgress : public QWidget
{
    Q_OBJECT

public:
    explicit QVXBaseProgress(QWidget *parent = nullptr);

    void setRange(double minimum, double maximum);
    double minimum() const { return m_minimum; }
    double maximum() const { return m_maximum; }
    double value() const { return m_value; }

    /// Clamped into the range. A value that differs by less than 1e-6 is ignored.
    void setValue(double value);
    void setValue(int value) { setValue(double(value)); }

    /// 1 is horizontal, the only one there is.
    void setProgressPolicy(int policy) { Q_UNUSED(policy) }
    /// Kept for callers that switch the text off; none is drawn.
    void setFormat(const QString &format) { m_format = format; }
    QString format() const { return m_format; }

    /// Single pictures, no strips; a missing file leaves the former one.
    void setTopImage(const QString &file);
    void setBottomImage(const QString &file);

signals:
    /// After every change, also by code.
    void valueChanged(double value);

protected:
    void paintEvent(QPaintEvent *event) override;

    /// Room between the widget's edges and the ends of the bar.
    void setInsets(int start, int end);
    int startInset() const { return m_startInset; }
    int endInset() const { return m_endInset; }
    /// Where the fill ends, from the widget's left edge.
    double valuePosition() const;

private:
    void drawBar(QPainter &painter, const QImage &image, int end) const;

    double m_minimum = 0;
    double m_maximum = 100;
    double m_value = 0;
    QString m_format;
    QImage m_fill;
    QImage m_track;
    int m_startInset = 0;
    int m_endInset = 0;
};
