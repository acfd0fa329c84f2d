#include "QTLMediaSignEventFilter.h"

#include "QMediaBlockChunk.h"
#include "QTLMediaSignController.h"
#include "QTimeSignInfo.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "TreeRange.h"

#include <QKeyEvent>

namespace {

/// Calls `visit(block, markers)` for every block that has markers.
template <class Visit>
void visitMarkers(const QTrackView *view, Visit visit)
{
    if (!view->trackManager())
        return;
    for (const QTrackItemChunk *track : tracksOf(*view->trackManager()->trackChunks())) {
        for (QMediaBlockChunk *block : blocksOf(*track)) {
            QTLMediaSignController *controller = block->signControllerIfAny();
            if (controller && !controller->signList()->empty())
                visit(block, *controller);
        }
    }
}

}  // namespace

QTLMediaSignEventFilter::QTLMediaSignEventFilter(QWidget *trackView)
    : QTLBaseTrackViewEventFilter(trackView)
{
    InstallEventFilter();
}

QTLMediaSignEventFilter::~QTLMediaSignEventFilter() = default;

bool QTLMediaSignEventFilter::keyPress(QKeyEvent *event)
{
    if (event->modifiers() == Qt::ControlModifier)
        m_ctrlHeld = true;
    return false;
}

bool QTLMediaSignEventFilter::keyRelease(QKeyEvent *event)
{
    if (!event->modifiers().testFlag(Qt::ControlModifier))
        m_ctrlHeld = false;
    return false;
}

int QTLMediaSignEventFilter::indexOf(QMediaBlockChunk *block, qint64 time) const
{
    QTLMediaSignController *controller = block ? block->signControllerIfAny() : nullptr;
    for (int i = 0; controller && i < int(controller->signList()->size()); ++i) {
        if (controller->signList()->at(size_t(i))->time == time)
            return i;
    }
    return -1;
}

QTimeSignInfo *QTLMediaSignEventFilter::at(QMediaBlockChunk *block, int index) const
{
    QTLMediaSignController *controller = block ? block->signControllerIfAny() : nullptr;
    const bool exists = controller && index >= 0 && index < int(controller->signList()->size());
    return exists ? controller->signList()->at(size_t(index)) : nullptr;
}

QTimeSignInfo *QTLMediaSignEventFilter::fineOpearteSign(const QPoint &,
                                                        QMediaBlockChunk **block) const
{
    *block = nullptr;
    return nullptr;
}

QTimeSignInfo *QTLMediaSignEventFilter::addMediaSign(QMediaBlockChunk *, qint64)
{
    return nullptr;
}

QTimeSignInfo *QTLMediaSignEventFilter::addMediaSign(QMediaBlockChunk *, const QTimeSignInfo &)
{
    return nullptr;
}

bool QTLMediaSignEventFilter::removeMediaSign(QMediaBlockChunk *, qint64)
{
    return false;
}

bool QTLMediaSignEventFilter::removeMediaSign(QMediaBlockChunk *, QTimeSignInfo *)
{
    return false;
}

void QTLMediaSignEventFilter::changeMediaSignInfo(QMediaBlockChunk *, QTimeSignInfo *,
                                                  const QTimeSignInfo &)
{
}

void QTLMediaSignEventFilter::clear()
{
    visitMarkers(trackView(), [](QMediaBlockChunk *, QTLMediaSignController &controller) {
        controller.releaseAll();
    });
    trackView()->viewport()->update();
}

void QTLMediaSignEventFilter::getAllMediaNearSignPos(std::vector<qint64> &times,
                                                     QMediaBlockChunk *except) const
{
    visitMarkers(trackView(), [&](QMediaBlockChunk *block, QTLMediaSignController &) {
        if (block != except)
            getMediaValidSignTime(block, times);
    });
}

void QTLMediaSignEventFilter::getMediaValidSignTime(QMediaBlockChunk *block,
                                                    std::vector<qint64> &times)
{
    QTLMediaSignController *controller = block ? block->signControllerIfAny() : nullptr;
    if (!controller)
        return;
    for (const QTimeSignInfo *sign : *controller->signList()) {
        const qint64 offset = sign->time - block->getPlayTrimStartTime();
        if (offset > 0 && offset < block->getPlayDuration())
            times.push_back(block->getPlayStartTime() + offset);
    }
}

void QTLMediaSignEventFilter::updateNearLine(QAuxiliaryLineDelegate *) {}
