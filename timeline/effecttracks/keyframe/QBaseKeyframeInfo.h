#pragma once

#include "QBaseMediaDataController.h"

/// The values of a key frame. The application derives from it and answers `mediaClone` and
/// `compare`; the base cannot be copied.
class QBaseKeyframeInfo : public QBaseMediaDataController
{
public:
    explicit QBaseKeyframeInfo(void *data)
        : QBaseMediaDataController(data)
    {
    }

    QBaseMediaDataController *mediaClone() override { return nullptr; }
};
