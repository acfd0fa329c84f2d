#pragma once

#include <QPointer>

#include <functional>

class QMediaBlockChunk;
class QTLSpeedRateEventFilter;
class QVXTimeLineWgt;
struct VXTLMediaTimeInfo;

/// What a speed command keeps of its block to find it again. As the command gives the block all its
/// times, it only takes one that has the start and duration it expects.
class SpeedCommandBlock
{
public:
    using Change = std::function<void(QTLSpeedRateEventFilter &, QMediaBlockChunk *)>;

    SpeedCommandBlock(QVXTimeLineWgt *timeline, const QMediaBlockChunk *block);

    /// There was a timeline, and the block lay on one of its tracks.
    bool isValid() const { return m_row >= 0; }
    /// Runs `apply` for the block, unrecorded; false when none has these times. With `restoreCheck`
    /// it is first selected or deselected as it was.
    bool change(const VXTLMediaTimeInfo &times, bool restoreCheck, const Change &apply) const;

private:
    QPointer<QVXTimeLineWgt> m_timeline;
    int m_row;
    quint64 m_identity;
    int m_check;
};
