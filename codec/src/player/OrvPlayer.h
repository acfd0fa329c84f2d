#pragma once

#include "PlayerCore.h"

/// A handle on a player.
struct OrvPlayer
{
    explicit OrvPlayer(std::shared_ptr<PlayerCore> shared)
        : core(std::move(shared))
    {
        core->addHandle();
    }
    ~OrvPlayer()
    {
        core->receivers->set(this, nullptr, nullptr);
        core->removeHandle();
    }
    OrvPlayer(const OrvPlayer &) = delete;
    OrvPlayer &operator=(const OrvPlayer &) = delete;

    const std::shared_ptr<PlayerCore> core;
};
