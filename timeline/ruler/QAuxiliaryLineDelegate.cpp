#include "QAuxiliaryLineDelegate.h"

#include "QTLCutBtnDrawWgt.h"
#include "QTLPlayControl.h"
#include "QTimeSignInfo.h"
#include "QTimeSignView.h"
#include "QTimelinePrivate.h"
#include "QVXTimeLineWgt.h"

#include <QPainter>
#include <QScrollBar>

#include <algorithm>

namespace {

constexpr int s_signLineTop = 30;

}  // namespace

bool QAuxiliaryLineDelegate::Line::operator==(const Line &other) const
{
    return x == other.x && top == other.top && width == other.width && color == other.color;
}

QAuxiliaryLineDelegate::QAuxiliaryLineDelegate(QVXTimeLineWgt *parent)
    : QWidget(parent)
    , m_timeline(parent)
{
    setAttribute(Qt::WA_TranslucentBackground);
    setAttribute(Qt::WA_TransparentForMouseEvents);
    cutBtn();
}

QAuxiliaryLineDelegate::~QAuxiliaryLineDelegate() = default;

QTimelinePrivate *QAuxiliaryLineDelegate::TimelineInfo() const
{
    return m_timeline->TimelineInfo();
}

QTLCutBtnDrawWgt *QAuxiliaryLineDelegate::cutBtn()
{
    if (!m_cutButton) {
        m_cutButton = new QTLCutBtnDrawWgt(this);
        m_cutButton->setBackgrounColor(Qt::transparent);
        m_cutButton->hide();
        resetControlLocation();
    }
    return m_cutButton;
}

void QAuxiliaryLineDelegate::setPlayControl(QTLPlayControl *playControl)
{
    if (m_playControl)
        disconnect(m_playControl, nullptr, this, nullptr);
    m_playControl = playControl;
    if (playControl)
        connect(playControl, &QTLPlayControl::emitUpdatePlayTime, this,
                &QAuxiliaryLineDelegate::playTimeRefresh);
    resetControlLocation();
    refreshLines();
}

void QAuxiliaryLineDelegate::setTimeSignView(QTimeSignView *signs)
{
    if (m_signs)
        disconnect(m_signs, nullptr, this, nullptr);
    m_signs = signs;
    if (signs)
        connect(signs, &QTimeSignView::emitUpdateSign, this,
                &QAuxiliaryLineDelegate::timeSignRefresh);
    refreshLines();
}

void QAuxiliaryLineDelegate::clearNearLine()
{
    m_nearLines.clear();
}

void QAuxiliaryLineDelegate::addNearLine(int x)
{
    m_nearLines.push_back(x);
}

void QAuxiliaryLineDelegate::nearLineRefresh()
{
    refreshLines();
}

void QAuxiliaryLineDelegate::playTimeRefresh()
{
    refreshLines();
}

void QAuxiliaryLineDelegate::timeSignRefresh()
{
    refreshLines();
}

void QAuxiliaryLineDelegate::setMagnetLineColor(const QColor &color)
{
    m_magnetLineColor = color;
    refreshLines();
}

void QAuxiliaryLineDelegate::setPlayLineColor(const QColor &color)
{
    m_playLineColor = color;
    refreshLines();
}

void QAuxiliaryLineDelegate::setDrawLineWidth(int width)
{
    m_lineWidth = width;
    refreshLines();
}

/// The split button lies over the tracks, below the ruler.
void QAuxiliaryLineDelegate::resetControlLocation()
{
    const int top = m_playControl ? m_playControl->height() : 0;
    if (m_cutButton)
        m_cutButton->setGeometry(0, top, width(), height() - top);
}

void QAuxiliaryLineDelegate::resizeEvent(QResizeEvent *event)
{
    QWidget::resizeEvent(event);
    resetControlLocation();
}

void QAuxiliaryLineDelegate::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    resetControlLocation();
}

/// In the order in which they are painted.
std::vector<QAuxiliaryLineDelegate::Line> QAuxiliaryLineDelegate::lines() const
{
    const QTimelinePrivate *scale = TimelineInfo();
    const QScrollBar *scrollBar = scale->getViewHScorllBar();
    const int scrolled = scrollBar ? scrollBar->value() : 0;
    std::vector<Line> lines;
    const auto add = [&](int x, int top, int lineWidth, const QColor &color) {
        if (x + lineWidth >= 0 && x - lineWidth <= width())
            lines.push_back({x, top, lineWidth, color});
    };
    for (const int x : m_nearLines)
        add(x + m_lineWidth / 2 - scrolled, 0, m_lineWidth, m_magnetLineColor);
    if (m_playControl && m_playControl->playEnable())
        add(scale->timeConvertVisiblePos(m_playControl->playTime()) - scrolled,
            m_playControl->sliderBtnTop(), 0, m_playLineColor);
    if (m_signs && m_signs->isVisible() && m_signs->isShowSingLine()) {
        for (int i = 0; i < m_signs->count(); ++i) {
            const QTimeSignInfo *sign = m_signs->at(i);
            add(scale->timeConvertVisiblePos(sign->time) - scrolled, s_signLineTop, 0,
                m_signs->palette().color(sign->selected ? QPalette::Active : QPalette::Inactive,
                                         QPalette::Link));
        }
    }
    return lines;
}

void QAuxiliaryLineDelegate::refreshLines()
{
    const std::vector<Line> now = lines();
    const auto updateMissing = [this](const std::vector<Line> &some,
                                      const std::vector<Line> &others) {
        for (const Line &line : some) {
            if (std::find(others.begin(), others.end(), line) == others.end())
                updateStrip(line);
        }
    };
    updateMissing(m_drawnLines, now);
    updateMissing(now, m_drawnLines);
    m_drawnLines = now;
}

void QAuxiliaryLineDelegate::updateStrip(const Line &line)
{
    const int half = line.width / 2 + 1;
    update(QRect(line.x - half, line.top, 2 * half + 1, height() - line.top));
}

void QAuxiliaryLineDelegate::paintEvent(QPaintEvent *)
{
    // Scrolling and zooming move the lines without a word. If this event covers only a part of
    // them, the rest follows.
    refreshLines();
    QPainter painter(this);
    for (const Line &line : m_drawnLines) {
        painter.setPen(QPen(line.color, line.width, Qt::SolidLine, Qt::SquareCap, Qt::BevelJoin));
        painter.drawLine(line.x, line.top, line.x, height());
    }
}
