#include "QAudioBackgroundSettings.h"

void VX_MEDIA_COM::QAudioBackgroundSettings::setEqInfo(uint count, const double *frequencies,
                                                       const double *gains)
{
    if (!frequencies || !gains)
        count = 0;
    std::vector<double> newFrequencies(frequencies, frequencies + count);
    std::vector<double> newGains(gains, gains + count);
    m_eqFrequencies = std::move(newFrequencies);
    m_eqGains = std::move(newGains);
}
