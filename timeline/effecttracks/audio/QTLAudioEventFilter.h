#pragma once

#include "QTLBaseTrackViewEventFilter.h"

#include <QPersistentModelIndex>

#include <memory>

class QTLAudioController;
class QTLAudioDelegate;

/// Edits volume and fades of blocks with sound, by call and by dragging the volume line and the
/// fade handles. While the program does not draw the sound of blocks, it passes every event on and
/// corrects no fades. Volumes lie between 0 and 1, lengths are microseconds.
class QTLAudioEventFilter : public QTLBaseTrackViewEventFilter
{
    Q_OBJECT

public:
    explicit QTLAudioEventFilter(QWidget *trackView);

    void reRefresh() override;
    void deletedBlockChunk(QMediaBlockChunk *block, bool final) override;

    /// Null without a track view.
    QTLAudioDelegate *audioDelegate() const;
    /// A row without its last line of pixels.
    QRect drawRect(const QModelIndex &index) const;
    /// The area that the sound of a block takes in a row; null when it never had any.
    QRect getAudioRect(const QRect &rowRect, QMediaBlockChunk *block) const;
    void reRefreshAudioData(QMediaBlockChunk *block);
    void setVolumeActive(QMediaBlockChunk *block, bool active);

    // These act on blocks that have sound and whose background sound is on. Those whose last
    // argument has no name repaint and announce nothing, whatever it says.

    // Never recorded.
    void changeAudioVolume(QMediaBlockChunk *block, double volume, bool);
    /// True when the block has this volume now.
    bool changeMediaVolume(QMediaBlockChunk *block, double volume, bool announce);
    void setMediaVolume(QMediaBlockChunk *block, double volume, bool repaint);
    bool changeMediaMute(QMediaBlockChunk *block, bool mute, bool announce);

    // Recorded within the caller's bracket.
    /// True when the length has changed.
    bool changeFadeInTime(QMediaBlockChunk *block, qint64 duration, bool announce);
    bool changeFadeOutTime(QMediaBlockChunk *block, qint64 duration, bool announce);
    void changeAudioFadeInTime(QMediaBlockChunk *block, qint64 duration, bool);
    void changeAudioFadeOutTime(QMediaBlockChunk *block, qint64 duration, bool);
    void setMediaFadeInTime(QMediaBlockChunk *block, qint64 duration, bool repaint);
    void setMediaFadeOutTime(QMediaBlockChunk *block, qint64 duration, bool repaint);
    /// With `record` it is a step of its own, as is the next one.
    void changeAudioMute(QMediaBlockChunk *block, bool mute, bool announce, bool record);
    /// Whether the block has sound at all; for any block.
    void changeMediaAudioEnable(QMediaBlockChunk *block, bool enable, bool record);

    /// Keeps the fades within the length of a block that was trimmed. With `fadeOutWins` it is the
    /// fade-in that gives way.
    void correctMediaFadeTime(QMediaBlockChunk *block, bool fadeOutWins);
    void correctSelectMediaFade(bool fadeOutWins);
    /// Moves the sound of a block to a block of its own, on the next track or a new one. One step.
    bool detachVideoMediaAudio(QMediaBlockChunk *block);

    /// Looks for a fade handle, unless `fadeBlock` is null, and then for a volume line. Only a hit
    /// writes: its block, and the audio or volume area into `rect`.
    bool fineOpearteChunk(const QPoint &position, QMediaBlockChunk **volumeBlock,
                          QMediaBlockChunk **fadeBlock, bool &fadeInSide, QRect &rect) const;
    /// The block that shows its fade handles while the mouse is there.
    QMediaBlockChunk *mouseMoveShowAudioBtn(QMouseEvent *event) const;
    bool mousePress(QMouseEvent *event) override;
    bool mouseMove(QMouseEvent *event) override;
    bool mouseRelease(QMouseEvent *event) override;
    void showAudioOperateTipsInfo();

public slots:
    void setFadeTime(QMediaBlockChunk *, bool, qint64) {}

signals:
    void emitFadeTimeChanged(QMediaBlockChunk *bkChunk, bool bFade);
    void emitVolumeEdited(QMediaBlockChunk *bkChunk);
    void emitFadeInEdited(QMediaBlockChunk *bkChunk);
    void emitFadeOutEdited(QMediaBlockChunk *bkChunk);
    void emitAudioMuteEdited(QMediaBlockChunk *bkChunk);
    void emitAudioEnableChange(QMediaBlockChunk *bkChunk);

protected:
    Qt::Orientations dragDirections() const override;
    void finishGesture() override;
    void mouseLeave() override;
    void forgetGesture() override;

private:
    enum class Handle { None, Volume, FadeIn, FadeOut };
    /// What the mouse points at or holds.
    struct Grip
    {
        Handle handle = Handle::None;
        QMediaBlockChunk *block = nullptr;
        int offset = 0;  // of the mouse: from the top of the line, or from the x of the fade handle
    };

    bool isSoundDrawn() const;
    QTLAudioController *beginEdit(QMediaBlockChunk *block) const;
    std::unique_ptr<QMediaBlockChunk> copySound(QMediaBlockChunk *block) const;
    QTrackItemChunk *trackForSound(const QMediaBlockChunk &block) const;

    QMediaBlockChunk *soundBlockAt(const QPoint &position) const;
    Grip gripAt(const QPoint &position, bool withFades) const;
    Grip fadeGripAt(const QPoint &position, QMediaBlockChunk *block, const QRect &area) const;
    int fadeHandleX(QMediaBlockChunk *block, const QRect &area, bool fadeIn) const;
    int volumeSpan(const QRect &volumeArea) const;
    void dragVolume(const QRect &volumeArea);
    void dragFade(const QRect &area);
    bool hover(QMouseEvent *event);
    void highlightVolumeOf(QMediaBlockChunk *block);
    void showFadeHandlesOf(QMediaBlockChunk *block);

    Grip m_grip;
    QPersistentModelIndex m_pressIndex;
    QPoint m_pointer;  // during a drag
    QMediaBlockChunk *m_activeVolumeBlock = nullptr;
    QMediaBlockChunk *m_fadeShowBlock = nullptr;
};
