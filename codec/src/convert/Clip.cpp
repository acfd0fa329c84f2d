#include "Clip.h"

#include "PushedTrack.h"
#include "ReversedPictures.h"
#include "ReversedSound.h"
#include "orv_media.h"

std::unique_ptr<Clip> Clip::open(const InputAddress &input, const ClipSettings &settings,
                                 const Wishes &wishes, const JobControl &control)
{
    std::unique_ptr<MediaInput> first = input.open(control);
    if (!first)
        return nullptr;
    auto clip = std::make_unique<Clip>();
    clip->settings = settings;
    clip->duration = first->duration();
    const bool takesSound = wishes.sound && first->audio() >= 0;
    if (wishes.pictures && first->video() >= 0)
        clip->pictures = MediumPictures::open(std::move(first));

    // Where there is nothing but sound, noise must not pass for it.
    const auto decodes = [&] {
        const auto trial =
            MediumSound::open(first ? std::move(first) : input.open(control), settings.soundStream);
        return trial && trial->decodes();
    };
    if (takesSound) {
        if (!clip->pictures && !decodes())
            return nullptr;
        clip->sound = MediumSound::open(input.open(control), settings.soundStream);
        if (!clip->sound)
            return nullptr;
    }
    return clip->complete(input, control) ? std::move(clip) : nullptr;
}

std::unique_ptr<Clip> Clip::open(const std::vector<const OrvTrack *> &tracks,
                                 const ClipSettings &settings, const Wishes &wishes,
                                 JobControl &control)
{
    auto clip = std::make_unique<Clip>();
    clip->settings = settings;
    for (const OrvTrack *track : tracks) {
        const int kind = track ? track->queue->kind : 0;
        if (kind == OrvTrackVideo && wishes.pictures && !clip->pictures) {
            clip->pictures = PushedTrack::pictures(*track, control);
            if (!clip->pictures)
                return nullptr;
        } else if (kind == OrvTrackAudio && wishes.sound && !clip->sound) {
            clip->sound = PushedTrack::sound(*track, control);
            if (!clip->sound)
                return nullptr;
        }
    }
    return clip->complete({}, control) ? std::move(clip) : nullptr;
}

bool Clip::complete(const InputAddress &input, const JobControl &control)
{
    if (hasFailed() || (pictures && !PictureGeometry::cutSize(pictures->facts(), settings.crop)))
        return false;
    const SubtitleSettings &wanted = settings.subtitle;
    std::unique_ptr<MediaInput> texts;
    if (wanted.file) {
        texts = std::make_unique<MediaInput>(control.stopFlag());
        if (!texts->openSubtitleFile(wanted.file->c_str()))
            return false;
    } else if (wanted.stream >= 0) {
        texts = input.open(control);
    } else {
        return true;
    }
    subtitle = BurntSubtitle::open(std::move(texts), wanted);
    return subtitle != nullptr;
}

OutputWriter::Inputs Clip::inputs() const
{
    OutputWriter::Inputs inputs;
    if (pictures) {
        inputs.pictures = {*PictureGeometry::cutSize(pictures->facts(), settings.crop),
                           pictures->facts().rate, settings.pictureSpeed};
    }
    if (sound)
        inputs.sound = sound->facts();
    return inputs;
}

bool Clip::hasFailed() const
{
    return (pictures && pictures->hasFailed()) || (sound && sound->hasFailed()) ||
           (subtitle && subtitle->hasFailed());
}

bool Clip::reverse(const PictureEncoder *encoder, JobControl &control)
{
    // Both have to be mirrored about the same time, and what a container says of its end is rough.
    const int64_t guess = duration > 0 ? std::min(range.end, duration) : range.start;
    const int64_t lastPicture =
        pictures ? ReversedPictures::endOf(*pictures, guess, range.end, control) : 0;
    const int64_t lastSound = sound ? ReversedSound::endOf(*sound, guess, range.end, control) : 0;
    range.end = std::clamp(std::max(lastPicture, lastSound), range.start, range.end);
    isReversed = true;
    if (sound)
        sound = std::make_unique<ReversedSound>(std::move(sound), range);
    if (pictures) {
        auto reversed = std::make_unique<ReversedPictures>(std::move(pictures), range);
        if (!reversed->open(settings.crop, settings.pictureEffects, encoder->size()))
            return false;
        pictures = std::move(reversed);
        settings.crop = {};
        settings.pictureEffects = {};
    }
    return range.end > range.start && control.proceed();
}
