#include "QTLHeadTailEventFilter.h"

#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QMediaBlockChunk.h"
#include "QTLHeadTailDelegate.h"
#include "QTLHeadTailManager.h"
#include "QTrackBlockDelegate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "UndoBracket.h"

namespace {

/// The controller of a block that has effects, else null.
QEffectController *filledController(QMediaBlockChunk *block)
{
    QEffectController *controller = block ? block->effectControllerIfAny() : nullptr;
    return controller && !controller->isEmpty() ? controller : nullptr;
}

}  // namespace

QTLHeadTailEventFilter::QTLHeadTailEventFilter(QWidget *trackView)
    : QTLBaseTrackViewEventFilter(trackView)
    , m_manager(new QTLHeadTailManager(this))
{
    InstallEventFilter();
    setDragAcceptFormat(QStringLiteral("media/x-timeLine-headTail"));
    connect(this->trackView(), &QTrackView::emitStartResize, this,
            &QTLHeadTailEventFilter::mediaOperateStart);
    connect(this->trackView(), &QTrackView::emitEndResize, this,
            &QTLHeadTailEventFilter::mediaOperateEnd);
}

QTLHeadTailEventFilter::~QTLHeadTailEventFilter()
{
    detachPreview();  // the blocks outlive the view
}

void QTLHeadTailEventFilter::reRefresh()
{
    QTLBaseTrackViewEventFilter::reRefresh();
    resetDrag();
}

void QTLHeadTailEventFilter::deletedBlockChunk(QMediaBlockChunk *block, bool final)
{
    QTLBaseTrackViewEventFilter::deletedBlockChunk(block, final);
    if (final && block == previewBlock())
        detachPreview();
}

QTLHeadTailManager *QTLHeadTailEventFilter::headTailManager() const
{
    return m_manager;
}

QTLHeadTailDelegate *QTLHeadTailEventFilter::headTailDelegate() const
{
    return blockDelegate() ? blockDelegate()->headTailDelegate() : nullptr;
}

void QTLHeadTailEventFilter::setMediaOperateHide(bool hide)
{
    m_hideWhileOperating = hide;
}

void QTLHeadTailEventFilter::setMediaOperateChangeRatio(bool change)
{
    m_changeRatio = change;
}

bool QTLHeadTailEventFilter::getMediaOperateChangeRatio() const
{
    return m_changeRatio;
}

bool QTLHeadTailEventFilter::getIsChangeRatioFollowParent(QMediaBlockChunk *block) const
{
    return m_changeRatio && filledController(block);
}

void QTLHeadTailEventFilter::deleteSelectHeadTailChunk()
{
    if (m_manager->getHeadTailSelectCount() == 0)
        return;
    if (QTrackManager *tracks = trackManager())
        tracks->trackOpeateChange();
    {
        const UndoBracket bracket(undoManager(), QStringLiteral("delete All Select HeadTail"));
        m_manager->deleteSelectTransChunk();
    }
    repaint();
}

void QTLHeadTailEventFilter::resetHeadTailCheckState()
{
    const int selected = m_manager->getHeadTailSelectCount();
    if (QTrackManager *tracks = trackManager())
        tracks->setEffectBlockCheck(false);
    if (m_manager->getHeadTailSelectCount() != selected)
        m_manager->headTailCheckStateChanged();
}

void QTLHeadTailEventFilter::syncEffectRatioToTime(QMediaBlockChunk *block)
{
    QEffectController *controller = filledController(block);
    if (!controller)
        return;
    controller->syncEffectRatioToTime();
    std::vector<QEffectHeadTailChunk *> effects;
    controller->getHeadTailList(effects);
    for (QEffectHeadTailChunk *effect : effects)
        m_manager->headTailkMoveOperated(effect);
    repaint();
}

void QTLHeadTailEventFilter::syncEffectTimeToRatio(QMediaBlockChunk *block)
{
    if (QEffectController *controller = filledController(block))
        controller->syncEffectTimeToRatio();
}

qint64 QTLHeadTailEventFilter::getHeadTailMaxRangeForMediaChunk(QMediaBlockChunk *block,
                                                                bool head) const
{
    if (!block)
        return 0;
    const QEffectController *controller = block->effectControllerIfAny();
    const QEffectHeadTailChunk *other = controller ? controller->getHeadTail(!head) : nullptr;
    return block->getBlockDuration() - (other ? other->getEffectDuration() : 0);
}

bool QTLHeadTailEventFilter::addHeadTailRefresh(QMediaBlockChunk *block,
                                                QEffectHeadTailChunk *effect, bool notify)
{
    if (!effect)
        return false;
    finishOtherGesture();
    const bool added = m_manager->addHeadTail(block, effect);
    repaint();
    if (notify)
        m_manager->headTailCheckStateChanged();
    return added;
}

void QTLHeadTailEventFilter::removeHeadTailChunk(QEffectHeadTailChunk *effect, bool notify)
{
    if (!effect)
        return;
    finishOtherGesture();
    m_manager->deleteHeadTail(effect);
    repaint();
    if (notify)
        m_manager->headTailCheckStateChanged();
}

bool QTLHeadTailEventFilter::changeHeadTailCheck(QEffectHeadTailChunk *effect, int check)
{
    if (!effect)
        return false;
    finishOtherGesture();
    effect->SetCheck(check);
    m_manager->headTailCheckStateChanged();
    repaint();
    return true;
}

bool QTLHeadTailEventFilter::changeHeadTailDurtion(QEffectHeadTailChunk *effect, qint64 duration)
{
    if (!effect)
        return false;
    finishOtherGesture();
    m_manager->changeHeadTailDuration(effect, duration);
    effect->syncHeadTailTimeToRatio();
    repaint();
    return true;
}

void QTLHeadTailEventFilter::mediaOperateStart()
{
    setDrawHide(true);
}

void QTLHeadTailEventFilter::mediaOperateEnd()
{
    setDrawHide(false);
}

void QTLHeadTailEventFilter::mediaOperatedTrimChange(QMediaBlockChunk *block, int operate)
{
    if (!block || (operate != BlockLeftChanged && operate != BlockRightChanged))
        return;
    const QTrackManager *tracks = trackManager();
    const bool insideCombined =
        block->getCombinerParent() && tracks && !tracks->getCombinedMediaChunk();
    if (insideCombined || m_changeRatio)
        syncEffectRatioToTime(block);
    else
        syncEffectTimeToRatio(block);
}

void QTLHeadTailEventFilter::setDrawHide(bool hide)
{
    QTLHeadTailDelegate *painter = m_hideWhileOperating ? headTailDelegate() : nullptr;
    if (!painter)
        return;
    painter->setHeadTailDrawHide(hide);
    repaint();
}
