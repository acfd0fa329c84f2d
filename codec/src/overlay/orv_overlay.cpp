#include "orv_overlay.h"

#include "BackImage.h"
#include "OverlayScene.h"
#include "Utf8.h"

#include <algorithm>
#include <cmath>
#include <exception>
#include <utility>

// A call that fails for lack of memory is lost; nothing is thrown into the caller.

namespace {

template <class Change>
void changeList(OrvPlayer *player, Change change)
{
    try {
        if (OverlayScene *scene = overlaySceneOf(player))
            scene->change(change);
    } catch (const std::exception &) {
    }
}

/// Runs change(OverlaySettings &) on the selected object.
template <class Change>
void changeSelected(OrvPlayer *player, Change change)
{
    changeList(player, [&](OverlayList &list) {
        if (OverlaySettings *settings = list.edit())
            change(*settings);
    });
}

template <class Result, class Ask>
Result askScene(OrvPlayer *player, Result otherwise, Ask ask)
{
    try {
        if (OverlayScene *scene = overlaySceneOf(player))
            return ask(*scene);
    } catch (const std::exception &) {
    }
    return otherwise;
}

/// Coordinates of -100 and below stand for "not set".
double coordinate(double value)
{
    return value > -100.0 ? bounded(value) : 0.0;
}

int columnOf(int alignment)
{
    return alignment >= 1 && alignment <= 9 ? (alignment - 1) % 3 : 1;
}

}  // namespace

void OrvOverlayBeginUpdate(OrvPlayer *player)
{
    changeList(player, [](OverlayList &list) { list.beginUpdate(); });
}

void OrvOverlayEndUpdate(OrvPlayer *player)
{
    changeList(player, [](OverlayList &list) { list.endUpdate(); });
}

void OrvOverlaySetCount(OrvPlayer *player, int count)
{
    changeList(player, [=](OverlayList &list) { list.setCount(count); });
}

OrvOverlay *OrvOverlayGetAt(OrvPlayer *player, int index)
{
    OrvOverlay *object = nullptr;
    changeList(player, [&](OverlayList &list) { object = list.at(index); });
    return object;
}

void OrvOverlayMoveToFront(OrvPlayer *player, OrvOverlay *object, OrvOverlay *other)
{
    changeList(player, [=](OverlayList &list) { list.moveToFront(object, other); });
}

void OrvOverlayMoveToBack(OrvPlayer *player, OrvOverlay *object, OrvOverlay *other)
{
    changeList(player, [=](OverlayList &list) { list.moveToBack(object, other); });
}

void OrvOverlayRemoveAll(OrvPlayer *player, int)
{
    changeList(player, [](OverlayList &list) { list.removeAll(); });
}

void OrvOverlaySelect(OrvPlayer *player, OrvOverlay *object)
{
    changeList(player, [=](OverlayList &list) { list.select(object); });
}

void OrvOverlaySetTimeRange(OrvPlayer *player, int64_t start, int64_t duration)
{
    changeSelected(player, [=](OverlaySettings &settings) {
        settings.start = start;
        settings.duration = duration;
    });
}

void OrvOverlaySetLayer(OrvPlayer *player, int layer)
{
    changeSelected(player, [=](OverlaySettings &settings) { settings.layer = layer; });
}

void OrvOverlaySetHidden(OrvPlayer *player, int hidden)
{
    changeSelected(player, [=](OverlaySettings &settings) { settings.hidden = hidden != 0; });
}

// These concern media as overlays. The objects of this list are texts.
void OrvOverlaySetSourceRange(OrvPlayer *, int64_t, int64_t) {}
void OrvOverlaySetMode(OrvPlayer *, int) {}
void OrvOverlaySetMuted(OrvPlayer *, int) {}

// Nothing asks for it back.
void OrvOverlaySetUserData(OrvPlayer *, void *) {}

void OrvOverlaySetBackImage(OrvPlayer *player, OrvStream *image)
{
    changeSelected(player, [=](OverlaySettings &settings) {
        if (!image)
            settings.backImage = nullptr;
        else if (!settings.backImage || settings.backImage->source() != image)
            settings.backImage = std::make_shared<BackImage>(image);
    });
}

void OrvOverlaySetBackPosition(OrvPlayer *player, double x, double y)
{
    changeSelected(player, [=](OverlaySettings &settings) {
        settings.backX = coordinate(x);
        settings.backY = coordinate(y);
    });
}

void OrvOverlaySetBackSize(OrvPlayer *player, double width, double height)
{
    changeSelected(player, [=](OverlaySettings &settings) {
        settings.backWidth = bounded(width);
        settings.backHeight = bounded(height);
    });
}

int OrvOverlayGetShift(OrvPlayer *player, OrvOverlay *object, double *y)
{
    return askScene(player, 0, [=](OverlayScene &scene) { return scene.shift(object, y) ? 1 : 0; });
}

void OrvAudioOverlaySetCount(OrvPlayer *player, int count)
{
    askScene(player, 0, [=](OverlayScene &scene) {
        scene.setAudioCount(count);
        return 0;
    });
}

OrvAudioOverlay *OrvAudioOverlayGetAt(OrvPlayer *player, int index)
{
    return askScene<OrvAudioOverlay *>(player, nullptr,
                                       [=](OverlayScene &scene) { return scene.audioAt(index); });
}

void OrvAudioOverlayMoveToBack(OrvPlayer *player, OrvAudioOverlay *object, OrvAudioOverlay *other)
{
    askScene(player, 0, [=](OverlayScene &scene) {
        scene.moveAudioToBack(object, other);
        return 0;
    });
}

