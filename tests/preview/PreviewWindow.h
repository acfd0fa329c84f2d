#pragma once

#include "PlayerAndTimeline.h"

#include "QBaseSubtitleInfo.h"
#include "QPlayAreaWgt.h"

#include <QImage>
#include <QWidget>

class QLabel;
class TestMedia;
class QMediaBlockChunk;
class QVXBaseSlider;

/// The preview above a timeline, put together and used as the workspace does it.
class PreviewWindow : public PlayerAndTimeline
{
public:
    explicit PreviewWindow(QWidget *parent = nullptr);
    ~PreviewWindow() override;

    /// Replaces the open video. False when it cannot be opened.
    bool open(const QString &file);
    /// Empties the timeline.
    void clear();
    /// On the first ordinary track.
    QMediaBlockChunk *addLine(const QBaseSubtitleInfo &line);
    QTrackItemChunk *firstTrack() const;
    QMediaBlockChunk *firstBlock() const;
    static QBaseSubtitleInfo *lineOf(const QMediaBlockChunk *block);
    void toggleFullScreen();

    /// The number that a picture of `countedVideo` shows, from 0; -1 when it shows none.
    int shownNumber() const;
    /// 25 pictures a second that show their own number as eight black or white bars.
    static QString countedVideo(const TestMedia &media, int seconds);

    QPlayAreaWgt *area;
    QVXBaseSlider *slider;
    QLabel *time;
    QVXVideoShowWidget *view;

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    bool m_isFullScreen = false;
};
