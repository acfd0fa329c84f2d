#include "FileSource.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr int kMostChannels = 2;      // more are mixed down
constexpr int kHighestRate = 192000;  // that cubeb plays
constexpr int64_t kPreroll = 300000;  // what sound decoders may need before their sound is right
constexpr int64_t kRepeat = 40000;

/// The largest size of the same shape within the limits, with even sides.
MediaInput::Size fitted(MediaInput::Size size, uint32_t width, uint32_t height)
{
    const double scale = std::min({1.0, width ? width / double(size.width) : 1.0,
                                   height ? height / double(size.height) : 1.0});
    if (scale >= 1)
        return size;
    const auto even = [scale](int side) {
        return std::max(2, int(std::lround(side * scale / 2)) * 2);
    };
    return {even(size.width), even(size.height)};
}

}  // namespace

std::unique_ptr<FileSource> FileSource::create(std::shared_ptr<MediaInput> input,
                                               const Wishes &wishes)
{
    std::unique_ptr<FileSource> source(new FileSource(std::move(input)));
    const MediaInput &medium = *source->m_input;
    if (wishes.video && medium.video() >= 0)
        source->openVideo(wishes);
    if (wishes.sound && medium.audio() >= 0) {
        source->m_sound = std::make_unique<SoundReader>(source->m_packets);
        if (source->m_sound->open(medium.audio(), kMostChannels, kHighestRate)) {
            source->m_facts.soundRate = source->m_sound->rate();
            source->m_facts.soundChannels = source->m_sound->channels();
        } else {
            source->m_sound.reset();
        }
    }
    if (!source->m_video && !source->m_sound)
        return nullptr;
    source->m_facts.duration = source->m_input->findDuration();
    if (source->m_video)
        source->findFirstPicture();
    if (!source->m_video && !(source->m_sound && source->hasRealSound()))
        return nullptr;
    return source->m_input->aborted() ? nullptr : std::move(source);
}

FileSource::FileSource(std::shared_ptr<MediaInput> input)
    : m_input(std::move(input))
    , m_packets(*m_input)
{
    m_facts.repeat = kRepeat;
}

void FileSource::openVideo(const Wishes &wishes)
{
    m_video = std::make_unique<VideoReader>(
        m_packets, [this](const Picture &picture) { m_trail.add(picture); });
    if (!m_video->open(m_input->video())) {
        m_video.reset();
        return;
    }
    const Orientation orientation = Orientation::of(m_input->stream(m_input->video()));
    const bool sideways = orientation.sideways();
    const MediaInput::Size size =
        fitted(m_input->codedSize(), sideways ? wishes.height : wishes.width,
               sideways ? wishes.width : wishes.height);
    for (PictureMaker *maker : {&m_maker, &m_trail.maker()}) {
        maker->setSize(size.width, size.height);
        maker->setOrientation(orientation);
    }
    m_facts.width = sideways ? size.height : size.width;
    m_facts.height = sideways ? size.width : size.height;
    m_facts.pixelAspect = sideways ? 1 / m_input->pixelAspect() : m_input->pixelAspect();
}

/// A stream that has none is no video.
void FileSource::findFirstPicture()
{
    m_video->aim(0, true);
    Picture picture;
    bool soundKept = true;
    ReadStep step = ReadStep::Working;
    while (step != ReadStep::Ready && step != ReadStep::End) {
        step = nextPicture(picture);
        if (step == ReadStep::Full) {
            wantSound(false);
            soundKept = false;
        }
    }
    wantSound(true);
    if (step == ReadStep::End) {
        m_packets.want(m_input->video(), false);
        m_video.reset();
        m_facts.width = m_facts.height = 0;
    } else if (soundKept) {
        m_first = std::move(picture);
    } else {
        m_packets.seek(m_input->video(), 0);
    }
}

bool FileSource::hasRealSound()
{
    m_packets.seek(m_input->audio(), 0);
    return m_sound->decodes();
}

bool FileSource::aim(int64_t time, bool anew)
{
    if (m_first && time == 0 && !anew)
        return true;
    m_first = {};
    if (m_video)
        return m_video->aim(time, anew) || anew;
    m_packets.seek(m_input->audio(), std::max<int64_t>(time - kPreroll, 0));
    return true;
}

void FileSource::aimSound(int64_t time)
{
    if (m_sound)
        m_sound->aim(time);
}

ReadStep FileSource::nextPicture(Picture &picture)
{
    if (!m_video)
        return ReadStep::End;
    if (m_first) {
        picture = std::exchange(m_first, {});
        return ReadStep::Ready;
    }
    const ReadStep step = m_video->step(picture);
    if (step != ReadStep::Ready)
        return step;
    picture.frame = m_maker.make(*picture.frame);
    return picture ? ReadStep::Ready : ReadStep::Working;
}

ReadStep FileSource::nextSound(SoundRun &run)
{
    return m_sound ? m_sound->step(run) : ReadStep::End;
}

int64_t FileSource::findEnd(bool ofSound, int64_t lastPicture, const std::function<bool()> &stopped)
{
    const int stream = ofSound ? m_input->audio() : m_input->video();
    wantSound(ofSound);
    m_packets.seek(m_input->video(), lastPicture);
    const PacketPointer packet(av_packet_alloc());
    int64_t end = lastPicture;
    for (; packet && !stopped() && m_input->read(packet.get()); av_packet_unref(packet.get())) {
        if (packet->stream_index != stream)
            continue;
        const int64_t time = m_input->timeOf(stream, packet->pts);
        const int64_t length =
            av_rescale_q(packet->duration, m_input->stream(stream).time_base, {1, 1000000});
        end = std::max(end, (time == MediaInput::kNoTime ? end : time) + length);
    }
    return end;
}

bool FileSource::settingOut() const
{
    return m_video && !m_video->nearest();
}

void FileSource::wantSound(bool on)
{
    if (m_sound)
        m_packets.want(m_input->audio(), on);
}

void FileSource::setHurry(int level, int64_t now)
{
    if (m_video)
        m_video->setHurry(level, now);
}

void FileSource::abort()
{
    m_input->abort();
}
