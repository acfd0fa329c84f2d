#include "QTLMediaBlockEvent.h"

#include "QBlockTipsWgt.h"
#include "QEffectHeadTailChunk.h"
#include "QMediaBlockChunk.h"
#include "QTimelinePrivate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"

#include <QCursor>
#include <QKeyEvent>

#include <algorithm>

namespace {

constexpr int kTipGapXPx = 2;     // between the edge of a block and its tip
constexpr int kTipGapYPx = 5;     // between the row and the tip
constexpr int kTipMarginYPx = 2;  // at the bottom of the viewport

QBlockTipsWgt *makeTip(QWidget *view)
{
    auto *tip = new QBlockTipsWgt(view);
    QPalette palette = tip->palette();
    palette.setColor(QPalette::Text, QColor(255, 255, 255));
    palette.setColor(QPalette::Window, QColor(31, 36, 42));
    tip->setPalette(palette);
    tip->hide();
    return tip;
}

}  // namespace

QTLMediaBlockEvent::QTLMediaBlockEvent(QTrackView *view)
    : QObject(view)
    , m_view(view)
    , m_tip(makeTip(view))
    , m_gesture([this] { finishGesture(); })
    , m_scroller(view, [this](QMouseEvent *move) { mouseMoveEvent(move); })
{
}

QTLMediaBlockEvent::~QTLMediaBlockEvent() = default;

void QTLMediaBlockEvent::setTrackManager(QTrackManager *manager)
{
    m_trackManager = manager;
    connect(manager, &QTrackManager::emitDeleteAllTrack, this, &QTLMediaBlockEvent::reRefresh);
    // A new block may stand in the way.
    connect(manager, &QTrackManager::emitAddedBlock, this, [this] {
        m_solver.reset();
        m_otherRows.reset();
    });
}

void QTLMediaBlockEvent::reRefresh()
{
    endGesture();
}

void QTLMediaBlockEvent::mediaDeleted(QMediaBlockChunk *bkChunk)
{
    // Undo could not go back over the deletion into the middle of a gesture.
    if (bkChunk && (m_pressedBlock || !m_blocks.empty()))
        endGesture();
}

void QTLMediaBlockEvent::headTailMediaDeleted(QEffectHeadTailChunk *headTail)
{
    if (m_pressedEffect == headTail)
        m_pressedEffect = nullptr;
}

/// At once and without anything that is done at a release: the blocks are about to go.
void QTLMediaBlockEvent::endGesture()
{
    m_scroller.stop();
    m_refreshTimer.stop();
    m_tip->hide();
    if (m_leftPressed) {
        for (QMediaBlockChunk *copy : m_copies)
            copy->getRealBodyChunk()->setFakeBodyChunk(nullptr);
        emit m_view->emitEndResize();
    }
    releaseMoveChunk();
    m_leftPressed = false;
    forgetBlocks();
}

void QTLMediaBlockEvent::forgetBlocks()
{
    m_gesture.end();
    m_zone = ZoneNone;
    m_secondPress = false;
    m_mouseOperating = false;
    m_pressedBlock = nullptr;
    m_pressedEffect = nullptr;
    m_pressIndex = QModelIndex();
    m_blocks.clear();
    m_trims.clear();
    m_solver.reset();
    m_otherRows.reset();
}

bool QTLMediaBlockEvent::keyPressEvent(QKeyEvent *event)
{
    if (event->modifiers() == Qt::ControlModifier)
        m_ctrlHeld = true;
    return false;
}

bool QTLMediaBlockEvent::keyReleaseEvent(QKeyEvent *event)
{
    if (!event->modifiers().testFlag(Qt::ControlModifier))
        m_ctrlHeld = false;
    return false;
}

bool QTLMediaBlockEvent::focusOutEvent(QFocusEvent *)
{
    m_ctrlHeld = false;
    return false;
}

bool QTLMediaBlockEvent::changeEvent(QEvent *event)
{
    if (event->type() == QEvent::ActivationChange && !isActiveWindow())
        m_scroller.stop();
    return false;
}

void QTLMediaBlockEvent::loseMouse()
{
    m_gesture.loseMouse();
    if (!m_gesture.isHeld())
        m_zone = ZoneNone;  // also that of a press with another button
}

void QTLMediaBlockEvent::viewportLeaveEvent(QEvent *)
{
    m_view->unsetCursor();
}

