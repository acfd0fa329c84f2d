#pragma once

struct QTLTransitionDrawAttribute
{
    int height = 35;  // of the band in the middle of the row, in pixels
};
