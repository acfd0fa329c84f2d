#include "QBaseMediaSettings.h"

QBaseSubtitleInfo *QBaseMediaSettings::baseSubtitleInfo(bool second)
{
    std::unique_ptr<QBaseSubtitleInfo> &line = second ? m_second : m_first;
    if (!line)
        line = std::make_unique<QBaseSubtitleInfo>();
    return line.get();
}

bool QBaseMediaSettings::getSubtitleBaseInfo(QBaseSubtitleInfo &out, bool second)
{
    out = *baseSubtitleInfo(second);
    return true;
}

bool QBaseMediaSettings::setSubtitleBaseInfo(QBaseSubtitleInfo &in, bool second)
{
    *baseSubtitleInfo(second) = in;
    return true;
}
