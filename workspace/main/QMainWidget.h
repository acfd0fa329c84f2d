#pragma once

#include "ChangedLines.h"
#include "QBaseSubtitleInfo.h"
#include "SubtitleFileType.h"
#include "WorkspaceCommands.h"

#include <QPointer>
#include <QString>

#include <memory>
#include <vector>

class AnalySubtitleInfo;
class QExportSubtitleFileThread;
class QFileToolBarWgt;
class QGestureEditWindow;
class QGestureSubject;
class QImportFileMainWgt;
class QInitTrackThread;
class QMediaBlockChunk;
class QMediaPlayControlWgt;
class QMenuBarManager;
class QPlayAreaWgt;
class QProIndicatorDlg;
class QSplitter;
class QSubtitleListManager;
class QSubtitleProEditorCtrl;
class QSubtitleProEditorView;
class QSubtitleProEditorWgt;
class QTLMenuManagerDel;
class QTLPlayManager;
class QTLPlayWidget;
class QTLTestMediaBkDelegateConrol;
class QTLToolAreaWgt;
class QTLToolBarWgt;
class QTailToolbarWgt;
class QTimeSignInfo;
class QTimeTickView;
class QTrackItemChunk;
class QTrackManager;
class QTrackView;
class QUndoStack;
class QVXTimeLineWgt;

/// The central widget of the main window. It builds and connects toolbars, player, timeline and
/// property panel, and carries out what the user asks for. One video is open at a time; the
/// timeline shows the current one of its subtitle lists, line for line as blocks.
///
/// The timeline and the player count microseconds, subtitle lines milliseconds. GUI thread only.
class QMainWidget : public WorkspaceCommands
{
    Q_OBJECT

public:
    explicit QMainWidget(QWidget *parent = nullptr);
    ~QMainWidget() override;

    /// Once.
    void setMenuManager(QMenuBarManager *menus);

    void retranslateUi();
    void resetControlLocation() override;

    // Blocks of visible tracks; null when there is none. `wrap` goes on at the other end.
    /// The only selected block, else the one under the play head.
    QMediaBlockChunk *getCurBkChunk() const;
    QMediaBlockChunk *getBoolEndsBkChunk(bool first) const;
    QMediaBlockChunk *getNextChunk(bool wrap) const;
    QMediaBlockChunk *getPreChunk(bool wrap) const;
    QMediaBlockChunk *getChunkByCurBk(bool next, bool) const { return neighbourChunk(next, false); }
    /// The line of the block contains `text`. False without a block.
    bool compareSubtitleText(QMediaBlockChunk *block, QString text, bool caseInsensitive) const;

    /// Edits that no export has written, or a text that is still being typed.
    bool hasUnexportedWork();
    /// Before the program ends: asks when edits would be lost. False while that is being asked.
    bool isClosingConfirmed();

    /// Shows a folder in the desktop's file manager.
    void findTargetDir(QString path);

public slots:
    // What is there to work on
    void OnShowAddMedia(bool bAdd);
    void OnSubtitleListSelected(bool bSelected);
    void OnShowBkChunkSelected(bool bSelected);
    /// The folder for exported files was changed in the settings.
    void refreshOutPath();
    void OnSubTitle() {}

    // The video
    void OnActImportMediaFile() override;
    void OnDrgFile();
    void OnAddMedaiFile(QString path);
    void OnProjectReCreate();
    /// Deletes the lines that the blocks carry; the blocks stay.
    void clearTrackMediaInfoList();

    // Subtitle lists
    bool OnSaveTmpSubtitleList() override;
    void OnSubtitleListOperat(bool bCurChange) override;
    void OnNewSubtitleTrack();
    void OnAddSubtitleFile();
    void OnBtnTextToSubtitle();
    void OnActExportSubtitleFile() override;
    void OnCancelExportFile();
    /// Shows these lines instead of what is on the timeline, without undo. Returns when it is done.
    void InitTrackChunk(std::vector<QBaseSubtitleInfo> &subtitleInfo);
    void startLoadInfoItem();
    void addInfoToTimeline(void *line);
    void OnRefreshSubtitleChunk();
    void OnActAddTrack();

    // Editing
    void OnActionNewSubtitle() override;
    void OnActCpoyBkChunk() override;
    void OnActPasteBkChunk() override;
    void QnActDeleteBkChunk() override;
    void OnActSelectAllBkChunk() override;
    void OnActionDeSelectAll() override;
    void OnActionSplite() override;
    void OnSutitleApplyToAll();
    void OnSutitleApplyToTrack();
    void OnSubtitleEditorReset();
    void OnDelectThisTrack();
    void OnActRemoveAllESubtitle();
    void OnSubtitleChange(QMediaBlockChunk *block);
    void blockSelectChange();
    void OnDoubleClickMediaChunk(QMediaBlockChunk *block);
    void splitBtnChange(bool bSplit);
    void OnEditSign(QTimeSignInfo *sign);
    void OnBtnUndo() override;
    void OnbtnRedo() override;
    void canUndoOperate(bool bCan);
    void canRedoOperate(bool bCan);
    void updateUndoActions();

    // Going through the lines
    void OnActBeginBkChunk() override;
    void OnActEndBkChunk() override;
    void OnActionPreSubtitle() override;
    void OnActionNextSubtitle() override;
    void OnActionSearch() override;
    void OnSubTitleSearch(QString text, bool caseInsensitive, bool forward);

