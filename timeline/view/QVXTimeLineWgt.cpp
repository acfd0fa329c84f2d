#include "QVXTimeLineWgt.h"

#include "QAuxiliaryLineDelegate.h"
#include "QTLMenuManager.h"
#include "QTLPlayControl.h"
#include "QTimeSignView.h"
#include "QTimeTickView.h"
#include "QTimelinePrivate.h"
#include "QTrackDelegate.h"
#include "QTrackHeaderView.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackSortModel.h"
#include "QTrackView.h"
#include "QVXStyleButton.h"
#include "QVXTLUndoManager.h"
#include "UndoPause.h"
#include "WheelSteps.h"

#include <QCoreApplication>
#include <QCursor>
#include <QHeaderView>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>
#include <QWheelEvent>

#include <algorithm>
#include <utility>

namespace {

constexpr int kVerticalBarPx = 11;  // that the ruler leaves free above the vertical scroll bar
constexpr int kSignStripPx = 14;    // at the bottom of the ruler

}  // namespace

QVXTimeLineWgt::QVXTimeLineWgt(int mode, QWidget *parent)
    : QWidget(parent)
    , m_mode(mode)
    , m_timelineInfo(std::make_unique<QTimelinePrivate>())
    , m_trackManager(new QTrackManager)
{
    QTreeNode::useCorrectVersion(true);
    setFocusPolicy(Qt::ClickFocus);
    QPalette colors = palette();
    colors.setColor(QPalette::Window, QColor(31, 36, 42));
    setPalette(colors);

    InitView();
    InitHeaderView();
    connectScrollBar();
    connectVScrollBar();
    InitAuxiliaryLine();
    InitPlayControl();
    InitTimeSignView();
    InitMenu();
    InitUndo();
    InitTimelinePrivate();

    const UndoPause pause(m_undoManager);
    InitTracks();
}

QVXTimeLineWgt::~QVXTimeLineWgt()
{
    // The menus are children of the track view. View, header and models show tracks that go with
    // their manager, unless someone else still holds it.
    m_menuManager.reset();
    delete m_timeSigns;
    delete std::exchange(m_overlay, nullptr);  // the view asks for its split button
    delete m_header;
    delete m_trackView;
    m_trackModel.setDatas(nullptr);
    m_trackManager->release();
}

void QVXTimeLineWgt::InitView()
{
    m_trackManager->setTimelineWgt(this);
    m_trackModel.setDatas(m_trackManager->trackChunks()->getChildrenList());

    m_toolArea = new QWidget(this);
    m_ruler = new QTimeTickView(this);
    m_timelineInfo->setSecondPixelLen(m_ruler->getScaleSecondPixel());
    connect(m_ruler, &QTimeTickView::emitScaleSencondPixelChange, this,
            &QVXTimeLineWgt::timeTickScaleChange);
    connect(m_ruler, &QTimeTickView::emitFixedTimeChange, this,
            &QVXTimeLineWgt::timeTickFixedChange);

    m_trackView = new QTrackView(this);
    m_hScrollBar = new QScrollBar(Qt::Horizontal, this);
    m_hScrollBar->resize(10, 18);
    m_hScrollBar->setMaximum(0);
    m_timelineInfo->setViewHScorllBar(m_hScrollBar);
    m_trackView->setViewHScrollBar(m_hScrollBar);

    m_sortModel = new QTrackSortModel(m_trackView);
    m_sortModel->setSourceModel(&m_trackModel);
    m_sortModel->setDynamicSortFilter(true);
    m_sortModel->setFilterKeyColumn(-1);
    m_trackView->setTrackModel(&m_trackModel);
    m_trackView->setTrackSortModel(m_sortModel);
    m_trackView->setModel(m_sortModel);
    m_trackView->setTrackManager(m_trackManager);
    m_trackView->setShowGrid(false);

    m_trackDelegate = new QTrackDelegate(m_trackView);
    m_trackView->setTrackDelegate(m_trackDelegate);
    m_trackView->setItemDelegate(m_trackDelegate);
}

