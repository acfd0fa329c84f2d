#pragma once

#include <QWidget>

class QGraphicsDropShadowEffect;

/// The box beside a block that tells what a gesture does to it. Sizes itself to its text, which it
/// wraps; closes on a click.
class QBlockTipsWgt : public QWidget
{
    Q_OBJECT

public:
    explicit QBlockTipsWgt(QWidget *parent);
    ~QBlockTipsWgt() override;

    void setText(const QString &text);
    void setShadowEffect(const QColor &color, int blurRadius);
    void setBorderRadius(int radius);

    /// Wraps the text and measures it.
    QSize calcTextSize(const QString &text);
    /// Resizes the box to the text measured last.
    void calcBoxRect();
    /// Breaks a line at blanks, and words that are too long anywhere.
    QString splitStringline(const QString &line) const;

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    QGraphicsDropShadowEffect *m_shadow = nullptr;  // the widget's effect, owned by it
    int m_borderRadius = 3;
    QString m_displayText;  // wrapped
    QSize m_textSize{-1, -1};
};
