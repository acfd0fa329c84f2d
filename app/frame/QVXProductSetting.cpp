#include "QVXProductSetting.h"

#include "QVXProjectPlatform.h"

void QVXProductSetting::checkForUpdate()
{
    QVXProjectPlatform::checkForUpdate();
}

void QVXProductSetting::setAutoCheckUpdate(bool enable)
{
    QVXProjectPlatform::setAutoCheckUpdate(enable);
}
