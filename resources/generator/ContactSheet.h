#pragma once

#include "PictureList.h"

#include <QImage>

/// One picture with all others of the folder on their real ground, for looking at. Needs fonts, so
/// a `QGuiApplication` must exist.
QImage contactSheet(const PictureList &list, const QString &folder);
