#ifndef ORV_OVERLAY_H
#define ORV_OVERLAY_H

#include "orv_types.h"

#ifdef __cplusplus
extern "C" {
#endif
#pragma GCC visibility push(default)

/* Texts drawn over the picture of a player. All handles on one player share the lists, the
 * selection and unfinished settings. Every call may come from any thread; an update and its
 * settings belong in one thread. Times are microseconds, places and sizes fractions of the picture
 * unless noted.
 *
 * Overlay objects belong to the player's list. A handle whose object has been dropped is recognised
 * and ignored. */

/* ---- Updates ---------------------------------------------------------------------------------
 * Pairs nest. Until the outermost end the picture shows the overlays as they were; then all changes
 * become visible at once, while paused with the next refresh. Calls outside a pair take effect one
 * by one. */
void OrvOverlayBeginUpdate(OrvPlayer *player);
void OrvOverlayEndUpdate(OrvPlayer *player);

/* ---- The list --------------------------------------------------------------------------------
 * The head (index 0) is the front, drawn last within its layer. New objects appear at the tail, and
 * a smaller count drops objects from there. */
void OrvOverlaySetCount(OrvPlayer *player, int count);

/* Null outside the list. */
OrvOverlay *OrvOverlayGetAt(OrvPlayer *player, int index);

/* To the head, or directly in front of the other object. */
void OrvOverlayMoveToFront(OrvPlayer *player, OrvOverlay *object, OrvOverlay *other);

/* To the tail, or directly behind the other object. */
void OrvOverlayMoveToBack(OrvPlayer *player, OrvOverlay *object, OrvOverlay *other);

/* Empties the list; release is always 1. */
void OrvOverlayRemoveAll(OrvPlayer *player, int release);

/* ---- One object ------------------------------------------------------------------------------
 * The selected object is the target of all calls below. With none, they do nothing. */
void OrvOverlaySelect(OrvPlayer *player, OrvOverlay *object);

/* Shown from start until just before start + duration. */
void OrvOverlaySetTimeRange(OrvPlayer *player, int64_t start, int64_t duration);

/* The part of a moving source to show; texts have none. */
void OrvOverlaySetSourceRange(OrvPlayer *player, int64_t start, int64_t duration);

/* Kept for the caller, never looked into. */
void OrvOverlaySetUserData(OrvPlayer *player, void *data);

/* 0: drawn over the picture. Other modes are ignored. */
void OrvOverlaySetMode(OrvPlayer *player, int mode);

/* Higher layers are drawn above lower ones, whatever the list says; new objects lie in layer 0.
 * Texts make way only for those of their own layer. */
void OrvOverlaySetLayer(OrvPlayer *player, int layer);

/* 1: not drawn. */
void OrvOverlaySetHidden(OrvPlayer *player, int hidden);

/* Silences the sound of a media source; texts have none. */
void OrvOverlaySetMuted(OrvPlayer *player, int muted);

/* An image file behind the text. It is read at once and the stream retained; null: no image. */
void OrvOverlaySetBackImage(OrvPlayer *player, OrvStream *image);

/* Where the top left corner of the image lies. The image turns about it together with the text. */
void OrvOverlaySetBackPosition(OrvPlayer *player, double x, double y);

/* The size the image is stretched to, along the text's own axes. */
void OrvOverlaySetBackSize(OrvPlayer *player, double width, double height);

/* How far the object is drawn below its measured place, because texts placed by alignment make way
 * for each other (negative: above). 1 on success, else 0 and y is left alone. */
int OrvOverlayGetShift(OrvPlayer *player, OrvOverlay *object, double *y);

/* ---- Audio overlays: a list and a selection of their own; they have no source yet --------------
 */
void OrvAudioOverlaySetCount(OrvPlayer *player, int count);
OrvAudioOverlay *OrvAudioOverlayGetAt(OrvPlayer *player, int index);
void OrvAudioOverlayMoveToBack(OrvPlayer *player, OrvAudioOverlay *object, OrvAudioOverlay *other);
void OrvAudioOverlayRemoveAll(OrvPlayer *player, int release);
void OrvAudioOverlaySelect(OrvPlayer *player, OrvAudioOverlay *object);
void OrvAudioOverlaySetTimeRange(OrvPlayer *player, int64_t start, int64_t duration);
void OrvAudioOverlaySetMuted(OrvPlayer *player, int muted);

/* ---- Text of the selected object: placement ----------------------------------------------------
 * Either by alignment with two margins or by a position; the last call decides. */

/* Bits: 1 left, 2 right, 0x10 top, 0x20 middle; none of them: centred, bottom. */
void OrvTextSetAlignment(OrvPlayer *player, int code);

/* Free space at both sides, in picture widths; lines wrap between the margins. */
void OrvTextSetMarginX(OrvPlayer *player, double fraction);

/* Distance from the top or bottom edge in picture heights; without effect in the middle row. */
void OrvTextSetMarginY(OrvPlayer *player, double fraction);

/* For the next position: which point of the text box it names (as on a numeric keypad, 7 = top
 * left), in which column the lines stand inside the box (that of an alignment 1 to 9, others:
 * centred), and the side margins between which they wrap. Without this call: 7, centred, 0.0. */
void OrvTextSetAnchor(OrvPlayer *player, int anchor, int column, double marginX);

/* Places the anchor point. A coordinate of -100 or below is unset and counts as 0. */
void OrvTextSetPosition(OrvPlayer *player, double x, double y);

/* Placement is complete. */
void OrvTextApplyPlacement(OrvPlayer *player);

/* The height of the picture in units of the text size, 576 for every picture. */
uint32_t OrvTextGetScaleBase(OrvPlayer *player);

/* ---- Text of the selected object: looks --------------------------------------------------------
 * Colours are 0xAARRGGBB, alpha 255 is opaque. */

/* "" is the default family. Drops a font file set before. */
void OrvTextSetFontFamily(OrvPlayer *player, const char *family);

/* The first face of this file instead of a family. */
void OrvTextSetFontFile(OrvPlayer *player, const char *path);

void OrvTextSetBold(OrvPlayer *player, int on);
void OrvTextSetItalic(OrvPlayer *player, int on);
void OrvTextSetUnderline(OrvPlayer *player, int on);

/* Each row begins at the left. Else its first letter says where: at the right in Arabic. */
void OrvTextSetBeginsAtLeft(OrvPlayer *player, int on);

/* The line height is size * y / unit, in 1/576 of the picture height; letters are stretched
 * sideways by x / y. */
void OrvTextSetBaseSize(OrvPlayer *player, int size);
void OrvTextSetScale(OrvPlayer *player, int64_t x, int64_t y, int64_t unit);

void OrvTextSetColor(OrvPlayer *player, uint32_t argb);

/* Colour of the shadow, which has no depth and stays unseen. */
void OrvTextSetBackColor(OrvPlayer *player, uint32_t argb);

void OrvTextSetOutlineColor(OrvPlayer *player, uint32_t argb);

/* In 1/576 of the picture height. */
void OrvTextSetOutlineWidth(OrvPlayer *player, double width);

/* UTF-8; "\n" starts a new line, everything else is drawn as it stands. */
void OrvTextSetString(OrvPlayer *player, const char *text);

/* Counter-clockwise about the anchor point, any number of degrees. */
void OrvTextSetRotation(OrvPlayer *player, int degrees);

/* Kept without effect on texts. */
void OrvTextSetFactor(OrvPlayer *player, double factor);
void OrvTextSetRatio(OrvPlayer *player, double ratio);
void OrvTextSetFlag(OrvPlayer *player, int flag);

/* The box around the lines of the selected text, with the settings made so far, also inside an open
 * update and without a picture. x and y take four corners each: top left, top right, bottom left,
 * bottom right, as the text itself sees them. 0 and nothing written when there is no text. */
int OrvTextGetCorners(OrvPlayer *player, double *x, double *y);

#pragma GCC visibility pop
#ifdef __cplusplus
}
#endif

#endif
