#include "InputAddress.h"

#include <algorithm>

std::unique_ptr<MediaInput> InputAddress::open(const JobControl &control) const
{
    auto input = std::make_unique<MediaInput>(control.stopFlag());
    if (!medium.open(*input))
        return nullptr;
    if (program)
        input->selectProgram(*program);
    return input;
}

bool readsFrom(const ClipSettings &settings, const MediaAddress &output)
{
    const std::optional<std::string> &file = settings.subtitle.file;
    return file && output.isSameFile(MediaAddress::of(file->c_str()));
}

bool readsFrom(const OutputSettings &settings, const MediaAddress &output)
{
    const auto isOutput = [&output](const std::optional<MediaAddress> &address) {
        return address && address->isSameFile(output);
    };
    return std::any_of(settings.watermarks.begin(), settings.watermarks.end(),
                       [&](const WatermarkSlot &slot) {
                           return isOutput(slot.image.source) || isOutput(slot.image.mask);
                       }) ||
           std::any_of(settings.backgrounds.begin(), settings.backgrounds.end(),
                       [&](const BackgroundSettings &sound) { return isOutput(sound.source); });
}
