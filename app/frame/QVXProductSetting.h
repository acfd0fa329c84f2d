#pragma once

/// Updates of this product, as the windows see them. GUI thread only.
class QVXProductSetting
{
public:
    static void checkForUpdate();
    static void setAutoCheckUpdate(bool enable);
};
