#include "QMainWidget.h"

#include "FieldKeys.h"
#include "ProductColors.h"
#include "QExportSubtitleFileThread.h"
#include "QFileToolBarWgt.h"
#include "QGestureEditWindow.h"
#include "QGestureSubject.h"
#include "QImportFileMainWgt.h"
#include "QInitTrackThread.h"
#include "QMediaBlockChunk.h"
#include "QMediaPlayControlWgt.h"
#include "QMenuBarManager.h"
#include "QPlayAreaWgt.h"
#include "QSubtitleListManager.h"
#include "QSubtitleProEditorCtrl.h"
#include "QSubtitleProEditorView.h"
#include "QSubtitleProEditorWgt.h"
#include "QTLMenuManagerDel.h"
#include "QTLPlayManager.h"
#include "QTLPlayWidget.h"
#include "QTLTestMediaBkDelegateConrol.h"
#include "QTLToolBarWgt.h"
#include "QTailToolbarWgt.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXBaseButton.h"
#include "QVXGOGestureManager.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"

#include <QApplication>
#include <QBoxLayout>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPainter>
#include <QShortcut>
#include <QSplitter>
#include <QUndoStack>

namespace {

constexpr int kPanelWidth = 376;
constexpr int kTopHeight = 343;  // at least, of player and panel
constexpr int kTimelineToolbarHeight = 37;
constexpr int kTimelineHeight = 136;  // at least

/// One half of the working area, with its widgets side by side or one below the other.
QVXWidget *makePane(QBoxLayout::Direction direction, int minimumHeight, QWidget *first,
                    QWidget *second)
{
    auto *pane = new QVXWidget;
    pane->setBackgrounColor(Qt::white);
    pane->setMinimumHeight(minimumHeight);
    auto *layout = new QBoxLayout(direction, pane);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setSpacing(0);
    layout->addWidget(first);
    layout->addWidget(second);
    return pane;
}

}  // namespace

QMainWidget::QMainWidget(QWidget *parent)
    : WorkspaceCommands(parent)
    , m_lists(QSubtitleListManager::getSubtitleListManagerObject(qApp))
    , m_undoStack(new QUndoStack(this))
    , m_lineThread(new QInitTrackThread(this))
{
    InitBtn();
    InitPlayWgt();
    InitTimeLineView();
    InitTimeLinePlayManager();
    createUndoController();
    InitGesture();
    InitTrackManager();
    InitCtrl();
    InitSplitter();
    OnShowAddMedia(false);
}

QMainWidget::~QMainWidget()
{
    m_lists->ClearItems();
    delete m_lineThread;
    m_undoStack->disconnect(this);
    trackManager()->disconnect(this);
    qApp->disconnect(this);
    m_editedBlock = nullptr;
    m_proView->resetEditorWgt();
    clearSubtitleList();
    // The view before the player, and both before the timeline that they listen to.
    delete m_playWidget;
    m_playManager.reset();
}

QTrackManager *QMainWidget::trackManager() const
{
    return m_timeline->trackManager(false);
}

QTrackView *QMainWidget::trackView() const
{
    return m_timeline->trackViewView();
}

QTimeTickView *QMainWidget::ruler() const
{
    return m_timeline->timeTickView();
}

void QMainWidget::InitBtn()
{
    m_fileToolbar = new QFileToolBarWgt(this);
    m_timelineToolbar = new QTLToolBarWgt(this);
    m_outputToolbar = new QTailToolbarWgt(this);
    m_importPanel = new QImportFileMainWgt(this);

    m_proCtrl = new QSubtitleProEditorCtrl(this);
    m_proPanel = new QSubtitleProEditorWgt(this);
    m_proPanel->setSubtitleProEditorCtrl(m_proCtrl);
    m_proView = m_proPanel->SubtitleProView();
    m_proView->resetEditorWgt();
}

void QMainWidget::InitPlayWgt()
{
    m_playArea = new QPlayAreaWgt(this);
    m_playWidget = new QTLPlayWidget(this);
    m_playWidget->setPlayWgtMargin({});
    m_playControl = new QMediaPlayControlWgt(this);
    m_playWidget->setPlayControlWgt(m_playControl);
    m_playArea->setPlayWidget(m_playWidget, m_playControl);
}

void QMainWidget::InitTimeLinePlayManager()
{
    m_playManager = std::make_unique<QTLPlayManager>(m_timeline);
    m_playManager->setPlayType(QTLPlayManager::PlayMedia, true);
    m_playWidget->setTLPlayManager(m_playManager.get());
}

