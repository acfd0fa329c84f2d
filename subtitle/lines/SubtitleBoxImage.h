#pragma once

#include <utility>

/// One reference on an image stream of the media library: the background box of a subtitle line.
/// The library counts references atomically, so copies may live in different threads.
class SubtitleBoxImage
{
public:
    SubtitleBoxImage() = default;
    SubtitleBoxImage(const SubtitleBoxImage &other);
    SubtitleBoxImage(SubtitleBoxImage &&other) noexcept
        : m_stream(std::exchange(other.m_stream, nullptr))
    {
    }
    SubtitleBoxImage &operator=(SubtitleBoxImage other) noexcept
    {
        std::swap(m_stream, other.m_stream);
        return *this;
    }
    ~SubtitleBoxImage()
    {
        if (m_stream)
            clear();
    }

    /// The stream (an `OrvStream *`), null without an image. The reference stays here.
    void *handle() const { return m_stream; }

    /// Takes over one reference that the caller owned.
    void adopt(void *stream);
    void clear();

private:
    void *m_stream = nullptr;
};
