#pragma once

#include "MediaInput.h"
#include "Orientation.h"
#include "Picture.h"

constexpr int kFastestRate = 1000;  // pictures in a second

/// Where the pictures of a conversion come from, in the order and with the times of the input.
class PictureSource
{
public:
    struct Facts
    {
        MediaInput::Size size;  // as coded
        double pixelAspect = 1.0;
        Orientation orientation;
        AVRational rate = {25, 1};

        /// Turned, and with square pixels.
        MediaInput::Size shownSize() const
        {
            const int width = std::max(1, int(size.width * pixelAspect + 0.5));
            return orientation.sideways() ? MediaInput::Size{size.height, width}
                                          : MediaInput::Size{width, size.height};
        }
    };

    virtual ~PictureSource() = default;

    const Facts &facts() const { return m_facts; }

    /// Comes before the first picture. That will be the one which shows at the time or an earlier
    /// one; a later one only when there is no other.
    virtual void aim(int64_t time) = 0;

    /// A short piece of work. `Full`: nothing is there until the job has news.
    virtual ReadStep next(Picture &picture) = 0;

    /// The end was not that of the input, but a failure.
    virtual bool hasFailed() const = 0;

protected:
    Facts m_facts;
};
