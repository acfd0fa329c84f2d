#include "orv_player.h"
#include "Guarded.h"
#include "OrvBitmap.h"
#include "OrvPlayer.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace {

constexpr uint32_t kWithoutOverlays = 288;

/// Null without a medium; then the call has nothing to do.
std::shared_ptr<Playback> playbackOf(const OrvPlayer *player)
{
    return player ? player->core->playback() : nullptr;
}

std::shared_ptr<SoundPuller> pullerOf(const OrvPlayer *player)
{
    return player ? player->core->puller() : nullptr;
}

int displayWidth(const FrameSource::Facts &facts)
{
    return int(std::lround(facts.width * facts.pixelAspect));
}

/// Answers 1 when there was a medium.
template <class Call>
int withPlayback(const OrvPlayer *player, Call call)
{
    const std::shared_ptr<Playback> playback = playbackOf(player);
    if (playback)
        call(*playback);
    return playback != nullptr;
}

OrvBitmap *bitmapOf(const AVFrame &picture, int width, int height)
{
    return newBitmap(PictureMaker().convert(picture, AV_PIX_FMT_BGRA, width, height).get());
}

void put(uint8_t *place, uint32_t value, int size)
{
    for (int i = 0; i < size; ++i)
        place[i] = uint8_t(value >> 8 * i);
}

/// A WAV file of one channel with 16 bits.
uint8_t *waveFile(const std::vector<float> &samples, int rate, bool levels)
{
    constexpr size_t kHeaderSize = 44;
    const auto length = uint32_t(samples.size() * 2);
    auto file = new uint8_t[kHeaderSize + length]();
    std::memcpy(file, "RIFF", 4);
    put(file + 4, uint32_t(kHeaderSize) - 8 + length, 4);
    std::memcpy(file + 8, "WAVEfmt ", 8);
    put(file + 16, 16, 4);
    put(file + 20, 1, 2);  // plain samples
    put(file + 22, 1, 2);  // channels
    put(file + 24, uint32_t(rate), 4);
    put(file + 28, uint32_t(rate) * 2, 4);
    put(file + 32, 2, 2);
    put(file + 34, 16, 2);
    std::memcpy(file + 36, "data", 4);
    put(file + 40, length, 4);
    for (size_t i = 0; i < samples.size(); ++i) {
        const float value = std::clamp(samples[i], -1.0f, 1.0f);
        const long number =
            levels ? std::lround(std::fabs(value) * 65535) : std::lround(value * 32767);
        put(file + kHeaderSize + i * 2, uint32_t(number), 2);
    }
    return file;
}

}  // namespace

OverlayScene *overlaySceneOf(OrvPlayer *player)
{
    return player ? player->core->scene.get() : nullptr;
}

OrvPlayer *OrvPlayerCreate(uint32_t flags)
{
    return guarded(static_cast<OrvPlayer *>(nullptr),
                   [flags] { return new OrvPlayer(std::make_shared<PlayerCore>(flags)); });
}

OrvPlayer *OrvPlayerCreateView(OrvPlayer *player)
{
    return guarded(static_cast<OrvPlayer *>(nullptr),
                   [player] { return player ? new OrvPlayer(player->core) : nullptr; });
}

void OrvPlayerDestroy(OrvPlayer *player)
{
    delete player;
}

int OrvPlayerOpenFile(OrvPlayer *player, const char *path, uint32_t width, uint32_t height, int,
                      int pull)
{
    if (!player)
        return 0;
    const std::shared_ptr<PlayerCore> core = player->core;
    return guarded(false,
                   [&] { return core->open(MediaAddress::of(path), width, height, pull != 0); });
}

int OrvPlayerOpenStream(OrvPlayer *player, OrvStream *stream, uint32_t width, uint32_t height, int,
                        int pull)
{
    if (!player)
        return 0;
    const std::shared_ptr<PlayerCore> core = player->core;
    return guarded(false,
                   [&] { return core->open(MediaAddress::of(stream), width, height, pull != 0); });
}

void OrvPlayerAbort(OrvPlayer *player)
{
    if (player)
        player->core->abort();
}

void OrvPlayerCloseInput(OrvPlayer *player)
{
    if (player)
        player->core->closeInput();
}

int OrvPlayerPlay(OrvPlayer *player)
{
    return withPlayback(player, [](Playback &playback) { playback.play(); }) || pullerOf(player);
}

int OrvPlayerPause(OrvPlayer *player)
{
    return withPlayback(player, [](Playback &playback) { playback.pause(); }) || pullerOf(player);
}

int OrvPlayerStop(OrvPlayer *player)
{
    if (const std::shared_ptr<SoundPuller> puller = pullerOf(player)) {
        puller->seek(0);
        return 1;
    }
    return withPlayback(player, [](Playback &playback) { playback.stop(); });
}

int OrvPlayerSeek(OrvPlayer *player, int64_t time)
{
    if (const std::shared_ptr<SoundPuller> puller = pullerOf(player)) {
        puller->seek(time);
        return 1;
    }
    return withPlayback(player, [time](Playback &playback) { playback.seek(time); });
}

void OrvPlayerBeginAsyncSeek(OrvPlayer *player, int64_t tolerance)
{
    withPlayback(player, [tolerance](Playback &playback) { playback.beginDrag(tolerance); });
}

