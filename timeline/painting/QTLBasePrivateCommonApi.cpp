#include "QTLBasePrivateCommonApi.h"

#include "QTrackView.h"
#include "QVXTimeLineWgt.h"

namespace {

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

void QTLBasePrivateCommonApi::setEitdSpeedEnable(bool enable)
{
    s_editSpeedEnable = enable;
}

bool QTLBasePrivateCommonApi::getEditSpeedEnable()
{
    return s_editSpeedEnable;
}