/// Lines are moved and resized on the picture.
void QMainWidget::InitGesture()
{
    m_gestureSubject = std::make_unique<QGestureSubject>();
    m_gestureSubject->setPlayManager(m_playManager.get());
    m_gestureSubject->setTimeline(m_timeline);
    m_gestureSubject->setUndoManager(m_timeline->undoManager());
    m_gestureWindow = new QGestureEditWindow(m_playWidget);
    m_gestureWindow->setGestureSubject(m_gestureSubject.get());
    m_gestureWindow->getGestureManager()->setMagnetOtherGestureDatas(false);
    m_playWidget->setGestureWidget(m_gestureWindow);

    connect(m_gestureSubject.get(), &QGestureSubject::emitOpeareteChange, this,
            &QMainWidget::OnGestureOpearete);
    connect(m_gestureSubject.get(), &QGestureSubject::emitGestureChange, m_proCtrl,
            &QSubtitleProEditorCtrl::OnGestureOpreatedChange);
    connect(m_gestureSubject.get(), &QGestureSubject::emitGestureChange, m_playWidget,
            &QTLPlayWidget::updataScreenTimer);  // the text stays under the mouse
    connect(m_gestureSubject.get(), &QGestureSubject::emitRefreshOpsitionUi, m_proCtrl,
            &QSubtitleProEditorCtrl::OnRefreshOpsitionUi);
    connect(m_proCtrl, &QSubtitleProEditorCtrl::emitRefreshGesture, m_gestureSubject.get(),
            &QGestureSubject::emitUptateItemGeometry);
    connect(m_playControl, &QMediaPlayControlWgt::emitPlayState, m_gestureSubject.get(),
            &QGestureSubject::emitPlayState);
}

void QMainWidget::InitSplitter()
{
    m_timelineToolbar->setFixedHeight(kTimelineToolbarHeight);
    m_timeline->setMinimumHeight(kTimelineHeight);
    m_proPanel->setFixedWidth(kPanelWidth);

    auto *splitter = new QSplitter(Qt::Vertical);
    splitter->setStyleSheet(QStringLiteral("QSplitter::handle {background: %1;height 1px;}")
                                .arg(QColor(210, 210, 212).name()));
    splitter->addWidget(makePane(QBoxLayout::LeftToRight, kTopHeight, m_playArea, m_proPanel));
    splitter->addWidget(makePane(QBoxLayout::TopToBottom, kTimelineToolbarHeight + kTimelineHeight,
                                 m_timelineToolbar, m_timeline));
    splitter->setChildrenCollapsible(false);
    splitter->setHandleWidth(2);
    // The panes share a larger window like this.
    splitter->setStretchFactor(0, 436);
    splitter->setStretchFactor(1, 173);
    splitter->setSizes({436, 173});

    m_splitterArea = new QVXWidget(this);
    auto *layout = new QHBoxLayout(m_splitterArea);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(splitter);
    m_proView->setTabStopBeforeText(trackView());
}

void QMainWidget::createUndoController()
{
    QVXTLUndoManager *manager = m_timeline->undoManager();
    manager->setUndoStack(m_undoStack);
    m_proView->setUndoManager(manager);
    m_proCtrl->setTimeLineWgt(m_timeline);
    connect(m_undoStack, &QUndoStack::canUndoChanged, this, &QMainWidget::canUndoOperate);
    connect(m_undoStack, &QUndoStack::canRedoChanged, this, &QMainWidget::canRedoOperate);
    connect(m_undoStack, &QUndoStack::indexChanged, this, &QMainWidget::updateUndoActions);
    connect(m_undoStack, &QUndoStack::cleanChanged, this, &QMainWidget::updateUndoActions);
}

void QMainWidget::InitTrackManager()
{
    connect(trackManager(), &QTrackManager::emitBlockSelectChange, this,
            &QMainWidget::blockSelectChange);
    connect(trackManager(), &QTrackManager::emitDeletedBlock, this, &QMainWidget::blockDeleted);
}

