#ifndef BACKIMAGE_H
#define BACKIMAGE_H

#include "OrvStream.h"

#include <mutex>

/// The image behind a text. It is read when it is first drawn, and only once.
class BackImage
{
public:
    explicit BackImage(OrvStream *source)
        : m_source(source)
    {
    }

    OrvStream *source() const { return m_source.get(); }

private:
    const StreamReference m_source;
};

#endif
