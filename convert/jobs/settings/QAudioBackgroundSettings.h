#pragma once

#include "MediaHandles.h"
#include "QSubMediaSetting.h"

#include <vector>

namespace VX_MEDIA_COM {

/// A sound that is mixed into the output. A copy has its own holds on the stream and the player.
class QAudioBackgroundSettings : public QSubMediaSetting
{
public:
    explicit QAudioBackgroundSettings(int mediaType = kAudioBackground)
        : QSubMediaSetting(mediaType)
    {
    }

    /// The type stays.
    void reset() { *this = QAudioBackgroundSettings(type); }

    /// Copies `count` bands: their middles in Hz and their gains in dB. The arrays may be this
    /// record's own; without both there is no equalizer.
    void setEqInfo(uint count, const double *frequencies, const double *gains);
    void resetEq() { setEqInfo(0, nullptr, nullptr); }

    uint eqCount() const { return uint(m_eqGains.size()); }
    const double *eqFrequencies() const { return m_eqFrequencies.data(); }
    const double *eqGains() const { return m_eqGains.data(); }

    // The first of these that is set is the source.
    PlayerHandle audioPlayer;
    StreamHandle audioStream;
    QString audioPath;

    bool isRepeated = false;
    int volume = 100;  ///< percent
    bool isMuted = false;

    // Handed to the library, which gives them no meaning.
    QPoint pairA;
    QPoint pairB;
    std::pair<qint64, int> pairC;

private:
    std::vector<double> m_eqFrequencies;
    std::vector<double> m_eqGains;  // as many
};

}  // namespace VX_MEDIA_COM