void QMainWidget::InitCtrl()
{
    connect(m_lists, &QSubtitleListManager::emitSelectSubtitleList, this,
            &QMainWidget::OnSubtitleListSelected);
    connect(m_lineThread, &QInitTrackThread::emitAddSubtileInfoItem, this,
            &QMainWidget::addInfoToTimeline, Qt::BlockingQueuedConnection);

    connect(trackView(), &QTrackView::emitIsCanSplit, this, &QMainWidget::splitBtnChange);
    connect(trackView(), &QTrackView::emitDoubleClickMediaChunk, this,
            &QMainWidget::OnDoubleClickMediaChunk);

    connect(m_playControl, &QMediaPlayControlWgt::emitPlaySpeed, m_playWidget,
            &QTLPlayWidget::OnSpeedChange);
    connect(m_playControl, &QMediaPlayControlWgt::emitFullOrRestore, this,
            &QMainWidget::OnActFullOrRestore);
    connect(m_playArea, &QPlayAreaWgt::emitCloseFullScreen, this, &QMainWidget::playExitFullScreen);
    for (QWidget *fields : std::initializer_list<QWidget *>{m_proPanel, m_outputToolbar}) {
        auto *escape = new QShortcut(Qt::Key_Escape, fields);
        escape->setContext(Qt::WidgetWithChildrenShortcut);
        connect(escape, &QShortcut::activated, trackView(), qOverload<>(&QWidget::setFocus));
    }
    connectPanel();
    connectToolbars();
    window()->installEventFilter(this);
}

void QMainWidget::connectPanel()
{
    connect(trackManager(), &QTrackManager::emitBlockOperatedChange, m_proCtrl,
            &QSubtitleProEditorCtrl::OnCurBlockOperatedChange);
    connect(m_proCtrl, &QSubtitleProEditorCtrl::emitOnBtnApplyALL, this,
            &QMainWidget::OnSutitleApplyToAll);
    connect(m_proCtrl, &QSubtitleProEditorCtrl::emitOnBtnReset, this,
            &QMainWidget::OnSubtitleEditorReset);
    connect(m_proCtrl, &QSubtitleProEditorCtrl::emitOnBtnNextChunk, this,
            &QMainWidget::OnActionNextSubtitle);
    connect(m_proCtrl, &QSubtitleProEditorCtrl::emitOnBtnPreviousChunk, this,
            &QMainWidget::OnActionPreSubtitle);
    connect(m_proCtrl, &QSubtitleProEditorCtrl::emitOnPlayPause, this, &QMainWidget::OnPalyPause);
    connect(m_proCtrl, &QSubtitleProEditorCtrl::emitRefreshSubtitleData, this,
            &QMainWidget::OnSubtitleChange);
    connect(m_proView, &QSubtitleProEditorView::emitLineMoved, this,
            &QMainWidget::followEditedLine);
}

void QMainWidget::connectToolbars()
{
    connect(m_importPanel, &QImportFileMainWgt::emitDragMediaFile, this, &QMainWidget::OnDrgFile);
    connect(m_importPanel, &QImportFileMainWgt::emitImportMediaFile, this,
            &QMainWidget::OnActImportMediaFile);

    const auto onClick = [this](QVXBaseButton *button, void (QMainWidget::*slot)()) {
        connect(button, &QVXBaseButton::clicked, this, slot);
    };
    onClick(m_fileToolbar->ImportMediaBtn(), &QMainWidget::OnActImportMediaFile);
    onClick(m_fileToolbar->ImportSubtitleBtn(), &QMainWidget::OnAddSubtitleFile);
    onClick(m_fileToolbar->CreateSubtitleBtn(), &QMainWidget::OnNewSubtitleTrack);
    onClick(m_fileToolbar->TextToSubtitleBtn(), &QMainWidget::OnBtnTextToSubtitle);

    const auto onTool = [this](void (QTLToolBarWgt::*signal)(), void (QMainWidget::*slot)()) {
        connect(m_timelineToolbar, signal, this, slot);
    };
    onTool(&QTLToolBarWgt::emitOnBtnFitTL, &QMainWidget::OnFitTimeline);
    onTool(&QTLToolBarWgt::emitOnBtnAddScale, &QMainWidget::OnBtnAddScale);
    onTool(&QTLToolBarWgt::emitOnBtnSubScale, &QMainWidget::OnBtnSubScale);
    onTool(&QTLToolBarWgt::emitOnBtnCutAPart, &QMainWidget::OnActionSplite);
    onTool(&QTLToolBarWgt::emitOnBtnNewBlock, &QMainWidget::OnActionNewSubtitle);
    onTool(&QTLToolBarWgt::emitOnBtnDeleteBlock, &QMainWidget::QnActDeleteBkChunk);
    onTool(&QTLToolBarWgt::emitOnBtnUndo, &QMainWidget::OnBtnUndo);
    onTool(&QTLToolBarWgt::emitOnBtnRedo, &QMainWidget::OnbtnRedo);
    connect(m_timelineToolbar, &QTLToolBarWgt::emitSliderChangeScale, this,
            &QMainWidget::OnSliderChange);

    connect(qApp, &QApplication::focusChanged, this, &QMainWidget::keyboardMoved);
}