void QVXTimeLineWgt::InitHeaderView()
{
    m_header = new QTrackHeaderView(m_trackView, Qt::Vertical, this);
    m_trackView->setTrackHeaderView(m_header);
    m_trackView->verticalHeader()->setDefaultSectionSize(m_header->defaultSectionSize());

    const auto onClick = [this](QTrackHeaderView::standardBtnType type,
                                void (QVXTimeLineWgt::*slot)(const QModelIndex &)) {
        connect(m_header->styleButton(type), &QVXStyleButton::emitClickIndex, this, slot);
    };
    onClick(QTrackHeaderView::HideButton, &QVXTimeLineWgt::onDisableTrack);
    onClick(QTrackHeaderView::ShowButton, &QVXTimeLineWgt::onUndisableTrack);
    onClick(QTrackHeaderView::LockButton, &QVXTimeLineWgt::onLockedTrack);
    onClick(QTrackHeaderView::UnlockButton, &QVXTimeLineWgt::onUnLockedTrack);
    connect(m_header, &QTrackHeaderView::sectionCountChanged, this, &QVXTimeLineWgt::fitReverseRow);
    connect(m_header, &QTrackHeaderView::sectionResized, this, &QVXTimeLineWgt::fitReverseRow);
    connect(m_header, &QTrackHeaderView::emitTrackMovoTo, this, &QVXTimeLineWgt::trackMoveTo);
    connect(m_header, &QTrackHeaderView::emitTrackClicked, this, &QVXTimeLineWgt::trackClicked);
    connect(m_header, &QTrackHeaderView::emitChangeTrackName, this, &QVXTimeLineWgt::setTrackName);
}

void QVXTimeLineWgt::InitAuxiliaryLine()
{
    m_overlay = new QAuxiliaryLineDelegate(this);
    m_trackView->setNearLineDelegate(m_overlay);
}

void QVXTimeLineWgt::InitPlayControl()
{
    m_playControl = new QTLPlayControl(this);
    m_playControl->setTimeLineView(this);
    m_trackView->setPlayControl(m_playControl);
    m_overlay->setPlayControl(m_playControl);
}

void QVXTimeLineWgt::InitTimeSignView()
{
    m_timeSigns = new QTimeSignView(m_playControl);
    m_timeSigns->setPlayControl(m_playControl);
    m_timeSigns->setTimeLineWgt(this);
    m_trackView->setTimeSignView(m_timeSigns);
    m_overlay->setTimeSignView(m_timeSigns);
}

void QVXTimeLineWgt::InitMenu()
{
    m_menuManager = std::make_unique<QTLMenuManager>(this);
}

void QVXTimeLineWgt::InitUndo()
{
    m_undoManager = new QVXTLUndoManager(this);
    m_trackManager->setUndoManager(m_undoManager);
    m_trackView->setUndoManager(m_undoManager);
    m_timeSigns->setUndoManager(m_undoManager);
}

/// All painters reach the time scale through the widget.
void QVXTimeLineWgt::InitTimelinePrivate()
{
    m_trackDelegate->setTimelineWgt(this);
}

void QVXTimeLineWgt::connectScrollBar()
{
    connect(m_hScrollBar, &QScrollBar::valueChanged, m_ruler, &QTimeTickView::setStartValue);
    connect(m_hScrollBar, &QScrollBar::valueChanged, this, [this] {
        m_playControl->calcBtnPostion();
        m_timeSigns->update();
    });
    // By mouse and keys, not by `setValue`.
    connect(m_hScrollBar, &QScrollBar::actionTriggered, this,
            [this] { m_playControl->setUserScrolled(true); });
    connect(m_hScrollBar, &QScrollBar::sliderPressed, this, &QVXTimeLineWgt::HScrollBarPressed);
    connect(m_hScrollBar, &QScrollBar::sliderReleased, this, &QVXTimeLineWgt::HScrollBarReleased);
}

void QVXTimeLineWgt::connectVScrollBar()
{
    QScrollBar *rows = verticalScrollBar();
    connect(m_header->verticalScrollBar(), &QScrollBar::valueChanged, rows, &QScrollBar::setValue);
    connect(rows, &QScrollBar::valueChanged, m_header, &QTrackHeaderView::setOffset);
    connect(rows, &QScrollBar::rangeChanged, m_header, &QTrackHeaderView::barRangeChange);
    connect(rows, &QScrollBar::rangeChanged, this, &QVXTimeLineWgt::barRangeChange);
}

QTrackManager *QVXTimeLineWgt::trackManager(bool addReference) const
{
    if (addReference)
        m_trackManager->addRef();
    return m_trackManager;
}

QScrollBar *QVXTimeLineWgt::verticalScrollBar() const
{
    return m_trackView->verticalScrollBar();
}

void QVXTimeLineWgt::setToolAreaWidget(QWidget *widget)
{
    if (!widget || widget == m_toolArea)
        return;
    delete m_toolArea;
    m_toolArea = widget;
    widget->setParent(this);
    widget->setGeometry(0, 0, m_headerWidth, m_rulerHeight);
}

