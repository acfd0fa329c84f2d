#pragma once

#include "ConvertSettings.h"
#include "JobControl.h"

/// A medium that a job reads.
struct InputAddress
{
    MediaAddress medium;
    std::optional<int> program;  // of an input that holds several

    /// An input that a stop of the job ends; null when it cannot be opened.
    std::unique_ptr<MediaInput> open(const JobControl &control) const;
};

/// The output is one of the files that are read for these settings.
bool readsFrom(const ClipSettings &settings, const MediaAddress &output);
bool readsFrom(const OutputSettings &settings, const MediaAddress &output);
