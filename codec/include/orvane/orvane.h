#ifndef ORVANE_H
#define ORVANE_H

#include "orv_global.h"
#include "orv_media.h"
#include "orv_player.h"

#endif