void QVXTimeLineWgt::setHorizontalScrollBar(QScrollBar *scrollBar)
{
    if (!scrollBar) {
        qWarning("QVXTimeLineWgt::setHorizontalScrollBar: cannot set a null scroll bar");
        return;
    }
    if (scrollBar == m_hScrollBar)
        return;
    scrollBar->setParent(this);
    scrollBar->setInvertedAppearance(m_hScrollBar->invertedAppearance());
    scrollBar->setInvertedControls(m_hScrollBar->invertedControls());
    scrollBar->setRange(m_hScrollBar->minimum(), m_hScrollBar->maximum());
    scrollBar->setOrientation(m_hScrollBar->orientation());
    scrollBar->setPageStep(m_hScrollBar->pageStep());
    scrollBar->setSingleStep(m_hScrollBar->singleStep());
    scrollBar->setSliderDown(m_hScrollBar->isSliderDown());
    scrollBar->setTracking(m_hScrollBar->hasTracking());
    scrollBar->setValue(m_hScrollBar->value());
    delete m_hScrollBar;
    m_hScrollBar = scrollBar;
    connectScrollBar();
    m_timelineInfo->setViewHScorllBar(scrollBar);
    m_trackView->setViewHScrollBar(scrollBar);
    resetControlLocation();
}

void QVXTimeLineWgt::setVerticalScrollBar(QScrollBar *scrollBar)
{
    if (!scrollBar) {
        qWarning("QAbstractScrollArea::setVerticalScrollBar: Cannot set a null scroll bar");
        return;
    }
    m_trackView->setVerticalScrollBar(scrollBar);
    connectVScrollBar();
}

void QVXTimeLineWgt::setTickViewHeight(int height)
{
    m_rulerHeight = height;
    resetControlLocation();
}

void QVXTimeLineWgt::setHeaderWidth(int width)
{
    m_headerWidth = width;
    resetControlLocation();
}

void QVXTimeLineWgt::resizeRowSection(int row, int size)
{
    m_header->resizeSection(row, size);
}

bool QVXTimeLineWgt::setTimelineFixedMode(qint64 length)
{
    m_ruler->setFixedTimeLenght(length);
    m_trackManager->setFixedPlayTime(length);
    return true;
}

void QVXTimeLineWgt::setFixedTimeLeght(qint64 length)
{
    setTimelineFixedMode(length);
}

void QVXTimeLineWgt::showCustomContextMenu(const QPoint &point)
{
    m_menuManager->showCustomContextMenu(point);
}

void QVXTimeLineWgt::showCustomHeaderMenu(const QPoint &point)
{
    m_menuManager->showCustomHeaderMenu(point);
}

void QVXTimeLineWgt::showCustomTransitionMenu(const QPoint &point)
{
    m_menuManager->showCustomTransBridgeMenu(point);
}

void QVXTimeLineWgt::showCustomSpeedMenu(const QPoint &point)
{
    m_menuManager->showCustomSpeedMenu(point);
}

void QVXTimeLineWgt::resetControlLocation()
{
    const int barWidth = verticalScrollBar()->isVisible() ? kVerticalBarPx : 0;
    const int barHeight = m_hScrollBar->height();
    const int left = m_headerWidth;
    const int top = m_rulerHeight;
    const int rulerWidth = std::max(width() - barWidth - left, 0);
    const int rowsHeight = height() - barHeight - top;

    m_toolArea->setGeometry(0, 0, left, top);
    m_ruler->setGeometry(left, 0, rulerWidth, top);
    m_playControl->setGeometry(m_ruler->geometry());
    m_timeSigns->setGeometry(0, m_playControl->height() - kSignStripPx, m_playControl->width(),
                             kSignStripPx);
    m_header->setGeometry(0, top, left, rowsHeight);
    m_trackView->setGeometry(left, top, rulerWidth + barWidth, rowsHeight);
    fitReverseRow();
    m_hScrollBar->setGeometry(left, top + rowsHeight, rulerWidth, barHeight);
    m_hScrollBar->setPageStep(rulerWidth);
    m_hScrollBar->setSingleStep(rulerWidth / 4);
    m_trackView->resizeMaxWidth();
    m_overlay->setGeometry(left, 0, rulerWidth, top + rowsHeight - 1);
    m_playControl->calcBtnPostion();
}

