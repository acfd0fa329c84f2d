#pragma once

#include <QStringView>

/// The standard "Format:" lines, which also hold where a file has none.
namespace AssFormats {

constexpr QStringView kStyles =
    u"Name,Fontname,Fontsize,PrimaryColour,SecondaryColour,OutlineColour,BackColour,Bold,Italic,"
    "Underline,StrikeOut,ScaleX,ScaleY,Spacing,Angle,BorderStyle,Outline,Shadow,Alignment,MarginL,"
    "MarginR,MarginV,Encoding";
constexpr QStringView kLegacyStyles =
    u"Name,Fontname,Fontsize,PrimaryColour,SecondaryColour,TertiaryColour,BackColour,Bold,Italic,"
    "BorderStyle,Outline,Shadow,Alignment,MarginL,MarginR,MarginV,AlphaLevel,Encoding";
constexpr QStringView kEvents = u"Layer,Start,End,Style,Name,MarginL,MarginR,MarginV,Effect,Text";
constexpr QStringView kLegacyEvents =
    u"Marked,Start,End,Style,Name,MarginL,MarginR,MarginV,Effect,Text";

}  // namespace AssFormats
