#pragma once

#include "BurntSubtitle.h"
#include "InputAddress.h"
#include "OutputWriter.h"
#include "TimeRange.h"

/// An opened input with all that is to be done to it: the whole of a job, one segment of a merge.
struct Clip
{
    /// Which kinds of streams the output takes.
    struct Wishes
    {
        bool pictures;
        bool sound;

        Wishes(const ContainerFormat &container, const OutputSettings &settings)
            : pictures(container.wants(settings.pictures))
            , sound(container.wants(settings.sound))
        {
        }
    };

    ClipSettings settings;
    TimeRange range;
    int64_t duration = 0;  // of the whole input; 0: unknown
    bool isReversed = false;

    // Each is null where the input has none, or the output does not take it.
    std::unique_ptr<PictureSource> pictures;
    std::unique_ptr<SoundSource> sound;
    std::unique_ptr<BurntSubtitle> subtitle;

    /// Null when the input or its subtitle cannot be read, or the cut leaves nothing of its
    /// pictures.
    static std::unique_ptr<Clip> open(const InputAddress &input, const ClipSettings &settings,
                                      const Wishes &wishes, const JobControl &control);
    static std::unique_ptr<Clip> open(const std::vector<const OrvTrack *> &tracks,
                                      const ClipSettings &settings, const Wishes &wishes,
                                      JobControl &control);

    OutputWriter::Inputs inputs() const;
    bool hasFailed() const;

    /// From now on the sources give the range backwards, the pictures already as the output needs
    /// them. False on failure and after a stop.
    [[nodiscard]] bool reverse(const PictureEncoder *encoder, JobControl &control);

    /// The time in the input that the sources give as this one.
    int64_t inputTime(int64_t time) const
    {
        return isReversed ? range.start + range.end - 1 - time : time;
    }

private:
    bool complete(const InputAddress &input, const JobControl &control);
};
