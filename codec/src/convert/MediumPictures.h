#pragma once

#include "PictureSource.h"
#include "VideoReader.h"

/// The pictures of a container. It has the input to itself, so it never waits for the sound to be
/// taken, however the two lie in the file, and each of them can go to a place of its own.
class MediumPictures : public PictureSource
{
public:
    /// Null when the input has no picture that can be decoded.
    static std::unique_ptr<MediumPictures> open(std::unique_ptr<MediaInput> input);

    void aim(int64_t time) override;
    ReadStep next(Picture &picture) override;
    bool hasFailed() const override { return m_input->failed() || m_input->aborted(); }

    /// Without the steps on the way; nothing at the end.
    Picture nextPicture();

    const AVCodecParameters &codec() const { return *m_input->stream(m_input->video()).codecpar; }

private:
    explicit MediumPictures(std::unique_ptr<MediaInput> input);

    const std::unique_ptr<MediaInput> m_input;
    PacketReader m_packets;
    VideoReader m_reader;
    Picture m_first;  // decoded by `open`, not yet handed out
};
