#include "QTLMotionEventFilter.h"

#include "QMediaBlockChunk.h"
#include "QMotionBlockChunk.h"
#include "QTLMotionManager.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "UndoBracket.h"

QTLMotionEventFilter::QTLMotionEventFilter(QWidget *trackView)
    : QTLBaseTrackViewEventFilter(trackView)
    , m_manager(new QTLMotionManager(this))
{
    InstallEventFilter();
    setDragAcceptFormat(QStringLiteral("image/x-timeLine-motion"));
}

QTLMotionEventFilter::~QTLMotionEventFilter() = default;

void QTLMotionEventFilter::deletedBlockChunk(QMediaBlockChunk *block, bool final)
{
    QTLBaseTrackViewEventFilter::deletedBlockChunk(block, final);
    if (final && block == m_pressedBlock)
        m_pressedBlock = nullptr;
}

QTLMotionManager *QTLMotionEventFilter::motionManager() const
{
    return m_manager;
}

QMotionBlockChunk *QTLMotionEventFilter::dragMotionChunk()
{
    if (!m_dragMotion)
        m_dragMotion = std::make_unique<QMotionBlockChunk>();
    return m_dragMotion.get();
}

QFileMotionBlockChunk *QTLMotionEventFilter::createFileMotionChunk(QMediaBlockChunk *)
{
    return nullptr;
}

void QTLMotionEventFilter::releaseFileMotionChunk(QFileMotionBlockChunk *) {}

QMotionBlockChunk *QTLMotionEventFilter::addFileMotionChunk(QFileMotionBlockChunk *)
{
    return nullptr;
}

void QTLMotionEventFilter::removeMotionSynchr(QMotionBlockChunk *motion)
{
    if (!motion)
        return;
    const UndoBracket bracket(undoManager(), QStringLiteral("Ui remove Motion medias"));
    removeMotionRefresh(motion);
}

void QTLMotionEventFilter::removeMotionRefresh(QMotionBlockChunk *motion)
{
    if (!motion)
        return;
    announceEdit();
    m_manager->removeMotionChunk(motion);
}

void QTLMotionEventFilter::addMotionRefresh(QMediaBlockChunk *block, QMotionBlockChunk *motion)
{
    insetMotionRefresh(block, motion, -1);
}

void QTLMotionEventFilter::insetMotionRefresh(QMediaBlockChunk *block, QMotionBlockChunk *motion,
                                              int index)
{
    if (!block || !motion)
        return;
    announceEdit();
    m_manager->insertMotion(block, motion, index);
}

void QTLMotionEventFilter::announceEdit()
{
    if (QTrackManager *tracks = trackView()->trackManager())
        tracks->trackOpeateChange();
    trackView()->viewport()->update();
}
