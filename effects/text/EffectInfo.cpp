#include "EffectInfo.h"

#include "CSubtitleEffect.h"

namespace {

using Effect = CSubtitleEffect;
using Id = EffType;

constexpr SubtitleEffectParam kEnter{kEnterDuration, 0, 60, 0.7};
constexpr SubtitleEffectParam kExit{kExitDuration, 0, 60, 0.7};
constexpr SubtitleEffectParam kSlowEnter{kEnterDuration, 0, 60, 2};
constexpr SubtitleEffectParam kSlowExit{kExitDuration, 0, 60, 2};
constexpr SubtitleEffectParam kMotion{kMotionDuration, 0, 60, 2};
constexpr SubtitleEffectParam kOffset{"Offset", 0, 1, 0.4};

}  // namespace

// clang-format off
SubtitleEffectRow EffectInfo[] = {
    {Id::Normal, StaticLook, "Normal", &Effect::NormalEffect},
    {Id::Blur, StaticLook, "Blur", &Effect::BlurEffect, 1, {{"Edge Blur", 0, 20, 1}}},
    {Id::StaticColor, StaticLook, "Static Color", &Effect::ColorEffect,
     2, {{"Start Color", 0, 1, 0}, {"Step Color", 0, 1, 0.1}}},
    {Id::Narrow, StaticLook, "Narrow", &Effect::NarrowEffect, 1, {{"Step", 0, 100, 40}}},
    {Id::Arcuate, StaticLook, "Arcuate", &Effect::ArcuateEffect,
     3, {{"Flare Angle", 0, 360, 180}, {"Radius", 0, 144, 72}, {"Rotate", 0, 360, 74}}},
    {Id::Curve, StaticLook, "Curve", &Effect::CurveEffect,
     2, {{"Curvature", 0, 6, 2}, {"Turn Count", 0, 16, 4}}},
    {Id::Bounce, Animated, "Bounce", &Effect::BounceEffect, 2, {kMotion, kOffset}},
    {Id::Brake, Animated, "Brake", &Effect::BrakeEffect, 2, {kEnter, kExit}},
    {Id::Fall, Animated, "Fall", &Effect::FallEffect, 2, {kEnter, kExit}},
    {Id::Eddy, Animated, "Eddy", &Effect::EddyEffect, 1, {kMotion}},
    {Id::Flash, Animated, "Flash", &Effect::FlashEffect, 3, {kEnter, kExit, kOffset}},
    {Id::FadeAll, Animated, "Fade All", &Effect::FadeAllEffect,
     4, {kEnter, kExit, {"Begin Alpha", 0, 255, 255}, {"End Alpha", 0, 255, 255}}},
    {Id::FadeSingly, Animated, "Fade Singly", &Effect::FadeSinglyEffect,
     3, {kEnter, kExit, kOffset}},
    {Id::Beat, Animated, "Beat", &Effect::BeatEffect,
     2, {{kMotionDuration, 0, 60, 5}, {"Speed", 0, 1, 0.5}}},
    {Id::Float, Animated, "Float", &Effect::FloatInEffect, 3, {kEnter, kExit, kOffset}},
    {Id::PopUp, Animated, "Pop Up", &Effect::PopUpEffect, 3, {kEnter, kExit, kOffset}},
    {Id::PopUpWord, Animated, "Pop Up Word", &Effect::PopUpWordEffect, 2, {kEnter, kExit}},
    {Id::ZoomIn1, Animated, "Zoom In 1", &Effect::ZoomIn1Effect, 2, {kEnter, kExit}},
    {Id::ZoomIn2, Animated, "Zoom In 2", &Effect::ZoomIn2Effect, 0, {kMotion}},
    {Id::RotateZoomIn1, Animated, "Rotate Zoom In 1", &Effect::RotateZoomIn1Effect, 1, {kMotion}},
    {Id::RotateZoomIn2, Animated, "Rotate Zoom In 2", &Effect::RotateZoomIn2Effect, 1, {kMotion}},
    {Id::ClockwiseRotateZoomIn1, Animated, "Clockwise Rotate Zoom In 1", &Effect::ClockwiseRotateZoomIn1Effect,
     1, {kMotion}},
    {Id::LeftRoll, Animated, "Left Roll", &Effect::LeftRollEffect, 0, {kMotion}},
    {Id::RightRoll, Animated, "Right Roll", &Effect::RightRollEffect, 0, {kMotion}},
    {Id::UpRoll, Animated, "Up Roll", &Effect::UpRollEffect, 0, {kMotion}},
    {Id::DownRoll, Animated, "Down Roll", &Effect::DownRollEffect, 0, {kMotion}},
    {Id::Reveal, Animated, "Reveal", &Effect::RevealEffect, 2, {kEnter, kExit}},
    {Id::Pulsate, Animated, "Pulsate", &Effect::PulsateEffect, 3, {kEnter, kExit, kOffset}},
    {Id::LeftInsert, Animated, "Left Insert", &Effect::LeftInsertEffect, 2, {kEnter, kExit}},
    {Id::RightInsert, Animated, "Right Insert", &Effect::RightInsertEffect, 2, {kEnter, kExit}},
    {Id::UpInsert, Animated, "Up Insert", &Effect::UpInsertEffect, 2, {kEnter, kExit}},
    {Id::DownInsert, Animated, "Down Insert", &Effect::DownInsertEffect, 2, {kEnter, kExit}},
    {Id::Push, Animated, "Push", &Effect::PushEffect, 2, {kEnter, kExit}},
    {Id::Boom, Animated, "Boom", &Effect::BoomEffect, 2, {kEnter, kExit}},
    {Id::Random, Animated, "Random", &Effect::RandomEffect, 3, {kEnter, kExit, kOffset}},
    {Id::Expansion, Animated, "Expansion", &Effect::ExpansionEffect, 2, {kEnter, kExit}},
    {Id::FadeSlideLeft, Animated, "Fade Slide Left", &Effect::FadeSlideLeftEffect,
     2, {kSlowEnter, kSlowExit}},
    {Id::FadeSlideRight, Animated, "Fade Slide Right", &Effect::FadeSlideRightEffect,
     2, {kSlowEnter, kSlowExit}},
    {Id::FadeSlideUp, Animated, "Fade Slide Up", &Effect::FadeSlideUpEffect,
     2, {kSlowEnter, kSlowExit}},
    {Id::FadeSlideDown, Animated, "Fade Slide Down", &Effect::FadeSlideDownEffect,
     2, {kSlowEnter, kSlowExit}},
    {Id::FlyIn, Animated, "Fly In", &Effect::FlyInEffect, 3, {kEnter, kExit, kOffset}},
    {Id::LeftScroll, Animated, "Left Scroll", &Effect::LeftScrollEffect, 2, {kEnter, kExit}},
    {Id::RightScroll, Animated, "Right Scroll", &Effect::RightScrollEffect, 2, {kEnter, kExit}},
    {Id::UpScroll, Animated, "Up Scroll", &Effect::UpScrollEffect, 2, {kEnter, kExit}},
    {Id::DownScroll, Animated, "Down Scroll", &Effect::DownScrollEffect, 2, {kEnter, kExit}},
    {Id::Timing1, Animated, "Timing 1", &Effect::Timing1Effect},
    {Id::Timing2, Animated, "Timing 2", &Effect::Timing2Effect},
    {Id::Timing3, Animated, "Timing 3", &Effect::Timing3Effect},
    {Id::CountDown1, Animated, "Count Down 1", &Effect::CountDown1Effect},
    {Id::CountDown2, Animated, "Count Down 2", &Effect::CountDown2Effect},
    {Id::CountDown3, Animated, "Count Down 3", &Effect::CountDown3Effect},
    {Id::GrowShrink, Animated, "Grow Shrink", &Effect::GrowShrinkEffect, 2, {kEnter, kExit}},
    {Id::Test, Animated, "Test", &Effect::TestEffect, 2, {kEnter, kExit}},
    {},
};
// clang-format on
