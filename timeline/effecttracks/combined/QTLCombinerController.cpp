#include "QTLCombinerController.h"

#include "QCombinerTrackManger.h"
#include "QTrackItemChunk.h"

QTLCombinerController::QTLCombinerController(QMediaBlockChunk *parent)
    : m_parent(parent)
{
}

QTLCombinerController::~QTLCombinerController()
{
    resetAllData();
}

void QTLCombinerController::resetAllData()
{
    QCombinerTrackManger::releaseCombinerAllMedia(this);
}

QMediaBlockChunk *QTLCombinerController::getParentChunk() const
{
    return m_parent;
}

QTrackItemChunk *QTLCombinerController::trackItemChunks()
{
    if (!m_root)
        m_root = std::make_unique<QTrackItemChunk>();
    return m_root.get();
}

QTrackItemChunk *QTLCombinerController::trackItemChunksIfAny() const
{
    return m_root.get();
}

void QTLCombinerController::copyCombinerData(QTLCombinerController *source)
{
    QCombinerTrackManger::copyCombinerController(this, source);
}