void OrvAudioOverlayRemoveAll(OrvPlayer *player, int)
{
    OrvAudioOverlaySetCount(player, 0);
}

// Without a source there is nothing to time or to silence.
void OrvAudioOverlaySelect(OrvPlayer *, OrvAudioOverlay *) {}
void OrvAudioOverlaySetTimeRange(OrvPlayer *, int64_t, int64_t) {}
void OrvAudioOverlaySetMuted(OrvPlayer *, int) {}

void OrvTextSetAlignment(OrvPlayer *player, int code)
{
    changeSelected(player, [=](OverlaySettings &settings) { settings.align(code); });
}

void OrvTextSetMarginX(OrvPlayer *player, double fraction)
{
    changeSelected(
        player, [=](OverlaySettings &settings) { settings.layout.sideMargin = bounded(fraction); });
}

void OrvTextSetMarginY(OrvPlayer *player, double fraction)
{
    changeSelected(player, [=](OverlaySettings &settings) {
        settings.placement.edgeMargin = bounded(fraction);
    });
}

void OrvTextSetAnchor(OrvPlayer *player, int anchor, int column, double marginX)
{
    changeList(player, [=](OverlayList &list) {
        list.nextAnchor() = {anchor >= 1 && anchor <= 9 ? anchor : 7, columnOf(column),
                             bounded(marginX)};
    });
}

void OrvTextSetPosition(OrvPlayer *player, double x, double y)
{
    changeList(player, [=](OverlayList &list) {
        const NextAnchor next = std::exchange(list.nextAnchor(), NextAnchor());
        OverlaySettings *settings = list.edit();
        if (!settings)
            return;
        settings->layout.column = next.column;
        settings->layout.sideMargin = next.sideMargin;
        settings->placement.byAlignment = false;
        settings->placement.anchor = next.anchor;
        settings->placement.edgeMargin = 0.0;
        settings->placement.x = coordinate(x);
        settings->placement.y = coordinate(y);
    });
}

// Every setter above already leaves a complete placement.
void OrvTextApplyPlacement(OrvPlayer *) {}

uint32_t OrvTextGetScaleBase(OrvPlayer *)
{
    return 576;
}

void OrvTextSetFontFamily(OrvPlayer *player, const char *family)
{
    changeSelected(player, [=](OverlaySettings &settings) {
        settings.layout.family = family ? family : "";
        settings.layout.fontFile.clear();
    });
}

void OrvTextSetFontFile(OrvPlayer *player, const char *path)
{
    changeSelected(player,
                   [=](OverlaySettings &settings) { settings.layout.fontFile = path ? path : ""; });
}

void OrvTextSetBold(OrvPlayer *player, int on)
{
    changeSelected(player, [=](OverlaySettings &settings) { settings.layout.bold = on != 0; });
}

void OrvTextSetItalic(OrvPlayer *player, int on)
{
    changeSelected(player, [=](OverlaySettings &settings) { settings.layout.italic = on != 0; });
}

void OrvTextSetUnderline(OrvPlayer *player, int on)
{
    changeSelected(player, [=](OverlaySettings &settings) { settings.layout.underline = on != 0; });
}

void OrvTextSetBeginsAtLeft(OrvPlayer *player, int on)
{
    changeSelected(player,
                   [=](OverlaySettings &settings) { settings.layout.beginsAtLeft = on != 0; });
}

void OrvTextSetBaseSize(OrvPlayer *player, int size)
{
    changeSelected(player, [=](OverlaySettings &settings) { settings.layout.baseSize = size; });
}

void OrvTextSetScale(OrvPlayer *player, int64_t x, int64_t y, int64_t unit)
{
    changeSelected(player, [=](OverlaySettings &settings) {
        settings.layout.scaleX = x;
        settings.layout.scaleY = y;
        settings.layout.scaleUnit = unit;
    });
}

void OrvTextSetColor(OrvPlayer *player, uint32_t argb)
{
    changeSelected(player, [=](OverlaySettings &settings) { settings.color = argb; });
}

// Texts have no shadow.
void OrvTextSetBackColor(OrvPlayer *, uint32_t) {}

void OrvTextSetOutlineColor(OrvPlayer *player, uint32_t argb)
{
    changeSelected(player, [=](OverlaySettings &settings) { settings.outlineColor = argb; });
}

void OrvTextSetOutlineWidth(OrvPlayer *player, double width)
{
    changeSelected(player, [=](OverlaySettings &settings) {
        settings.outline = std::max(bounded(width), 0.0);
    });
}

void OrvTextSetString(OrvPlayer *player, const char *text)
{
    changeSelected(player,
                   [=](OverlaySettings &settings) { settings.layout.text = validUtf8(text); });
}

void OrvTextSetRotation(OrvPlayer *player, int degrees)
{
    changeSelected(player, [=](OverlaySettings &settings) {
        settings.placement.degrees = (degrees % 360 + 360) % 360;
    });
}

// Reserved for texts with effects.
void OrvTextSetFactor(OrvPlayer *, double) {}
void OrvTextSetRatio(OrvPlayer *, double) {}
void OrvTextSetFlag(OrvPlayer *, int) {}

int OrvTextGetCorners(OrvPlayer *player, double *x, double *y)
{
    return askScene(player, 0, [=](OverlayScene &scene) { return scene.corners(x, y) ? 1 : 0; });
}