void QVXTimeLineWgt::paintEvent(QPaintEvent *event)
{
    QPainter(this).fillRect(event->rect(), palette().brush(QPalette::Window));
}

void QVXTimeLineWgt::resizeEvent(QResizeEvent *event)
{
    QWidget::resizeEvent(event);
    resetControlLocation();
}

void QVXTimeLineWgt::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    resetControlLocation();
}

void QVXTimeLineWgt::keyPressEvent(QKeyEvent *event)
{
    QWidget::keyPressEvent(event);
    if (m_shortcutsEnabled)
        m_trackView->runShortcut(event->key(), event->modifiers() == Qt::ControlModifier);
}

/// What the parts leave of a wheel runs along the film: every turn to the side, and the others as
/// long as all tracks are in view.
void QVXTimeLineWgt::wheelEvent(QWheelEvent *event)
{
    const QPoint angle = event->angleDelta();
    const bool isSideways = WheelSteps::isSideways(*event);
    if (!isSideways && verticalScrollBar()->maximum() > 0) {
        event->ignore();
        return;
    }
    event->accept();
    constexpr int kStep = QWheelEvent::DefaultDeltasPerStep;
    m_wheelRest -= (isSideways ? angle.x() : angle.y()) * m_hScrollBar->singleStep();
    m_hScrollBar->setSliderPosition(m_hScrollBar->value() + m_wheelRest / kStep);
    m_wheelRest %= kStep;
    m_trackView->setToolTipChunk(nullptr);  // another line lies below the mouse now
    if (!m_undoManager->hasGesture())
        return;
    // What the mouse holds stays with it, though it has not moved.
    QWidget *rows = m_trackView->viewport();
    const QPoint global = event->globalPosition().toPoint();
    QMouseEvent move(QEvent::MouseMove, rows->mapFromGlobal(global),
                     window()->mapFromGlobal(global), global, Qt::NoButton, event->buttons(),
                     event->modifiers());
    QCoreApplication::sendEvent(rows, &move);
}

/// The zoom changed: where the user looks keeps its place on the screen, or what the mouse holds.
void QVXTimeLineWgt::timeTickScaleChange()
{
    const int contentEnd = m_hScrollBar->maximum() + m_hScrollBar->pageStep();
    if (m_timelineInfo->timeConvertVisiblePos(m_playControl->playTime()) > contentEnd)
        m_trackView->seekToMedia(true);
    const int value = m_hScrollBar->value();
    const int mouseX = m_trackView->viewport()->mapFromGlobal(QCursor::pos()).x();
    const bool isHeld = m_trackView->isHeldByMouse();
    const qint64 time =
        isHeld ? m_timelineInfo->PosConvertTime(value + mouseX) : m_playControl->timeInSight();
    const int x = m_timelineInfo->timeConvertVisiblePos(time);
    m_timelineInfo->setSecondPixelLen(m_ruler->getScaleSecondPixel());
    m_trackView->timeScaleChange();
    if (m_hScrollBar->maximum() >= 1)
        m_hScrollBar->setValue(QTimelinePrivate::visiblePixel(
            double(value) - x + m_timelineInfo->timeConvertVisiblePos(time)));
    m_playControl->calcBtnPostion();
}

void QVXTimeLineWgt::timeTickFixedChange()
{
    m_timelineInfo->setFixedTimeLength(m_ruler->fixedTimeLenght());
    timeTickScaleChange();
}

/// Rows that must be scrolled leave no room for the placeholder.
void QVXTimeLineWgt::barRangeChange(int, int max)
{
    if (max != 0)
        fitReverseRow();
}

/// The placeholder on top takes the room that the other rows leave.
void QVXTimeLineWgt::fitReverseRow()
{
    if (!m_reverse || m_header->count() == 0)
        return;
    const int others = m_header->length() - m_header->sectionSize(0);
    m_header->resizeSection(0, std::max(m_header->viewport()->height() - others, 0));
}

void QVXTimeLineWgt::trackClicked(int row)
{
    const QTrackItemChunk *track = trackItemChunkAt(row);
    if (m_headerClickSelects && track && track->getChildrenCount() > 0)
        m_trackView->setlectTrackAllBlockChunk(row);
}

/// Else the play head would turn the pages while the user scrolls.
void QVXTimeLineWgt::HScrollBarPressed()
{
    m_playControl->setPlayChangePageEnable(false);
}

void QVXTimeLineWgt::HScrollBarReleased()
{
    m_playControl->setPlayChangePageEnable(true);
    m_playControl->setUserScrolled(false);  // the view returns to a film that plays
}