void QMainWidget::setMenuManager(QMenuBarManager *menus)
{
    m_menus = menus;
    menus->setMainWgt(this);
    connect(m_outputToolbar, &QTailToolbarWgt::emitCanExportFile, menus,
            &QMenuBarManager::setIsCanExportFile);
}

void QMainWidget::retranslateUi()
{
    m_fileToolbar->retranslateUi();
    m_outputToolbar->retranslateUi();
    m_importPanel->retranslateUi();
    m_timelineToolbar->retranslateUi();
    if (m_menus)
        m_menus->retranslateUi();
}

void QMainWidget::OnShowAddMedia(bool bAdd)
{
    m_importPanel->setVisible(!bAdd);
    m_splitterArea->setVisible(bAdd);
    // Sound alone shows no texts that could be moved.
    m_gestureWindow->setVisible(bAdd && m_playWidget->isHaveVideoAudio(true));
    m_proPanel->setEnabled(m_editedBlock != nullptr);
    m_fileToolbar->OnHaveMediaShow(bAdd);
    if (m_menus)
        m_menus->OnHaveMediaShow(bAdd);
    OnShowBkChunkSelected(trackManager()->getBlockChunkSelectCount() > 0);
    splitBtnChange(trackView()->checkIsSelectInPlayhead());
}

void QMainWidget::OnSubtitleListSelected(bool bSelected)
{
    m_timelineToolbar->setOpareteEnabled(bSelected);
    // Without any list, the first new line makes one.
    m_timelineToolbar->BtnNewSubtitle()->setEnabled(bSelected || m_lists->GetItemCount() == 0);
    m_timeline->toolAreaWidget()->setEnabled(bSelected);
    if (m_menus)
        m_menus->OnHaveSelectedSubtitle(bSelected);
}

void QMainWidget::OnShowBkChunkSelected(bool bSelected)
{
    m_timelineToolbar->BtnDeleteBlock()->setEnabled(bSelected);
    if (m_menus)
        m_menus->SetIsCanDeleteBkChunk(bSelected);
}

void QMainWidget::refreshOutPath()
{
    m_outputToolbar->InitPath();
    m_outputToolbar->resetControlLocation();
}

void QMainWidget::resetControlLocation()
{
    WorkspaceCommands::resetControlLocation();
    constexpr int kFileToolbarWidth = 270;
    constexpr int kFileToolbarHeight = 49;
    constexpr int kOutputToolbarHeight = 50;
    const int outputToolbarTop = height() - kOutputToolbarHeight - 2;
    m_fileToolbar->setGeometry(0, 0, kFileToolbarWidth, kFileToolbarHeight);
    m_outputToolbar->setGeometry(0, outputToolbarTop, width(), kOutputToolbarHeight);
    const QRect between(QPoint(0, m_fileToolbar->geometry().bottom()),
                        QPoint(width() - 1, outputToolbarTop - 1));
    m_splitterArea->setGeometry(between);
    m_importPanel->setGeometry(between);
}

/// The band of the file toolbar goes on to the right edge.
void QMainWidget::paintEvent(QPaintEvent *event)
{
    WorkspaceCommands::paintEvent(event);
    const QRect toolbar = m_fileToolbar->geometry();
    QPainter(this).fillRect(toolbar.right(), toolbar.top(), width() - toolbar.right(),
                            toolbar.height(), ProductColors::kBar);
}

/// Sees what comes to the window. A dialog that closes before the window manager has given it the
/// keyboard leaves Qt without an active window, and that means without shortcuts. A key that comes
/// here shows whose turn it is.
bool QMainWidget::eventFilter(QObject *object, QEvent *event)
{
    if (event->type() == QEvent::ShortcutOverride && !QApplication::activeWindow())
        QApplication::setActiveWindow(window());
    return WorkspaceCommands::eventFilter(object, event);
}

void QMainWidget::keyPressEvent(QKeyEvent *event)
{
    WorkspaceCommands::keyPressEvent(event);
    // The menu's own shortcut is off while no list is current. The path, which can't be changed,
    // passes its keys on.
    if (FieldKeys::isReturn(*event) && m_menus && m_menus->isEnterShortcut() &&
        !qobject_cast<QLineEdit *>(focusWidget()))
        OnActionNewSubtitle();
}
