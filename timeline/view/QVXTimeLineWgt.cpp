#include "QVXTimeLineWgt.h"

#include "QMediaBlockChunk.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackSortModel.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"
#include "UndoPause.h"

QVXTimeLineWgt::QVXTimeLineWgt(int, QWidget *parent)
    : QWidget(parent)
    , m_timelineInfo(std::make_unique<QTimelinePrivate>())
    , m_undoManager(new QVXTLUndoManager(this))
    , m_trackView(new QTrackView(this))
    , m_sortModel(new QTrackSortModel(m_trackView))
    , m_trackManager(new QTrackManager)
{
    setFocusPolicy(Qt::ClickFocus);
    QTreeNode::useCorrectVersion(true);

    m_trackManager->setTimelineWgt(this);
    m_trackManager->setUndoManager(m_undoManager);
    m_trackModel.setDatas(m_trackManager->trackChunks()->getChildrenList());
    m_sortModel->setSourceModel(&m_trackModel);
    m_sortModel->setDynamicSortFilter(true);
    m_sortModel->setFilterKeyColumn(-1);
    m_trackView->setModel(m_sortModel);
    m_trackView->setUndoManager(m_undoManager);
    m_trackView->setTrackManager(m_trackManager);

    const UndoPause pause(m_undoManager);
    setReverse(true);
    addTrackItemChunk(TrackItemAny);
    refreshEmptyTrack();
}

QVXTimeLineWgt::~QVXTimeLineWgt()
{
    // The models show tracks that go with their manager.
    m_trackView->setModel(nullptr);
    delete m_trackView;
    m_trackModel.setDatas(nullptr);
    m_trackManager->release();
}

QTrackView *QVXTimeLineWgt::trackViewView() const
{
    return m_trackView;
}

QVXTLUndoManager *QVXTimeLineWgt::undoManager() const
{
    return m_undoManager;
}

QTrackManager *QVXTimeLineWgt::trackManager(bool addReference) const
{
    if (addReference)
        m_trackManager->addRef();
    return m_trackManager;
}

QTimelinePrivate *QVXTimeLineWgt::TimelineInfo() const
{
    return m_timelineInfo.get();
}
