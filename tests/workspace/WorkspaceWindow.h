#pragma once

#include "QMainWidget.h"

#include <QStringList>
#include <QWidget>

class QBaseSubtitleInfo;
class QMediaBlockChunk;
class QMenuBarManager;
class QTLPlayManager;
class QTrackItemChunk;
class QTrackManager;
class QVXTimeLineWgt;

/// The workspace with its menus in a window, as the program shows it.
class WorkspaceWindow : public QWidget
{
public:
    WorkspaceWindow();
    ~WorkspaceWindow() override;

    /// Opens a video as if it had been chosen; the answer tells whether it is there now.
    bool open(const QString &video);

    /// The lines of visible and hidden tracks by track, then start: "1: 2000+3000 text", times in
    /// milliseconds, from the blocks.
    QStringList lines() const;
    /// The lines of the current list, in its order, once the timeline was written back.
    QStringList savedLines() const;
    QMediaBlockChunk *block(const QString &text) const;
    QStringList selected() const;
    static QBaseSubtitleInfo &lineOf(const QMediaBlockChunk *block);
    /// From the first row of lines, which has number 0.
    QTrackItemChunk *track(int row) const;

    qint64 playTime() const;  // of the play head, in milliseconds
    void setPlayTime(qint64 milliseconds) const;

    /// The centre of a block on the screen of the track view.
    QPoint placeOf(const QMediaBlockChunk *block) const;

    QMenuBarManager *menus;
    QMainWidget *workspace;
    QVXTimeLineWgt *timeline;
    QTrackManager *tracks;
    QWidget *rows;  // the viewport of the track view

protected:
    void resizeEvent(QResizeEvent *event) override;
};
