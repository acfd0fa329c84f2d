#include "MediumSound.h"

#include "TimeRange.h"

namespace {

// Decoders need some 0.3 s before their sound is right, and few containers seek exactly.
constexpr int64_t kFirstLead = kSecond;
constexpr int kLeadGrowth = 8;

int chosenStream(const MediaInput &input, int choice)
{
    for (int i = 0; choice >= 0 && i < int(input.format()->nb_streams); ++i) {
        if (input.stream(i).codecpar->codec_type == AVMEDIA_TYPE_AUDIO && input.inProgram(i) &&
            choice-- == 0)
            return i;
    }
    return input.audio();
}

}  // namespace

MediumSound::MediumSound(std::unique_ptr<MediaInput> input, int stream)
    : m_input(std::move(input))
    , m_stream(stream)
    , m_packets(*m_input)
    , m_reader(m_packets)
{
}

std::unique_ptr<MediumSound> MediumSound::open(std::unique_ptr<MediaInput> input, int choice)
{
    const int stream = input ? chosenStream(*input, choice) : -1;
    if (stream < 0)
        return nullptr;
    std::unique_ptr<MediumSound> sound(new MediumSound(std::move(input), stream));
    if (!sound->m_reader.open(stream, kMostChannels))
        return nullptr;
    sound->findFacts();
    return sound;
}

void MediumSound::findFacts()
{
    const AVStream &stream = m_input->stream(m_stream);
    const AVCodecParameters &codec = *stream.codecpar;
    m_facts.shape = SoundShape::usual(m_reader.rate(), m_reader.channels());
    if (codec.ch_layout.order == AV_CHANNEL_ORDER_NATIVE &&
        codec.ch_layout.nb_channels == m_reader.channels())
        m_facts.shape.layout = codec.ch_layout;
    m_facts.isDeep =
        std::max(codec.bits_per_raw_sample, av_get_exact_bits_per_sample(codec.codec_id)) > 16;
    m_facts.blur = av_rescale_q_rnd(1, stream.time_base, {1, m_reader.rate()}, AV_ROUND_UP) - 1;
}

bool MediumSound::decodes()
{
    m_isAtStart = false;
    return m_reader.decodes();
}

void MediumSound::aim(int64_t time)
{
    m_reader.aim(time);
    m_target = time;
    m_lead = m_isAtStart && time <= kFirstLead ? 0 : kFirstLead;
    if (m_lead > 0)
        seek();
}

void MediumSound::seek()
{
    // Many containers have an index of the key pictures only. Its first entry may lie behind the
    // first sound, so the start is asked of the sound's own stream.
    const int64_t time = m_target - m_lead;
    const int video = m_input->video();
    const bool byPictures =
        time > 0 && video >= 0 && avformat_index_get_entries_count(&m_input->stream(video)) > 0;
    m_packets.seek(byPictures ? video : m_stream, std::max(time, -kFirstLead));
    if (time <= 0)
        m_lead = 0;
}

ReadStep MediumSound::next(SoundRun &run)
{
    m_isAtStart = false;
    const ReadStep step = m_reader.step(run);
    if (m_lead == 0 || step == ReadStep::Working)
        return step;
    if (step == ReadStep::Ready && run.position <= av_rescale(m_target, m_reader.rate(), kSecond)) {
        m_lead = 0;
        return step;
    }
    // The file was entered too late, or it has no sound there.
    run.samples.clear();
    m_lead *= kLeadGrowth;
    seek();
    return ReadStep::Working;
}
