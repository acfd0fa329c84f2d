#pragma once

#include "QTLMenuManagerDelegate.h"

class QAction;
class QVXMenu;
class QVXTimeLineWgt;

/// The context menus of the editor's timeline: one for a subtitle block, one for the empty space of
/// a track. What the timeline can't do alone is a signal to the workspace.
class QTLMenuManagerDel : public QTLMenuManagerDelegate
{
    Q_OBJECT

public:
    explicit QTLMenuManagerDel(QVXTimeLineWgt *timeline, QObject *parent = nullptr);

    QMenu *showMenu(const QPoint &point, QTrackItemChunk *track, QMediaBlockChunk *block,
                    void *exInfo) override;
    void retranslateUi();

public slots:
    void actTrackSelectAll();
    void actActTrackDelSelectAll();
    void OnActTrackSelect();
    void insertTrackABove();
    void insertTrackBottom();
    void actDelectEmptyTrack();
    void splitBkChunk();
    void deleteSelectBkChunk();

signals:
    void OnActCreateBkChunk();
    void OnActFindBkChunk();
    void OnActNextBkChunk();
    void OnActPreviousBkChunk();
    void OnDelectThisTrack();
    void OnActRemoveAllESubtitle();
    void OnActApplyAllTrack();
    void OnActApplyCurTrack();

private:
    void InitTrackMenu();
    void InitBlockMenu();
    template <class Member>
    QAction *makeAction(Member member);
    QVXMenu *makeMenu();

    QMenu *blockMenu(const QTrackItemChunk &track);
    QMenu *trackMenu(const QTrackItemChunk &track);

    QVXTimeLineWgt *m_timeline;

    // The menus are children of the track view, the actions of this object.
    QVXMenu *m_trackMenu;
    QVXMenu *m_insertMenu;
    QAction *m_above;
    QAction *m_below;
    QAction *m_deleteTrack;
    QAction *m_deleteEmptyTracks;
    QAction *m_deleteBlank;
    QAction *m_selectAll;
    QAction *m_selectTrack;
    QAction *m_find;
    QAction *m_create;       // in no menu
    QAction *m_deselectAll;  // likewise

    QVXMenu *m_blockMenu;
    QVXMenu *m_styleMenu;
    QAction *m_applyToAll;
    QAction *m_applyToTrack;
    QAction *m_split;
    QAction *m_previous;
    QAction *m_next;
    QAction *m_delete;
};