void OrvPlayerEndAsyncSeek(OrvPlayer *player)
{
    withPlayback(player, [](Playback &playback) { playback.endDrag(); });
}

int OrvPlayerStepFrame(OrvPlayer *player, int step)
{
    const std::shared_ptr<Playback> playback = playbackOf(player);
    return playback && step != 0 && playback->step(step);
}

int OrvPlayerIsPlaying(OrvPlayer *player)
{
    const std::shared_ptr<Playback> playback = playbackOf(player);
    return playback && playback->playing();
}

int OrvPlayerIsAtEnd(OrvPlayer *player)
{
    const std::shared_ptr<Playback> playback = playbackOf(player);
    return playback && playback->atEnd();
}

int64_t OrvPlayerGetCurrentTime(OrvPlayer *player)
{
    if (const std::shared_ptr<SoundPuller> puller = pullerOf(player))
        return puller->time();
    const std::shared_ptr<Playback> playback = playbackOf(player);
    return playback ? playback->time() : 0;
}

int64_t OrvPlayerGetDuration(OrvPlayer *player)
{
    if (const std::shared_ptr<SoundPuller> puller = pullerOf(player))
        return puller->duration();
    const std::shared_ptr<Playback> playback = playbackOf(player);
    return playback ? playback->duration() : 0;
}

int OrvPlayerHasVideo(OrvPlayer *player)
{
    const std::shared_ptr<Playback> playback = playbackOf(player);
    return playback && playback->facts().hasVideo();
}

int OrvPlayerHasAudio(OrvPlayer *player)
{
    const std::shared_ptr<Playback> playback = playbackOf(player);
    return (playback && playback->facts().hasSound()) || pullerOf(player);
}

int OrvPlayerGetVideoWidth(OrvPlayer *player)
{
    const std::shared_ptr<Playback> playback = playbackOf(player);
    return playback ? playback->facts().width : 0;
}

int OrvPlayerGetVideoHeight(OrvPlayer *player)
{
    const std::shared_ptr<Playback> playback = playbackOf(player);
    return playback ? playback->facts().height : 0;
}

int OrvPlayerGetDisplayWidth(OrvPlayer *player)
{
    const std::shared_ptr<Playback> playback = playbackOf(player);
    return playback ? displayWidth(playback->facts()) : 0;
}

int OrvPlayerGetDisplayHeight(OrvPlayer *player)
{
    return OrvPlayerGetVideoHeight(player);
}

void OrvPlayerSetFrameCallback(OrvPlayer *player, OrvFrameCallback callback, void *context)
{
    if (player)
        player->core->receivers->set(player, callback, context);
}

void OrvPlayerRefreshFrame(OrvPlayer *player)
{
    if (!player)
        return;
    player->core->receivers->ask(player);
    withPlayback(player, [](Playback &playback) { playback.refresh(); });
}

void OrvPlayerSetInterval(OrvPlayer *player, int64_t interval)
{
    constexpr int64_t kLongest = 1000000;
    if (player)
        player->core->soundInterval = std::clamp<int64_t>(interval, 0, kLongest);
}

void OrvPlayerSetSpeed(OrvPlayer *player, int percent)
{
    if (player)
        player->core->setSpeed(percent);
}

void OrvPlayerSetTimeScale(OrvPlayer *, int) {}

void OrvPlayerHoldAudio(OrvPlayer *, int) {}

void OrvPlayerSetVolume(OrvPlayer *player, uint32_t percent)
{
    if (player)
        player->core->setVolume(percent);
}

uint8_t *OrvPlayerGetAudioData(OrvPlayer *player, int levels)
{
    const std::shared_ptr<Playback> playback = playbackOf(player);
    if (!playback)
        return nullptr;
    return guarded(static_cast<uint8_t *>(nullptr), [&]() -> uint8_t * {
        const std::vector<float> samples = playback->heardSound(player->core->soundInterval);
        return samples.empty() ? nullptr
                               : waveFile(samples, playback->facts().soundRate, levels != 0);
    });
}

void OrvPlayerFreeAudioData(uint8_t *data)
{
    delete[] data;
}

OrvBitmap *OrvPlayerTakeSnapshot(OrvPlayer *player, uint32_t width, uint32_t height, uint32_t flags)
{
    const std::shared_ptr<Playback> playback = playbackOf(player);
    const auto picture = playback ? playback->snapshot(flags != kWithoutOverlays) : nullptr;
    if (!picture || std::max(width, height) > uint32_t(MediaInput::kLongestSide))
        return nullptr;
    if (width == 0 || height == 0)
        return bitmapOf(*picture, displayWidth(playback->facts()), playback->facts().height);
    return bitmapOf(*picture, int(width), int(height));
}

uint32_t OrvSnapshotGetSize(const OrvBitmap *image)
{
    return bitmapFileSize(image);
}

void OrvPlayerFreeSnapshot(OrvBitmap *image)
{
    freeBitmap(image);
}

void OrvPlayerSetDecodeOption(OrvPlayer *, int, int) {}

void OrvPlayerSetAudioOption(OrvPlayer *, int, int) {}

OrvFrame *OrvPlayerReadAudioFrame(OrvPlayer *player)
{
    const std::shared_ptr<SoundPuller> puller = pullerOf(player);
    return guarded(static_cast<OrvFrame *>(nullptr),
                   [&] { return puller ? puller->next().release() : nullptr; });
}
