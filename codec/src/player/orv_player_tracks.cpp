#include "Guarded.h"
#include "OrvPlayer.h"
#include "TrackSource.h"
#include "orv_media.h"
#include "orv_player.h"

struct OrvCheckItem
{
    const OrvTrack *track;
};

namespace {

std::shared_ptr<OrvTrack> referenceOn(OrvTrack *track)
{
    return {OrvTrackRetain(track), OrvTrackRelease};
}

/// Null when there is no track or the caller does not want it.
std::shared_ptr<TrackQueue> accepted(const PlayerCore::AttachedTracks &tracks,
                                     const std::shared_ptr<OrvTrack> &track)
{
    OrvCheckItem item{track.get()};
    if (!track || (tracks.check && tracks.check(tracks.checkContext, &item) == 0))
        return nullptr;
    return track->queue;
}

}  // namespace

void OrvPlayerAttachTracks(OrvPlayer *player, OrvTrack *video, OrvTrack *audio, OrvTrack *, int,
                           int, int, int)
{
    if (!player)
        return;
    player->core->tracks.video = referenceOn(video);
    player->core->tracks.sound = referenceOn(audio);
}

void OrvPlayerSetOpenFlag(OrvPlayer *, int) {}

void OrvPlayerSetTrackFlag(OrvPlayer *, int) {}

void OrvPlayerSetFrameRate(OrvPlayer *player, int numerator, int denominator)
{
    if (player && numerator > 0 && denominator > 0)
        player->core->tracks.repeat = av_rescale(1000000, denominator, numerator);
}

void OrvPlayerSetCheckCallback(OrvPlayer *player, OrvCheckCallback callback, void *context)
{
    if (!player)
        return;
    player->core->tracks.check = callback;
    player->core->tracks.checkContext = context;
}

const void *OrvCheckGetValue(OrvCheckItem *item)
{
    return item ? item->track : nullptr;
}

int OrvPlayerPrepare(OrvPlayer *player, int)
{
    if (!player)
        return 0;
    const std::shared_ptr<PlayerCore> core = player->core;
    const PlayerCore::AttachedTracks &tracks = core->tracks;
    std::shared_ptr<TrackQueue> video = accepted(tracks, tracks.video);
    std::shared_ptr<TrackQueue> sound = accepted(tracks, tracks.sound);
    if (!video && !sound)
        return 0;
    return guarded(false, [&] {
        return core->play(
            std::make_unique<TrackSource>(std::move(video), std::move(sound), tracks.repeat));
    });
}
