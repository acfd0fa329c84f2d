#pragma once

#include "QInitProject.h"

/// Releases the project's configuration at its end. As a virtual base of a window it ends after the
/// `QWidget` part and so after all children, which may ask for settings as long as they live.
class ProjectLifetime
{
public:
    ~ProjectLifetime() { QInitProject::releseProject(); }
};
