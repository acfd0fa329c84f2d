#pragma once

#include "QTreeNode.h"
#include "TimelineTypes.h"
#include "VXTLMediaTimeInfo.h"

#include <QImage>

#include <array>

class QTimelinePrivate;

/// The record of everything that lies on a track: its times in microseconds, what media it shows,
/// and what mouse gestures note about it. A block is selected while its check state is 2.
class QBaseTrackChunk : public QTreeNode
{
public:
    QBaseTrackChunk();
    ~QBaseTrackChunk() override;

    /// With `scale`, keeps a picture that fits into 100 x 100 pixels.
    virtual void setBlockIcon(const QImage &icon, bool scale);
    virtual qint64 getBlockStartTime() const { return m_time.start; }
    virtual qint64 getBlockDuration() const { return m_time.duration; }
    virtual qint64 getBlockRightAppendLeng() const { return m_time.rightAppend; }
    virtual void setBlockRightAppendLeng(qint64 length) { m_time.rightAppend = length; }
    /// In thousandths of the normal speed.
    virtual unsigned int getBlockSpeed() const { return m_speed; }
    virtual double getBlockSpeedRate() const { return m_speed / baseSpeedRate(); }
    virtual qint64 getSourceBlockDuration() const { return m_time.duration; }
    virtual void setMinimumDuration(qint64 duration);
    virtual qint64 getMinimumDuration() const;
    /// 0 for none.
    virtual void setMaximumDuration(qint64 duration);
    virtual qint64 getMaximumDuration() const;
    /// Also sets whether the block stretches and has audio and video.
    virtual void setMediaType(blockMediaType type);
    virtual blockMediaType getMediaType() const { return m_mediaType; }
    /// A block that stretches has no media whose ends could be trimmed.
    virtual void setStretchEnable(bool enable) { m_stretchEnable = enable; }
    virtual bool stretchEnable() const { return m_stretchEnable; }
    virtual void setHaveAudioEnable(bool enable) { m_haveAudio = enable; }
    virtual bool getHaveAudioEnable() const { return m_haveAudio; }
    virtual void setHaveVideoEnable(bool enable) { m_haveVideo = enable; }
    virtual bool getHaveVideoEnable() const { return m_haveVideo; }
    /// Notes the times at the press of the mouse, for the functions that take `pressed`.
    virtual void savePressValue() { m_press = m_time; }
    // Exact and whole pixels from time 0. A block is never less than 3 whole pixels long.
    virtual double getPhysicalStartX(const QTimelinePrivate *scale, bool pressed) const;
    virtual double getPhysicalLength(const QTimelinePrivate *scale, bool pressed) const;
    virtual int getVisibleStartX(const QTimelinePrivate *scale, bool pressed) const;
    virtual int getVisibleLength(const QTimelinePrivate *scale, bool pressed) const;
    virtual void copyBlockAttribute(const QBaseTrackChunk *source);

    /// The name is the title of the record.
    void setBlockName(std::string name) { SetTitle(std::move(name)); }
    std::string getBlockName() const { return GetTitle(); }
    const QImage &getBlockIcon() const { return m_icon; }

    void setBlockStartTime(qint64 time);
    void setBlockDuration(qint64 duration);
    void setBlockSpeed(unsigned int speed) { m_speed = speed == 0 ? 1 : speed; }
    static double baseSpeedRate() { return 1000.0; }
    void setTrimLeftTimeLeng(qint64 length) { m_time.trimLeft = length; }
    qint64 getTrimLeftTimeLeng() const { return m_time.trimLeft; }
    void setTrimRightTimeLeng(qint64 length) { m_time.trimRight = length; }
    qint64 getTrimRightTimeLeng() const { return m_time.trimRight; }

    qint64 getPressStartTime() const { return m_press.start; }
    qint64 getPressDurationTime() const { return m_press.duration; }
    qint64 getPressTrimLeftTimeLeng() const { return m_press.trimLeft; }
    qint64 getPressTrimRightTimeLeng() const { return m_press.trimRight; }
    VXTLMediaTimeInfo getPressTimes() const { return m_press; }

