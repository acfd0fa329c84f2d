#pragma once

#include "GestureItem.h"
#include "SubtitlePro.h"

#include <QObject>
#include <QPointer>

class QBaseSubtitleInfo;
class QMediaBlockChunk;
class QVXTimeLineWgt;

/// Stands between the property panel and the block whose subtitle line it shows: keeps a copy of
/// the line's properties, writes it into the block and tells everybody who shows the line. Times in
/// microseconds, GUI thread only.
class QSubtitleProEditorCtrl : public QObject
{
    Q_OBJECT

public:
    explicit QSubtitleProEditorCtrl(QObject *parent = nullptr);

    void setTimeLineWgt(QVXTimeLineWgt *timeline);
    QVXTimeLineWgt *getTimeLineWgt() const;
    /// The block that the panel shows. Null when there is none; a deleted one is dropped at once.
    QMediaBlockChunk *getCurBkChunk() const { return m_curBkChunk; }
    void getSubtitleInfo(SubtitlePro &out) const { out = m_subtitlePro; }

    /// The whole line of a block; false, and nothing changed, when it has none.
    static bool readLine(QMediaBlockChunk *block, QBaseSubtitleInfo &line);
    /// Gives the block text and style of `line` and tells it, to take back an edit of the panel.
    void restoreLine(QMediaBlockChunk *block, const QBaseSubtitleInfo &line);

public slots:
    /// Null ends the editing; the copy keeps the last properties.
    void setCurSelectItme(QMediaBlockChunk *bkChunk);

    void refreshSubtitleSynchrUi(SubtitlePro &pro, QMediaBlockChunk *bkChunk);
    void sychrInfoToMediaSetting(QMediaBlockChunk *bkChunk, const SubtitlePro &pro);
    /// Writes the copy into the current block and tells it.
    void refreshSubtitleData();
    void refreshSubtitleData(QMediaBlockChunk *bkChunk, const SubtitlePro &pro);
    /// Has the block's box on the picture follow.
    void refreshGesture(QMediaBlockChunk *bkChunk);

    // These change the copy only; `refreshSubtitleData` must follow.
    void setText(const QString &text);
    void setFontColor(int color);
    void setFontFamily(const QString &style);
    void setFontSize(double size);
    void setBold(bool bBold);
    void setItalic(bool bItalic);
    void setUnderLine(bool bUnderline);
    void setOutlineColor(int color);
    void setOutlineSize(int size);
    void setFontAlpha(int alpha);
    void setBgColor(int color);
    void setBgAlpha(int alpha);
    void setUseAlignment(bool useAlignment);
    void setAlignment(int align);  // also switches the alignment on
    void setMarginV(double marginV);

    /// Trim the current block as far as its neighbours allow. A time that would leave nothing of it
    /// moves it there as a whole. `finish` makes no difference.
    void OnStartTimeChange(qint64 time, bool finish);
    void OnEndTimeChange(qint64 time, bool finish);
    /// The panel's times follow moves and trims on the timeline.
    void OnCurBlockOperatedChange(QMediaBlockChunk *bkChunk, int operate);

    /// The user has moved the current line on the picture or, with `bScale`, changed its size.
    void OnGestureOpreatedChange(bool bScale);
    /// Such a step was undone or redone. Whoever did it has written the line of its block; here the
    /// panel only follows, if that is the block it shows.
    void OnRefreshOpsitionUi(bool useAlign);

signals:
    /// The current block is about to change: edits in progress must end now.
    void emitEndEditing();
    void emitRefreshProEditorUI(SubtitlePro pro);
    /// The line of the block has changed. Null without a current block.
    void emitRefreshSubtitleData(QMediaBlockChunk *bkChunk);
    void emitRefreshGesture(GestureItem item);
    void emitStartTiemChange(qint64 time);
    void emitEndTimeChange(qint64 time);

    // Forwarded from the panel to the workspace.
    void emitOnBtnApplyALL();
    void emitOnBtnReset();
    void emitOnBtnNextChunk();
    void emitOnBtnPreviousChunk();
    void emitOnPlayPause();

    // Never emitted: `emitRefreshProEditorUI` tells these changes, too.
    void emitOnUseAlignChange(bool bUse);
    void emitOnFontSizeChange(int size);
    void emitPositionOpreated();

private:
    void changeTime(qint64 time, bool isStart);
    void moveBlock(qint64 time, bool isStart);
    void tellTimes();
    void blockDeleted(QMediaBlockChunk *block, bool forGood);

    SubtitlePro m_subtitlePro;
    QMediaBlockChunk *m_curBkChunk = nullptr;  // the track manager's
    QPointer<QVXTimeLineWgt> m_timeLineWgt;
};
