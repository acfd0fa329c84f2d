#include "QTLMotionEventFilter.h"

#include "QFileMotionBlockChunk.h"
#include "QMediaBlockChunk.h"
#include "QTLMotionController.h"
#include "QTLMotionManager.h"
#include "QTrackBlockDelegate.h"
#include "QTrackManager.h"
#include "UndoBracket.h"

QTLMotionEventFilter::QTLMotionEventFilter(QWidget *trackView)
    : QTLBaseTrackViewEventFilter(trackView)
    , m_manager(new QTLMotionManager(this))
{
    InstallEventFilter();
    setDragAcceptFormat(QStringLiteral("image/x-timeLine-motion"));
}

QTLMotionEventFilter::~QTLMotionEventFilter() = default;

void QTLMotionEventFilter::reRefresh()
{
    QTLBaseTrackViewEventFilter::reRefresh();
    showButtonState(nullptr, QTLMotionController::ButtonNormal);
    resetDrag();
}

void QTLMotionEventFilter::deletedBlockChunk(QMediaBlockChunk *block, bool final)
{
    QTLBaseTrackViewEventFilter::deletedBlockChunk(block, final);
    if (!final)
        return;
    if (block == m_operatedBlock)
        showButtonState(nullptr, QTLMotionController::ButtonNormal);
    if (block == dragTarget())
        setDragTarget(nullptr);
}

QTLMotionManager *QTLMotionEventFilter::motionManager() const
{
    return m_manager;
}

QTLMotionDelegate *QTLMotionEventFilter::motionDelegate() const
{
    return blockDelegate() ? blockDelegate()->motionDelegate() : nullptr;
}

QFileMotionBlockChunk *QTLMotionEventFilter::createFileMotionChunk(QMediaBlockChunk *block)
{
    if (!TL::takesMotions(block))
        return nullptr;
    auto *motion = new QFileMotionBlockChunk;
    motion->setParentMediaChunk(block);
    return motion;
}

void QTLMotionEventFilter::releaseFileMotionChunk(QFileMotionBlockChunk *motion)
{
    delete motion;
}

QMotionBlockChunk *QTLMotionEventFilter::addFileMotionChunk(QFileMotionBlockChunk *motion)
{
    auto *block =
        motion ? dynamic_cast<QMediaBlockChunk *>(motion->getParentMediaChunk()) : nullptr;
    if (!TL::takesMotions(block))
        return nullptr;
    const UndoBracket bracket(undoManager(), QStringLiteral("file->code add Motion medias"));
    return addCopy(block, *motion);
}

void QTLMotionEventFilter::removeMotionSynchr(QMotionBlockChunk *motion)
{
    if (!QTLMotionManager::blockOf(motion))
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

bool QTLMotionEventFilter::addMotionRefresh(QMediaBlockChunk *block, QMotionBlockChunk *motion)
{
    return insetMotionRefresh(block, motion, -1);
}

bool QTLMotionEventFilter::insetMotionRefresh(QMediaBlockChunk *block, QMotionBlockChunk *motion,
                                              int index)
{
    if (!block || !motion)
        return false;
    announceEdit();
    return m_manager->insertMotion(block, motion, index);
}

void QTLMotionEventFilter::restoreMotion(QMediaBlockChunk *block, const QMotionBlockChunk &copy,
                                         int index)
{
    QMotionBlockChunk *motion = m_manager->createMotionChunk();
    motion->copyMotionData(copy);
    announceEdit();
    m_manager->restoreMotion(block, motion, index);
}

void QTLMotionEventFilter::announceEdit()
{
    if (QTrackManager *tracks = trackManager())
        tracks->trackOpeateChange();
    repaint();
}

/// Null when the block refuses it.
QMotionBlockChunk *QTLMotionEventFilter::addCopy(QMediaBlockChunk *block,
                                                 const QMotionBlockChunk &motion)
{
    std::unique_ptr<QMotionBlockChunk> copy(m_manager->createMotionChunk());
    copy->copyMotionData(motion);
    repaint();
    return m_manager->addMotionChunk(block, copy.get()) ? copy.release() : nullptr;
}
