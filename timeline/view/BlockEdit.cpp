#include "BlockEdit.h"

#include "QTLTransitionEventFilter.h"
#include "QTrackManager.h"
#include "QTrackView.h"

BlockEdit::BlockEdit(QTrackView &view, const QString &undoName)
    : m_view(view)
    , m_batch(view.trackManager())
    , m_bracket(view.undoManager(), undoName)
{
}

BlockEdit::~BlockEdit()
{
    m_view.transitionFilter()->deleteDisconnectBridge(true);
    m_view.trackManager()->updateMaxTime(-1);
    m_view.resizeMaxWidth();
    m_view.viewport()->update();
}
