#include "QSubtitleProEditorCtrl.h"

#include "BlockEdit.h"
#include "BlockTimes.h"
#include "MovedLine.h"
#include "QGestureSubject.h"
#include "QMediaBlockChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "QVeAnyUtiliy.h"
#include "RecordCommand.h"
#include "SubTiTleInfoTransform.h"
#include "SubtitleBlock.h"
#include "VXTLSetMediaTimeCommand.h"

#include <algorithm>

namespace {

quint32 withAlpha(quint32 color, int alpha)
{
    return quint32(SubTiTleInfoTransform::setAlpha(int(color), alpha));
}

/// With the opacity that `color` has.
quint32 withRgb(quint32 color, int rgb)
{
    return withAlpha(quint32(rgb), SubTiTleInfoTransform::getAlpha(int(color)));
}

/// The panel knows whole widths only. A thin outline is not shown as none: it could not be removed.
int wholeOutline(double width)
{
    return width > 0.0 ? std::max(int(width), 1) : 0;
}

}  // namespace

QSubtitleProEditorCtrl::QSubtitleProEditorCtrl(QObject *parent)
    : QObject(parent)
{
}

void QSubtitleProEditorCtrl::setTimeLineWgt(QVXTimeLineWgt *timeline)
{
    if (timeline == m_timeLineWgt)
        return;
    if (m_timeLineWgt)
        m_timeLineWgt->trackManager(false)->disconnect(this);
    m_timeLineWgt = timeline;
    if (timeline) {
        QTrackManager *tracks = timeline->trackManager(false);
        connect(tracks, &QTrackManager::emitDeletedBlock, this,
                &QSubtitleProEditorCtrl::blockDeleted);
        connect(tracks, &QTrackManager::emitDeleteAllTrack, this,
                [this] { m_curBkChunk = nullptr; });
    }
}

QVXTimeLineWgt *QSubtitleProEditorCtrl::getTimeLineWgt() const
{
    return m_timeLineWgt;
}

/// The change of the selection is told only after the block is gone.
void QSubtitleProEditorCtrl::blockDeleted(QMediaBlockChunk *block, bool forGood)
{
    if (forGood && block == m_curBkChunk)
        m_curBkChunk = nullptr;
}

bool QSubtitleProEditorCtrl::readLine(QMediaBlockChunk *block, QBaseSubtitleInfo &line)
{
    QBaseMediaSettings *settings = mediaSettings(block);
    return settings && settings->getSubtitleBaseInfo(line, false);
}

void QSubtitleProEditorCtrl::restoreLine(QMediaBlockChunk *block, const QBaseSubtitleInfo &line)
{
    QBaseSubtitleInfo current;
    if (!readLine(block, current))
        return;
    current.copyStyle(line);
    current.text = line.text;
    current.firstLook = line.firstLook;  // it names the place of that text
    mediaSettings(block)->setSubtitleBaseInfo(current, false);
    emit emitRefreshSubtitleData(block);
}

void QSubtitleProEditorCtrl::setCurSelectItme(QMediaBlockChunk *bkChunk)
{
    emit emitEndEditing();
    m_curBkChunk = bkChunk;
    if (!bkChunk)
        return;
    refreshSubtitleSynchrUi(m_subtitlePro, bkChunk);
    tellTimes();
    emit emitRefreshProEditorUI(m_subtitlePro);
}

void QSubtitleProEditorCtrl::tellTimes()
{
    const qint64 start = m_curBkChunk->getBlockStartTime();
    emit emitStartTiemChange(start);
    emit emitEndTimeChange(start + m_curBkChunk->getBlockDuration());
}

void QSubtitleProEditorCtrl::refreshSubtitleSynchrUi(SubtitlePro &pro, QMediaBlockChunk *bkChunk)
{
    QBaseSubtitleInfo line;
    if (!readLine(bkChunk, line))
        return;
    pro.text = line.text;
    pro.fontColor = int(line.fontColor);
    pro.fontFamily = line.fontFamily;
    pro.fontSize = line.fontSize;
    pro.bBold = line.bold > 0;
    pro.bItalic = line.italic > 0;
    pro.bUnderline = line.underline > 0;
    pro.outlineColor = int(line.outlineColor);
    pro.outlineSize = wholeOutline(line.outlineWidth);
    pro.fontAlpha = SubTiTleInfoTransform::getAlpha(pro.fontColor);
    pro.bgColor = int(line.boxColor);
    pro.bgAlpha = SubTiTleInfoTransform::getAlpha(pro.bgColor);
    pro.bUseAlignment = line.useAlignment;
    pro.alignment = line.alignment;
    pro.marginV = line.marginV;
    pro.bLayoutChanged = line.bLayoutChanged;
    pro.bBgChanged = line.bBgChanged;
}

