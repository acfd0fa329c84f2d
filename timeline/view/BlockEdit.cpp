#include "BlockEdit.h"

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
    m_view.allMainTrackSort();
    m_view.resizeMaxWidth();
}
