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

constexpr int kSignLineTop = 30;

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

std::vector<QAuxiliaryLineDelegate::Line> QAuxiliaryLineDelegate::nearLines() const
{
    std::vector<Line> lines;
    for (const int x : m_nearLines)
        addIfInSight(lines, x + m_lineWidth / 2, 0, m_lineWidth, m_magnetLineColor);
    return lines;
}

std::vector<QAuxiliaryLineDelegate::Line> QAuxiliaryLineDelegate::playLines() const
{
    std::vector<Line> lines;
    if (m_playControl && m_playControl->playEnable())
        addIfInSight(lines, TimelineInfo()->timeConvertVisiblePos(m_playControl->playTime()),
                     m_playControl->sliderBtnTop(), 0, m_playLineColor);
    return lines;
}

std::vector<QAuxiliaryLineDelegate::Line> QAuxiliaryLineDelegate::signLines() const
{
    std::vector<Line> lines;
    if (!m_signs || !m_signs->isVisible() || !m_signs->isShowSingLine())
        return lines;
    for (int i = 0; i < m_signs->count(); ++i) {
        const QTimeSignInfo *sign = m_signs->at(i);
        const QPalette::ColorGroup group = sign->selected ? QPalette::Active : QPalette::Inactive;
        addIfInSight(lines, TimelineInfo()->timeConvertVisiblePos(sign->time), kSignLineTop, 0,
                     m_signs->palette().color(group, QPalette::Link));
    }
    return lines;
}

void QAuxiliaryLineDelegate::addIfInSight(std::vector<Line> &lines, int contentX, int top,
                                          int lineWidth, const QColor &color) const
{
    const QScrollBar *scrollBar = TimelineInfo()->getViewHScorllBar();
    const int x = contentX - (scrollBar ? scrollBar->value() : 0);
    if (x + lineWidth >= 0 && x - lineWidth <= width())
        lines.push_back({x, top, lineWidth, color});
}

void QAuxiliaryLineDelegate::refreshLines()
{
    std::vector<Line> now;
    for (const std::vector<Line> &kind : {nearLines(), playLines(), signLines()})
        now.insert(now.end(), kind.begin(), kind.end());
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
    drawNearLine(&painter);
    drawPlayLine(&painter);
    drawTimeSignLine(&painter);
}

void QAuxiliaryLineDelegate::drawLines(QPainter *painter, const std::vector<Line> &lines) const
{
    for (const Line &line : lines) {
        painter->setPen(QPen(line.color, line.width, Qt::SolidLine, Qt::SquareCap, Qt::BevelJoin));
        painter->drawLine(line.x, line.top, line.x, height());
    }
}
