#pragma once

#include "SoundSource.h"

/// The sound of a container, from an input of its own; see MediumPictures.
class MediumSound : public SoundSource
{
public:
    /// `choice` counts the sound streams; outside them: the usual one. Null without one, or without
    /// a decoder for it.
    static std::unique_ptr<MediumSound> open(std::unique_ptr<MediaInput> input, int choice = -1);

    void aim(int64_t time) override;
    ReadStep next(SoundRun &run) override;
    bool hasFailed() const override { return m_input->failed() || m_input->aborted(); }

    /// Whether it is sound at all, and not noise that passes for a frame now and then. Reads on.
    bool decodes();

private:
    MediumSound(std::unique_ptr<MediaInput> input, int stream);
    void findFacts();
    void seek();

    const std::unique_ptr<MediaInput> m_input;
    const int m_stream;
    PacketReader m_packets;
    SoundReader m_reader;
    bool m_isAtStart = true;
    int64_t m_target = 0;
    int64_t m_lead = 0;  // how long before the target the file was entered; 0: it was early enough
};
