#pragma once

#include "Picture.h"

/// The way of one kind of stream from a clip into the output. Times are microseconds of the output.
class Lane
{
public:
    virtual ~Lane() = default;

    /// A short piece of work; not to be called after `End`, which is also the answer to a failure.
    virtual ReadStep step() = 0;

    /// How far it has come with what the clip has; after `End`: where that ends.
    virtual int64_t time() const = 0;

    /// After `End`: a short piece of a standing picture or of silence, no further than up to the
    /// time. `End` when that is reached.
    virtual ReadStep fill(int64_t until) = 0;

    virtual bool hasFailed() const = 0;

    /// The clip had something of this kind in its range.
    virtual bool hasContent() const = 0;
};