void QSubtitleProEditorCtrl::sychrInfoToMediaSetting(QMediaBlockChunk *bkChunk,
                                                     const SubtitlePro &pro)
{
    QBaseSubtitleInfo line;
    if (!readLine(bkChunk, line))
        return;
    line.text = pro.text;
    // A line from a file may have several opacities, stretched letters and any outline. It keeps
    // them until the property that stands for them is changed.
    if (pro.fontAlpha != SubTiTleInfoTransform::getAlpha(int(line.fontColor))) {
        for (quint32 *color : {&line.fontColor, &line.outlineColor, &line.backColor})
            *color = withAlpha(*color, pro.fontAlpha);
    }
    if (!QVeAnyUtiliy::equalDouble(pro.fontSize, line.fontSize))
        line.resizeFont(pro.fontSize);
    if (pro.outlineSize != wholeOutline(line.outlineWidth))
        line.outlineWidth = pro.outlineSize;
    line.fontColor = withRgb(line.fontColor, pro.fontColor);
    line.outlineColor = withRgb(line.outlineColor, pro.outlineColor);
    line.fontFamily = pro.fontFamily;
    line.bold = pro.bBold;
    line.italic = pro.bItalic;
    line.underline = pro.bUnderline;
    line.boxColor = withAlpha(quint32(pro.bgColor), pro.bgAlpha);
    line.useAlignment = pro.bUseAlignment;
    line.alignment = pro.alignment;
    line.marginV = pro.marginV;
    line.bLayoutChanged = pro.bLayoutChanged;
    line.bBgChanged = pro.bBgChanged;
    mediaSettings(bkChunk)->setSubtitleBaseInfo(line, false);
}

void QSubtitleProEditorCtrl::refreshSubtitleData()
{
    refreshSubtitleData(m_curBkChunk, m_subtitlePro);
}

void QSubtitleProEditorCtrl::refreshSubtitleData(QMediaBlockChunk *bkChunk, const SubtitlePro &pro)
{
    sychrInfoToMediaSetting(bkChunk, pro);
    emit emitRefreshSubtitleData(bkChunk);
}

void QSubtitleProEditorCtrl::refreshGesture(QMediaBlockChunk *bkChunk)
{
    GestureItem item;
    if (QGestureSubject::getGestureInfo(item, bkChunk))
        emit emitRefreshGesture(item);
}

// Properties. Colours of text and outline leave the size of the text as it is.

void QSubtitleProEditorCtrl::setText(const QString &text)
{
    m_subtitlePro.text = text;
    m_subtitlePro.bLayoutChanged = true;
}

void QSubtitleProEditorCtrl::setFontColor(int color)
{
    m_subtitlePro.fontColor = color;
    m_subtitlePro.bLayoutChanged = false;
}

void QSubtitleProEditorCtrl::setFontFamily(const QString &style)
{
    m_subtitlePro.fontFamily = style;
    m_subtitlePro.bLayoutChanged = true;
}

void QSubtitleProEditorCtrl::setFontSize(double size)
{
    m_subtitlePro.fontSize = size;
    m_subtitlePro.bLayoutChanged = true;
}

void QSubtitleProEditorCtrl::setBold(bool bBold)
{
    m_subtitlePro.bBold = bBold;
    m_subtitlePro.bLayoutChanged = true;
}

void QSubtitleProEditorCtrl::setItalic(bool bItalic)
{
    m_subtitlePro.bItalic = bItalic;
    m_subtitlePro.bLayoutChanged = true;
}

void QSubtitleProEditorCtrl::setUnderLine(bool bUnderline)
{
    m_subtitlePro.bUnderline = bUnderline;
    m_subtitlePro.bLayoutChanged = true;
}

void QSubtitleProEditorCtrl::setOutlineColor(int color)
{
    m_subtitlePro.outlineColor = color;
    m_subtitlePro.bLayoutChanged = false;
}

void QSubtitleProEditorCtrl::setOutlineSize(int size)
{
    m_subtitlePro.outlineSize = size;
    m_subtitlePro.bLayoutChanged = true;
}

void QSubtitleProEditorCtrl::setFontAlpha(int alpha)
{
    m_subtitlePro.fontAlpha = alpha;
    m_subtitlePro.bLayoutChanged = false;
}