    /// The current times; `savePressUndoValue` keeps them and the row for the undo record.
    VXTLMediaTimeInfo getCurrtTimeInfo() const { return m_time; }
    void setTimes(const VXTLMediaTimeInfo &times);
    /// What `from` becomes when the block begins and ends elsewhere. Each end keeps what of the
    /// media belongs to it.
    VXTLMediaTimeInfo timesBetween(const VXTLMediaTimeInfo &from, qint64 start, qint64 end) const;
    void savePressUndoValue() { m_undoTime = m_time; }
    VXTLMediaTimeInfo getPressUndoValue() const { return m_undoTime; }
    void savePressUndoRow(int row) { m_pressUndoRow = row; }
    int getPressUndoRow() const { return m_pressUndoRow; }

    /// The block only previews a drag.
    void setIsTempDrag(bool temp) { m_isTempDrag = temp; }
    bool getIsTempDrag() const { return m_isTempDrag; }
    /// A track row to remember while copying, pasting and dragging.
    void setTempRow(int row) { m_tempRow = row; }
    int getTempRow() const { return m_tempRow; }
    /// A check state to remember while a rubber band changes the selection.
    void setTempCheckState(int state);
    int getTempCheckState() const;
    /// Dragged in from outside and not dropped yet.
    void setIsDraging(bool dragging);
    bool getIsDraging() const;

    /// A block and the copy that stands for it during a drag know each other. A copy is not a valid
    /// block: the track manager does not announce it.
    bool getIsValidChunk() const { return !m_realBody; }
    QBaseTrackChunk *getRealBodyChunk() const { return m_realBody; }
    void setRealBodyChunk(QBaseTrackChunk *block) { m_realBody = block; }
    /// The drag that has brought the block, or that for which it stands, may leave with it again.
    bool isDraggedIn() const { return (m_realBody ? m_realBody : this)->getIsDraging(); }
    QBaseTrackChunk *getFakebodyChunk() const { return m_fakeBody; }
    void setFakeBodyChunk(QBaseTrackChunk *copy) { m_fakeBody = copy; }

    void setAttribute(TL::BlockMediaAttribute attribute, bool on);
    bool getAttribute(TL::BlockMediaAttribute attribute) const;
    /// For attributes from 32 on.
    bool bkAttribute_helper(TL::BlockMediaAttribute attribute) const;
    quint32 lowAttribute() const { return m_lowAttribute; }
    const quint32 *highAttribute() const { return m_highAttribute.data(); }

    // Places in pixels that a gesture may keep with the block.
    void setPressStartPos(int x);
    int getPressStartPos() const;
    void setPressLength(int length);
    int getPressLength() const;
    void setTrimStartLength(int length);
    int getTrimStartLength() const;
    void setTrimEndLength(int length);
    int getTrimEndLength() const;
    void setPressTrimStartLength(int length);
    int getPressTrimStartLength() const;
    void setPressTrimEndLength(int length);
    int getPressTrimEndLength() const;

    // The conversions of `scale`; 0 with a warning when it is null.
    double timeConvertPos(const QTimelinePrivate *scale, qint64 time) const;
    qint64 PosConvertTime(const QTimelinePrivate *scale, int x) const;

private:
    VXTLMediaTimeInfo m_time;
    VXTLMediaTimeInfo m_press;
    VXTLMediaTimeInfo m_undoTime;
    int m_pressUndoRow = 0;
    int m_tempRow = 0;
    blockMediaType m_mediaType = MediaVideo;
    unsigned int m_speed = 1000;
    bool m_isTempDrag = false;
    bool m_stretchEnable = true;
    bool m_haveAudio = false;
    bool m_haveVideo = false;
    QImage m_icon;
    quint32 m_lowAttribute = 0;                // one bit for each of the attributes 0 to 31
    std::array<quint32, 4> m_highAttribute{};  // and 32 to 159
    QBaseTrackChunk *m_fakeBody = nullptr;     // not owned
    QBaseTrackChunk *m_realBody = nullptr;     // not owned
};
