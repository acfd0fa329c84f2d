#ifndef ORVANE_H
#define ORVANE_H

#include "orv_convert.h"
#include "orv_global.h"
#include "orv_media.h"
#include "orv_overlay.h"
#include "orv_player.h"
#include "orv_recognizer.h"
#include "orv_stream.h"

#endif
