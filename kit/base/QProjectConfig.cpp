#include "QProjectConfig.h"

#include <memory>

namespace {

std::unique_ptr<QProjectConfig> s_config;

}  // namespace

QProjectConfig *QProjectConfig::getProjectConfig()
{
    if (!s_config)
        s_config.reset(new QProjectConfig);
    return s_config.get();
}

void QProjectConfig::releaseProjectConfig()
{
    s_config.reset();
}

void QProjectConfig::setDlgTopAndBottom(int top, int bottom)
{
    m_dlgTop = top;
    m_dlgBottom = bottom;
}
