#include "QBlockTipsWgt.h"

#include "QTimelinePrivate.h"

#include <QFontMetrics>
#include <QGraphicsDropShadowEffect>
#include <QPainter>

#include <algorithm>

namespace {

constexpr int kMinWidth = 50;
constexpr int kMaxLineWidth = 500;
constexpr int kMarginX = 10;
constexpr int kMarginY = 5;
constexpr int kShadowRadius = 5;

QSize lineSize(const QFontMetrics &metrics, const QString &line)
{
    return metrics.boundingRect(QRect(), Qt::TextSingleLine, line).size();
}

}  // namespace

QBlockTipsWgt::QBlockTipsWgt(QWidget *parent)
    : QWidget(parent)
{
    setWindowFlag(Qt::FramelessWindowHint);
    setAttribute(Qt::WA_TranslucentBackground);
    setMinimumWidth(kMinWidth);
    setShadowEffect(Qt::gray, kShadowRadius);
}

QBlockTipsWgt::~QBlockTipsWgt() = default;

void QBlockTipsWgt::setText(const QString &text)
{
    calcTextSize(text);
    calcBoxRect();
    update();
}

void QBlockTipsWgt::setShadowEffect(const QColor &color, int blurRadius)
{
    if (!m_shadow) {
        m_shadow = new QGraphicsDropShadowEffect(this);
        setGraphicsEffect(m_shadow);
    }
    m_shadow->setOffset(0, 0);
    m_shadow->setColor(color);
    m_shadow->setBlurRadius(blurRadius);
}

void QBlockTipsWgt::setBorderRadius(int radius)
{
    m_borderRadius = radius;
}

QSize QBlockTipsWgt::calcTextSize(const QString &text)
{
    m_displayText.clear();
    m_textSize = QSize(0, 0);
    if (text.isEmpty())
        return m_textSize;
    QStringList lines;
    for (const QString &part : text.split('\n'))
        lines += splitStringline(part).split('\n');
    const QFontMetrics metrics = fontMetrics();
    for (const QString &line : qAsConst(lines)) {
        const QSize size = lineSize(metrics, line);
        m_textSize.rwidth() = std::max(m_textSize.width(), size.width());
        m_textSize.rheight() += size.height();
    }
    m_textSize.rwidth() = std::max(m_textSize.width(), minimumWidth());
    m_displayText = lines.join('\n');
    return m_textSize;
}

void QBlockTipsWgt::calcBoxRect()
{
    resize(m_textSize.width() + 2 * kMarginX, m_textSize.height() + 2 * kMarginY);
}

QString QBlockTipsWgt::splitStringline(const QString &line) const
{
    return QTimelinePrivate::splitStringline(line, font(), kMaxLineWidth);
}

void QBlockTipsWgt::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(palette().color(QPalette::Window));
    painter.drawRoundedRect(rect(), m_borderRadius, m_borderRadius);
    painter.setPen(palette().color(QPalette::Text));
    painter.drawText(QRect(QPoint(kMarginX, kMarginY), m_textSize), Qt::AlignLeft | Qt::AlignTop,
                     m_displayText);
}

void QBlockTipsWgt::mousePressEvent(QMouseEvent *)
{
    close();
}
