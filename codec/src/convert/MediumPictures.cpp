#include "MediumPictures.h"

#include <utility>

MediumPictures::MediumPictures(std::unique_ptr<MediaInput> input)
    : m_input(std::move(input))
    , m_packets(*m_input)
    , m_reader(m_packets)
{
    AVStream &stream = m_input->stream(m_input->video());
    m_facts.size = m_input->codedSize();
    m_facts.pixelAspect = m_input->pixelAspect();
    m_facts.orientation = Orientation::of(stream);
    const AVRational rate = av_guess_frame_rate(m_input->format(), &stream, nullptr);
    if (rate.num > 0 && rate.den > 0 && av_q2d(rate) < kFastestRate)
        m_facts.rate = rate;
}

std::unique_ptr<MediumPictures> MediumPictures::open(std::unique_ptr<MediaInput> input)
{
    const int stream = input ? input->video() : -1;
    if (stream < 0)
        return nullptr;
    std::unique_ptr<MediumPictures> pictures(new MediumPictures(std::move(input)));
    if (!pictures->m_reader.open(stream))
        return nullptr;
    pictures->aim(0);
    pictures->m_first = pictures->nextPicture();
    // One that has failed is handed out to say so: it must not pass for a medium without pictures.
    return pictures->m_first || pictures->hasFailed() ? std::move(pictures) : nullptr;
}

void MediumPictures::aim(int64_t time)
{
    if (m_first && time <= m_first.time)
        return;
    m_first = {};
    m_reader.aim(time, true);
}

ReadStep MediumPictures::next(Picture &picture)
{
    if (!m_first)
        return m_reader.step(picture);
    picture = std::exchange(m_first, {});
    return ReadStep::Ready;
}

Picture MediumPictures::nextPicture()
{
    Picture picture;
    while (next(picture) == ReadStep::Working) {
    }
    return picture;
}
