#include "QAudioSubMediaManager.h"

namespace {

constexpr int kMixedWithTheMedium = 1;

}  // namespace

void QAudioSubMediaManager::refreshMediaConfig(void *params, VX_MEDIA_COM::QSubMediaSetting *record)
{
    auto *const output = static_cast<OrvConvParams *>(params);
    const auto *const sound = dynamic_cast<Record *>(record);
    if (!output || !sound)
        return;
    if (sound->audioPlayer)
        OrvConvSetAudioBgMedia(output, sound->audioPlayer.get());
    else if (sound->audioStream)
        OrvConvSetAudioBgStream(output, sound->audioStream.get());
    else if (!sound->audioPath.isEmpty())
        OrvConvSetAudioBgStream(output, streamOfFile(sound->audioPath).get());

    OrvConvSetAudioBgSwitch(output, sound->isRepeated);
    OrvConvSetAudioBgMode(output, kMixedWithTheMedium);
    OrvConvSetAudioBgVolume(output, sound->isMuted ? 0 : sound->volume);
    OrvConvSetAudioBgPairA(output, sound->pairA.x(), sound->pairA.y());
    OrvConvSetAudioBgPairB(output, sound->pairB.x(), sound->pairB.y());
    OrvConvSetAudioBgPairC(output, sound->pairC.first, sound->pairC.second);
    OrvConvSetAudioBgEqualizer(output, sound->eqFrequencies(), sound->eqGains(), sound->eqCount());
}
