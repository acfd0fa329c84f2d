#include "VectorEffectInfo.h"

#include "QVectorgrapEffect.h"

namespace {

using Effect = QVectorgrapEffect;
using Type = VectorEffType;

constexpr VectorEffInfo filled(Type type, const char *name, void (Effect::*draw)(), int colour,
                               int lastOutlineStyle = 4)
{
    return {type,
            name,
            draw,
            7,
            {{kFillStyle, 1, 0, 1, 0},
             {kFillColor, 2, 0, 1, colour / kAllShapeColours},
             {kFillOpacity, 3, 0, 100, 100},
             {kOutlineStyle, 4, 0, double(lastOutlineStyle), 0},
             {kOutlineColor, 5, 0, 1, 1},
             {kOutlineThickness, 6, 0, 100, 0},
             {kOutlineOpacity, 7, 0, 100, 100}}};
}

}  // namespace

VectorEffInfo VectorEffectInfo[] = {
    {Type::Normal, "Normal", &Effect::RectangleEffect},
    filled(Type::Rectangle, "Rectangle", &Effect::RectangleEffect, 0xBBB),
    filled(Type::RoundedRect, "RoundedRect", &Effect::RoundedRectEffect, 0x8DF),
    filled(Type::Arrow1, "Arrow 1", &Effect::Arrow1Effect, 0xF45, 5),
    filled(Type::Cloud, "Cloud", &Effect::CloudEffect, 0xFB1),
    filled(Type::Flower, "Flower", &Effect::FlowerEffect, 0xFCF),
    filled(Type::Bubble1, "Bubble 1", &Effect::Bubble1Effect, 0xFFF),
    filled(Type::Bubble2, "Bubble 2", &Effect::Bubble2Effect, 0xFFF),
    filled(Type::Arrow2, "Arrow 2", &Effect::Arrow2Effect, 0xF45),
    filled(Type::Arrow3, "Arrow 3", &Effect::Arrow3Effect, 0xFF2),
    filled(Type::Arrow4, "Arrow 4", &Effect::Arrow4Effect, 0xFF2),
    filled(Type::Arrow5, "Arrow 5", &Effect::Arrow5Effect, 0x0BF),
    filled(Type::Arrow6, "Arrow 6", &Effect::Arrow6Effect, 0x0BF),
    {},
};
