#pragma once

#include <QList>
#include <QObject>
#include <QPoint>

#include <array>

class QAction;
class QMediaBlockChunk;
class QMenu;
class QTLMenuManagerDelegate;
class QTimeSignInfo;
class QTrackItemChunk;
class QTrackView;
class QTransitionBridgeChunk;
class QVXMenu;
class QVXTLUndoManager;
class QVXTimeLineWgt;

/// The context menus of a timeline and what their entries do. Each entry acts on what lies under
/// the point at which a menu was asked for last, so the application can connect menus of its own
/// (`QTLMenuManagerDelegate`) to these slots. Points are those of the track view's viewport.
///
/// A speed section is told by its start in the block's play time, the length of media that it
/// plays and the time that it takes, all in microseconds; without media it is a freeze frame.
class QTLMenuManager : public QObject
{
    Q_OBJECT

public:
    enum TrackLevelsOperate {
        LevelToFront = 0,
        LevelForward = 1,
        LevelBackward = 2,
        LevelToBack = 3,
    };

    /// The menus are children of the timeline's track view: delete the manager before it.
    explicit QTLMenuManager(QVXTimeLineWgt *timeline, QObject *parent = nullptr);
    ~QTLMenuManager() override;

    virtual void retranslateUi();
    // The menu to open, with its entries set for what is under the point; null for none.
    virtual QMenu *showMenuState(const QPoint &point, QTrackItemChunk *track,
                                 QMediaBlockChunk *block);
    virtual QMenu *showHeaderMenuState(const QPoint &point, QTrackItemChunk *track);
    virtual QMenu *showTransitionMenuState(const QPoint &point, QTransitionBridgeChunk *bridge);
    virtual QMenu *showSpeedMenuState(const QPoint &point, QMediaBlockChunk *block,
                                      qint64 startTime, qint64 srcDuration, qint64 speedDuration);
    virtual QMenu *showMediaSignMenuState(const QPoint &point, QMediaBlockChunk *block,
                                          QTimeSignInfo *sign);

    /// Its owner keeps the hook, at least as long as menus are shown.
    void setMenuDelegate(QTLMenuManagerDelegate *hook);
    /// All menus, to be styled: track, "Insert Track", block, speed, "Slow", "Fast", freeze frame
    /// and marker.
    QList<QVXMenu *> trackMenus() const;
    QVXTLUndoManager *undoManager() const;

    // A menu was asked for.
    void showCustomContextMenu(const QPoint &point);
    /// `point` is one of the track header.
    void showCustomHeaderMenu(const QPoint &point);
    void showCustomTransBridgeMenu(const QPoint &) {}  // transitions have no menu
    void showCustomSpeedMenu(const QPoint &point);
    void showCustomMediaSignMenu(const QPoint &point);

public slots:
    // Tracks
    void actTrackPasteBkChunk();
    void actAddTrack();
    void actInsetTrackTop();
    void actInsetTrackBottom();
    void actDelectEmptyTrack();
    void actDelectThisTrack();
    void actTrackRename();
    void actTrackSelectAll();
    void actChangeTrackDisable();
    void actChangeTrackLocked();
    /// For the manager's own four entries only.
    void actChangeTrackLevels();
    void changeTrackLevels(QTrackItemChunk *track, TrackLevelsOperate moveOperate);
    void actSeekNextMedia();
    void actSeekPreMedia();

    // Blocks
    void copySelectBkChunk();
    void pasteBkChunk();
    void shearBkChunk();
    void deleteSelectBkChunk();
    void deleteSelectTransChunk();

    // Speed sections
    void changeSpeedCustom();
    /// The speed is the text of the entry: "0.5x".
    void changeMediaSpeed();
    void changeSpeedNarmal();
    void changeFrameDuration();
    void deleteFrameFreezeFrame();

    // Markers
    void actEditMediaSign();
    void actDeleteMediaSign();
    /// Those on blocks and those of the timeline, in one undo step.
    void actClearAllSign();

signals:
    void emitSpeedCustom(QMediaBlockChunk *speedChunk, qint64 startTime, qint64 srcDuration,
                         qint64 speedDuration);
    void emitFrameDuration(QMediaBlockChunk *speedChunk, qint64 startTime, qint64 speedDuration);

private:
    /// The speed section under the point of the menu; no block when there is none.
    struct SpeedSection
    {
        QMediaBlockChunk *block = nullptr;
        qint64 start = 0;
        qint64 sourceDuration = 0;
        qint64 playDuration = 0;
    };

    void InitTrackMenu();
    void InitBlockMenu();
    void InitSpeedMenu();
    void InitSignMenu();
    QAction *makeAction(void (QTLMenuManager::*slot)());
    void addSpeeds(QVXMenu &menu, const QStringList &factors);

    void fillTrackMenu(const QTrackItemChunk *track);
    void updateTrackActions(const QTrackItemChunk *track);
    void updateBlockActions(const QTrackItemChunk *track);

    QTrackView *trackView() const;
    int rowAtPoint() const;
    QTrackItemChunk *trackAtPoint() const;
    SpeedSection speedAtPoint() const;
    void insertTrack(bool above);

    QVXTimeLineWgt *m_timeline;
    QPoint m_point;                            // where a menu was asked for last
    QTLMenuManagerDelegate *m_hook = nullptr;  // not owned

    // The menus are children of the track view, the actions of this object.
    QVXMenu *m_trackMenu = nullptr;
    QVXMenu *m_insertTrackMenu = nullptr;
    QAction *m_trackPaste = nullptr;
    QAction *m_trackAbove = nullptr;
    QAction *m_trackBelow = nullptr;
    QAction *m_trackAdd = nullptr;
    QAction *m_trackDelete = nullptr;
    QAction *m_trackDeleteEmpty = nullptr;
    QAction *m_trackRename = nullptr;
    QAction *m_trackSelectAll = nullptr;
    QAction *m_trackVisible = nullptr;
    QAction *m_trackLocked = nullptr;
    std::array<QAction *, 4> m_trackLevels{};  // by TrackLevelsOperate
    QAction *m_previousMedia = nullptr;
    QAction *m_nextMedia = nullptr;

    QVXMenu *m_blockMenu = nullptr;
    QAction *m_blockCut = nullptr;
    QAction *m_blockCopy = nullptr;
    QAction *m_blockPaste = nullptr;
    QAction *m_blockDelete = nullptr;

    QVXMenu *m_speedMenu = nullptr;
    QVXMenu *m_slowMenu = nullptr;
    QVXMenu *m_fastMenu = nullptr;
    QAction *m_speedCustom = nullptr;
    QAction *m_speedNormal = nullptr;
    QVXMenu *m_freezeMenu = nullptr;
    QAction *m_freezeDuration = nullptr;
    QAction *m_freezeDelete = nullptr;

    QVXMenu *m_signMenu = nullptr;
    QAction *m_signEdit = nullptr;
    QAction *m_signDelete = nullptr;
    QAction *m_signDeleteAll = nullptr;
};
