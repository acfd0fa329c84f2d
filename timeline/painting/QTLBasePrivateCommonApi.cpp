#include "QTLBasePrivateCommonApi.h"

#include "QTimelinePrivate.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"

#include <QPainter>
#include <QScrollBar>

namespace {

constexpr double kShadeShare = 0.2;  // of the width, at each end
constexpr int kWidestShadePx = 50;

bool s_editSpeedEnable = false;

}  // namespace

QTLBasePrivateCommonApi::QTLBasePrivateCommonApi(const QString &selfName)
    : m_selfName(selfName)
{
}

QTLBasePrivateCommonApi::~QTLBasePrivateCommonApi() = default;

QFont QTLBasePrivateCommonApi::font() const
{
    return m_font;
}

void QTLBasePrivateCommonApi::setFont(const QFont &font)
{
    m_font = font;
}

QPalette QTLBasePrivateCommonApi::palette() const
{
    return m_palette;
}

void QTLBasePrivateCommonApi::setPalette(const QPalette &palette)
{
    m_palette = palette;
}

void QTLBasePrivateCommonApi::setShowAcceptDraw(bool show)
{
    m_showAcceptDraw = show;
}

bool QTLBasePrivateCommonApi::isShowAcceptDraw() const
{
    return m_showAcceptDraw;
}

void QTLBasePrivateCommonApi::setSelfName(const QString &name)
{
    m_selfName = name;
}

void QTLBasePrivateCommonApi::setTimelineWgt(QVXTimeLineWgt *timeline)
{
    m_timeline = timeline;
    for (QTLBasePrivateCommonApi *child : qAsConst(m_children))
        child->setTimelineWgt(timeline);
}

void QTLBasePrivateCommonApi::addChildObject(QTLBasePrivateCommonApi *child)
{
    m_children.append(child);
    child->setTimelineWgt(m_timeline);
}

void QTLBasePrivateCommonApi::removeChildObject(QTLBasePrivateCommonApi *child)
{
    m_children.removeOne(child);
}

QTimelinePrivate *QTLBasePrivateCommonApi::TimelineInfo() const
{
    return m_timeline ? m_timeline->TimelineInfo() : nullptr;
}

bool QTLBasePrivateCommonApi::trackIsEditEnable(const QTrackItemChunk *track) const
{
    if (!m_timeline) {
        qWarning("PrivateCommon m_tlWgt is empty!");
        return false;
    }
    return m_timeline->trackViewView()->trackIsEditEnable(track);
}

int QTLBasePrivateCommonApi::viewX(qint64 time) const
{
    const QTimelinePrivate *scale = TimelineInfo();
    if (!scale)
        return 0;
    const QScrollBar *bar = scale->getViewHScorllBar();
    return scale->timeConvertVisiblePos(time) - (bar ? bar->value() : 0);
}

void QTLBasePrivateCommonApi::drawAcceptShade(QPainter *painter, const QRect &rect) const
{
    const int width = rect.width();
    const double share =
        int(width * kShadeShare) > kWidestShadePx ? double(kWidestShadePx) / width : kShadeShare;
    const QColor color = palette().color(QPalette::Active, QPalette::Highlight);
    const QColor clear(0, 0, 0, 1);
    QLinearGradient gradient(rect.left(), 0, rect.right() + 1, 0);
    gradient.setStops({{0.0, color}, {share, clear}, {1.0 - share, clear}, {1.0, color}});
    painter->fillRect(rect, gradient);
}

void QTLBasePrivateCommonApi::setEitdSpeedEnable(bool enable)
{
    s_editSpeedEnable = enable;
}

bool QTLBasePrivateCommonApi::getEditSpeedEnable()
{
    return s_editSpeedEnable;
}
