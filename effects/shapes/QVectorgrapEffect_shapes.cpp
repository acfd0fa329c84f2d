// Which drawer draws which shape.

#include "QVectorgrapEffect.h"

#include "QRectArrow2ImageDraw.h"
#include "QRectArrow3ImageDraw.h"
#include "QRectArrow4ImageDraw.h"
#include "QRectArrow5ImageDraw.h"
#include "QRectArrow6ImageDraw.h"
#include "QRectArrowImageDraw.h"
#include "QRectBubble1ImageDraw.h"
#include "QRectBubble2ImageDraw.h"
#include "QRectCloudImageDraw.h"
#include "QRectFlowerImageDraw.h"
#include "QRectImageDraw.h"
#include "QRoundedRectImageDraw.h"

void QVectorgrapEffect::RectangleEffect()
{
    draw(QRectImageDraw(), halfLine(), getLineWidth());
}

void QVectorgrapEffect::RoundedRectEffect()
{
    draw(QRoundedRectImageDraw(), halfLine(), getLineWidth());
}

void QVectorgrapEffect::CloudEffect()
{
    draw(QRectCloudImageDraw(), getLineWidth(), 0);
}

void QVectorgrapEffect::FlowerEffect()
{
    draw(QRectFlowerImageDraw(), halfLine(), 0);
}

void QVectorgrapEffect::Bubble1Effect()
{
    draw(QRectBubble1ImageDraw(), halfLine(), 0);
}

void QVectorgrapEffect::Bubble2Effect()
{
    draw(QRectBubble2ImageDraw(), halfLine(), 0);
}

void QVectorgrapEffect::Arrow1Effect()
{
    draw(QRectArrowImageDraw(), halfLine(), 0);
}

void QVectorgrapEffect::Arrow2Effect()
{
    draw(QRectArrow2ImageDraw(), halfLine(), 0);
}

void QVectorgrapEffect::Arrow3Effect()
{
    draw(QRectArrow3ImageDraw(), halfLine(), 0);
}

void QVectorgrapEffect::Arrow4Effect()
{
    draw(QRectArrow4ImageDraw(), halfLine(), 0);
}

void QVectorgrapEffect::Arrow5Effect()
{
    draw(QRectArrow5ImageDraw(), halfLine(), 0);
}

void QVectorgrapEffect::Arrow6Effect()
{
    draw(QRectArrow6ImageDraw(), halfLine(), 0);
}