    // Player and zoom
    void OnActPlayOrPause() override;
    void OnPalyPause();
    void OnGestureOpearete();
    void OnActFullOrRestore() override;
    void playFullScreen();
    void playExitFullScreen();
    void updateGestureOperatingPos();
    void changedPlayTime(qint64 time);
    void OnSliderChange(double value);
    void OnBtnAddScale() override;
    void OnBtnSubScale() override;
    void OnFitTimeline() override;
    void beginMoveChange();
    void tickMoveChange(int from, int to, int playX = 0);

signals:
    // Never emitted: a load is paced by the signals of `QInitTrackThread`.
    void emitStartSubtitle();
    void emitAddSubtileInfoItem(void *line);
    void emitAddSubtileFinish();

protected:
    bool eventFilter(QObject *object, QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    virtual void InitBtn();
    void InitPlayWgt();
    void InitGesture();
    void InitTimeLineView();
    void InitTimeLinePlayManager();
    void InitTrackManager();
    void InitTrackView();
    void InitBlockPainter();
    void InitTickView();
    void InitTrackHeaderView();
    void InitTrackMenu();
    void InitSignView();
    void InitSplitter();
    void createUndoController();
    void InitCtrl();
    void connectPanel();
    void connectToolbars();

    QTrackManager *trackManager() const;
    QTrackView *trackView() const;
    QTimeTickView *ruler() const;

    bool isConfirmed(const QString &question, const QString &title);
    QString askForFile(const QString &suffixes);
    void showWarning(const QString &text);
    void takeOpenedVideo(const QString &path);
    void giveUpVideo();

    void readSubtitleFile(AnalySubtitleInfo &reader, const QString &path);
    QTrackItemChunk *trackForRow(int row);
    void hideTracksOfList();
    void clearSubtitleList();
    static void showBlockText(QMediaBlockChunk *block);
    void blockDeleted(QMediaBlockChunk *block, bool forGood);

    void writeExport(const QString &name, const QString &videoName, SubtitleFileType type);
    void showExportResult(SubtitleFileType type);

    bool hasListForNewLine();
    bool mostLinesBeginAtLeft() const;
    static void initChunkSpeed(QMediaBlockChunk *block);
    void copyStyleTo(const std::vector<QTrackItemChunk *> &tracks);
    void setStyle(const std::vector<QMediaBlockChunk *> &blocks, const QBaseSubtitleInfo &style);
    void showEditedLine();
    void moveInHistory(void (QUndoStack::*step)());
    void showChange(const ChangedLines::Line &line);
    void showPlace(int row, qint64 start, qint64 end);
    void followEditedLine(qint64 oldStart, qint64 oldEnd);
    void deselectOthers(const ChangedLines &changed, const QMediaBlockChunk *shown);
    void markEdited();
    QList<QMediaBlockChunk *> selectedBlocks() const;
    QMediaBlockChunk *onlySelectedBlock() const;
    void keyboardMoved(const QWidget *from, const QWidget *to);
    void takeKeysFromToolbars(Qt::FocusReason reason = Qt::OtherFocusReason);
    void selectOnly(QMediaBlockChunk *block);
    void scrollToBlock(const QMediaBlockChunk &block, qint64 time);
    void scrollTo(int row, qint64 time);
    bool isInSight(const QMediaBlockChunk &block) const;

    std::vector<QMediaBlockChunk *> readingOrder() const;
    std::vector<QMediaBlockChunk *> wayFromHere(bool forward, int &ahead) const;
    QMediaBlockChunk *neighbourChunk(bool next, bool wrap) const;

    void showFullScreenState(bool fullScreen);
    void InitBkChunkPixel();
    void setZoomRatio(double ratio);
    void zoomBySteps(int steps);

    QSubtitleListManager *m_lists;  // the program's

    // Children of the workspace, or of one of them.
    QFileToolBarWgt *m_fileToolbar;
    QTLToolBarWgt *m_timelineToolbar;
    QTailToolbarWgt *m_outputToolbar;
    QImportFileMainWgt *m_importPanel;
    QSubtitleProEditorCtrl *m_proCtrl;
    QSubtitleProEditorWgt *m_proPanel;
    QSubtitleProEditorView *m_proView;
    QPlayAreaWgt *m_playArea;
    QTLPlayWidget *m_playWidget;
    QMediaPlayControlWgt *m_playControl;
    QVXTimeLineWgt *m_timeline;
    QVXWidget *m_splitterArea;
    QUndoStack *m_undoStack;
    QInitTrackThread *m_lineThread;
    QPointer<QMenuBarManager> m_menus;  // not owned

    QGestureEditWindow *m_gestureWindow;
    std::unique_ptr<QTLPlayManager> m_playManager;
    std::unique_ptr<QGestureSubject> m_gestureSubject;
    std::unique_ptr<QTLTestMediaBkDelegateConrol> m_blockColors;
    std::unique_ptr<QTLMenuManagerDel> m_contextMenus;
    std::unique_ptr<QExportSubtitleFileThread> m_exportThread;  // of the last export

    QString m_mediaPath;                        // empty while no video is open
    QMediaBlockChunk *m_editedBlock = nullptr;  // the only selected one, shown in the panel
    bool m_fullScreen = false;
    bool m_isInHistory = false;  // undo or redo is at work
    bool m_isClosingAsked = false;
    double m_zoomValue = 0;  // of the zoom slider, at the last step
    double m_zoomRatio = 1;  // of the ruler, when a drag on it began

    // While lines are being put on the timeline
    std::vector<QBaseSubtitleInfo> *m_pendingLines = nullptr;  // the caller's, until it begins
    QProIndicatorDlg *m_loadingDialog = nullptr;

    /// Lines of the current list that the timeline cannot show, such as those behind the end of
    /// the video. They go back into the list as they are.
    std::vector<QBaseSubtitleInfo> m_linesWithoutBlock;
};