void QSubtitleProEditorCtrl::setBgColor(int color)
{
    m_subtitlePro.bgColor = color;
    m_subtitlePro.bLayoutChanged = false;
    m_subtitlePro.bBgChanged = true;
}

void QSubtitleProEditorCtrl::setBgAlpha(int alpha)
{
    m_subtitlePro.bgAlpha = alpha;
    m_subtitlePro.bLayoutChanged = false;
    m_subtitlePro.bBgChanged = true;
}

void QSubtitleProEditorCtrl::setUseAlignment(bool useAlignment)
{
    m_subtitlePro.bUseAlignment = useAlignment;
    m_subtitlePro.bLayoutChanged = true;
}

void QSubtitleProEditorCtrl::setAlignment(int align)
{
    m_subtitlePro.alignment = align;
    setUseAlignment(true);
}

void QSubtitleProEditorCtrl::setMarginV(double marginV)
{
    m_subtitlePro.marginV = marginV;
    m_subtitlePro.bLayoutChanged = true;
}

// Times

void QSubtitleProEditorCtrl::OnStartTimeChange(qint64 time, bool)
{
    changeTime(time, true);
}

void QSubtitleProEditorCtrl::OnEndTimeChange(qint64 time, bool)
{
    changeTime(time, false);
}

void QSubtitleProEditorCtrl::changeTime(qint64 time, bool isStart)
{
    if (!m_curBkChunk || !m_timeLineWgt)
        return;
    m_subtitlePro.bLayoutChanged = false;
    const qint64 remaining =
        isStart ? endOf(*m_curBkChunk) - time : time - m_curBkChunk->getBlockStartTime();
    if (remaining >= m_curBkChunk->getMinimumDuration())
        m_timeLineWgt->trackViewView()->trimBkChunk(m_curBkChunk, time, isStart);
    else
        moveBlock(time, isStart);
    m_timeLineWgt->refreshBlockData(m_curBkChunk);
}

void QSubtitleProEditorCtrl::moveBlock(qint64 time, bool isStart)
{
    QTrackView *view = m_timeLineWgt->trackViewView();
    const VXTLMediaTimeInfo times =
        movedLine(*m_curBkChunk, time, isStart, view->fixedTimeLenght());
    if (times == m_curBkChunk->getCurrtTimeInfo())
        return;
    m_timeLineWgt->trackManager(false)->trackOpeateChange();
    const BlockEdit edit(*view, QStringLiteral("moveBlock"));
    pushCommand<VXTLSetMediaTimeCommand>(m_timeLineWgt->undoManager(), m_timeLineWgt, m_curBkChunk,
                                         times, BlockMoved);
    view->refreshMediaTimeInfo(&times, m_curBkChunk, BlockMoved);
}

void QSubtitleProEditorCtrl::OnCurBlockOperatedChange(QMediaBlockChunk *bkChunk, int)
{
    if (bkChunk && bkChunk == m_curBkChunk)
        tellTimes();
}

// Editing on the picture

void QSubtitleProEditorCtrl::OnGestureOpreatedChange(bool bScale)
{
    QBaseSubtitleInfo line;
    if (!readLine(m_curBkChunk, line))
        return;
    line.useAlignment = false;  // it stands where the gesture has put it
    if (bScale) {
        line.resizeFont(int(line.getFontSize() + 0.5));
        line.bLayoutChanged = true;
    }
    mediaSettings(m_curBkChunk)->setSubtitleBaseInfo(line, false);
    refreshSubtitleSynchrUi(m_subtitlePro, m_curBkChunk);
    emit emitRefreshSubtitleData(m_curBkChunk);
    emit emitRefreshProEditorUI(m_subtitlePro);
}

void QSubtitleProEditorCtrl::OnRefreshOpsitionUi(bool useAlign)
{
    QBaseSubtitleInfo line;
    if (!readLine(m_curBkChunk, line))
        return;
    const double size = line.getFontSize();
    if (line.useAlignment == m_subtitlePro.bUseAlignment &&
        line.alignment == m_subtitlePro.alignment && line.marginV == m_subtitlePro.marginV &&
        QVeAnyUtiliy::equalDouble(size, m_subtitlePro.fontSize)) {
        return;  // the step belongs to another line
    }
    refreshSubtitleSynchrUi(m_subtitlePro, m_curBkChunk);
    m_subtitlePro.fontSize = size;
    emit emitRefreshProEditorUI(m_subtitlePro);
    if (useAlign)
        refreshGesture(m_curBkChunk);
}
