#pragma once

#include "FrameSource.h"
#include "PictureMaker.h"
#include "VideoReader.h"

/// The pictures and the sound of an opened container.
class FileSource : public FrameSource
{
public:
    /// What to take from the medium.
    struct Wishes
    {
        bool video = true;
        bool sound = true;
        uint32_t width = 0;  // largest picture; 0: no limit
        uint32_t height = 0;
    };

    /// Null when nothing in the container can be decoded.
    static std::unique_ptr<FileSource> create(std::shared_ptr<MediaInput> input,
                                              const Wishes &wishes);

    bool aim(int64_t time, bool anew) override;
    void aimSound(int64_t time) override;
    ReadStep nextPicture(Picture &picture) override;
    ReadStep nextSound(SoundRun &run) override;
    int64_t findEnd(bool ofSound, int64_t lastPicture,
                    const std::function<bool()> &stopped) override;
    bool isBrokenOff() const override { return m_input->isBrokenOff(); }
    bool settingOut() const override;
    void wantSound(bool on) override;
    void setHurry(int level, int64_t now) override;
    void abort() override;

private:
    explicit FileSource(std::shared_ptr<MediaInput> input);
    void openVideo(const Wishes &wishes);
    void findFirstPicture();
    bool hasRealSound();

    std::shared_ptr<MediaInput> m_input;
    PacketReader m_packets;
    std::unique_ptr<VideoReader> m_video;  // null without
    std::unique_ptr<SoundReader> m_sound;  // null without
    PictureMaker m_maker;
    Picture m_first;  // decoded by the opening, until it is handed out
};
