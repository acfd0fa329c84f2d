#pragma once

#include "QTLSpeedRateInfo.h"

#include <QList>

class QTLMediaChunk;

/// The speed sections of one block, in play order, and how much of the source lies before, inside
/// and after its visible part. The sections cover the whole play length with its trimmed ends. All
/// times in microseconds.
class QTLSpeedRateController
{
public:
    explicit QTLSpeedRateController(QTLMediaChunk *owner);
    virtual ~QTLSpeedRateController();

    /// The block's own duration while it is not known.
    virtual qint64 getSrcTrimDuration() const;
    virtual qint64 getSrcTrimStartTime() const;
    virtual qint64 getSrcTrimRightTime() const;
    /// False for a block that stretches: it has no media to play faster.
    virtual bool getIsSpeedEnable() const;
    /// Something else than one section at normal speed.
    virtual bool getSpeedIsChange() const;
    virtual void setSrcTrimDuration(qint64 duration);
    virtual void setSrcTrimStartTime(qint64 time);
    virtual void setSrcTrimRightTime(qint64 time);

    bool isInitSpeedRate() const;
    /// A block without sections first gets one over its whole play length.
    QList<QTLSpeedRateInfo> getMultiSpeedRate();
    void setMultiSpeedRate(const QList<QTLSpeedRateInfo> &sections);
    /// Play duration of the first section; without one it is made from the visible part.
    qint64 getSpeedRateTime();
    /// Ignores 0 and less.
    void setSpeedRateTime(qint64 duration);
    /// Of all sections; the source duration while there is none.
    qint64 getSpeedRateAllTime() const;

    /// Start of the section that the user selected, in play time; -1 for none.
    void setSelectSection(qint64 start);
    qint64 getSelectSection() const;

    /// Whether the source trims were ever set. Those of a block that somebody else made are not.
    bool isInitSrcTrim() const { return m_srcTrimDuration != 0; }
    /// Takes over the source trims that the block reports.
    void synchroMediaTime();
    void copySpeedRateData(QTLSpeedRateController *source);

private:
    Q_DISABLE_COPY(QTLSpeedRateController)

    QTLMediaChunk *m_owner;
    qint64 m_srcTrimDuration = 0;
    qint64 m_srcTrimStart = 0;
    qint64 m_srcTrimRight = 0;
    QList<QTLSpeedRateInfo> m_sections;
    qint64 m_selectSection = -1;
};