void QTLMediaBlockEvent::showBlockTip(bool show, const QPoint &position, const QString &text)
{
    if (show) {
        m_tip->setText(text);
        m_tip->move(position);
    }
    m_tip->setVisible(show);
}

/// Shows the times that the gesture changes, beside the edge that it moves.
void QTLMediaBlockEvent::showBlockInfo()
{
    const bool trims = m_zone == ZoneLeftEdge || m_zone == ZoneRightEdge;
    const bool resizes = m_zone == ZoneHeadEdge || m_zone == ZoneTailEdge;
    if (!m_resizeTip || !m_pressIndex.isValid() || !m_pressedBlock || !(trims || resizes) ||
        (resizes && !m_pressedEffect))
        return;
    const QTimelinePrivate *scale = TimelineInfo();
    const int length = m_pressedBlock->getVisibleLength(scale, false);
    int x = m_pressedBlock->getVisibleStartX(scale, false);
    QString text;
    if (trims) {
        x += m_zone == ZoneRightEdge ? length : 0;
        text = tr("Start Time: ") +
               QTimelinePrivate::timeConvertSting(m_pressedBlock->getBlockStartTime()) +
               QLatin1Char('\n') + tr("Duration: ") +
               QTimelinePrivate::timeConvertSting(m_pressedBlock->getBlockDuration());
    } else {
        const int effectLength = m_pressedEffect->getVisibleLength(scale, false);
        x += m_pressedEffect->getIsHeadHeadTail() ? effectLength : length - effectLength;
        text = tr("Duration: ") +
               QTimelinePrivate::timeConvertSting(m_pressedEffect->getBlockDuration());
    }
    m_tip->setText(text);  // gives the tip its size
    const int right = viewport()->width() - m_tip->width();
    const int bottom = viewport()->height() - m_tip->height();
    const int left = std::max(x + kTipGapXPx - m_view->viewGlobalPos(QPoint()).x(), 0);
    const int top = std::max(visualRect(m_pressIndex).bottom() + kTipGapYPx, 0);
    m_tip->move(std::min(left, right), top > bottom ? bottom - kTipMarginYPx : top);
    m_tip->show();
}

QString QTLMediaBlockEvent::getTypeString(blockMediaType type)
{
    switch (type) {
    case MediaVideo:
        return tr("Video");
    case MediaAudio:
        return tr("Audio");
    case MediaText:
        return tr("Text");
    case MediaPhoto:
        return tr("Photo");
    case MediaTemplate:
        return tr("Template");
    case MediaHeadTail:
        return tr("HeadTail");
    case MediaTransition:
        return tr("Transition");
    default:
        return tr("Unknown");
    }
}

QWidget *QTLMediaBlockEvent::viewport() const
{
    return m_view->viewport();
}

QScrollBar *QTLMediaBlockEvent::viewHScrollBar() const
{
    return m_view->viewHScrollBar();
}

QScrollBar *QTLMediaBlockEvent::verticalScrollBar() const
{
    return m_view->verticalScrollBar();
}

QAbstractItemModel *QTLMediaBlockEvent::model() const
{
    return m_view->model();
}

QModelIndex QTLMediaBlockEvent::indexAt(const QPoint &position) const
{
    return m_view->indexAt(position);
}

QRect QTLMediaBlockEvent::visualRect(const QModelIndex &index) const
{
    return m_view->visualRect(index);
}

QTimelinePrivate *QTLMediaBlockEvent::TimelineInfo() const
{
    return m_view->TimelineInfo();
}

QVXTLUndoManager *QTLMediaBlockEvent::undoManager() const
{
    return m_view->undoManager();
}

qint64 QTLMediaBlockEvent::fixedTimeLenght() const
{
    return m_view->fixedTimeLenght();
}

bool QTLMediaBlockEvent::isActiveWindow() const
{
    return m_view->isActiveWindow();
}

void QTLMediaBlockEvent::setCursor(const QCursor &cursor)
{
    if (m_view->cursor().shape() != cursor.shape())
        m_view->setCursor(cursor);
}

void QTLMediaBlockEvent::update()
{
    viewport()->update();
}

void QTLMediaBlockEvent::resetBlockCheckState()
{
    m_view->resetBlockCheckState();
}

void QTLMediaBlockEvent::resetEffectCheckState()
{
    m_pressedEffect = nullptr;
    m_view->resetEffectCheckState();
}
