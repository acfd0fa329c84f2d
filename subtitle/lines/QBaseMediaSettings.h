#pragma once

#include "QBaseSubtitleInfo.h"

#include <memory>

/// What a block of the timeline knows about its subtitle: the line as shown and, second, a copy
/// from when it was added. Blocks keep it as `void *`, so it is always made and deleted as exactly
/// this type.
class QBaseMediaSettings
{
public:
    QBaseMediaSettings() = default;
    virtual ~QBaseMediaSettings() = default;
    QBaseMediaSettings(const QBaseMediaSettings &) = delete;
    QBaseMediaSettings &operator=(const QBaseMediaSettings &) = delete;

    /// The line itself, made with default values when first asked for. Owned by this object.
    QBaseSubtitleInfo *baseSubtitleInfo(bool second);

    virtual bool getSubtitleBaseInfo(QBaseSubtitleInfo &out, bool second);
    virtual bool setSubtitleBaseInfo(QBaseSubtitleInfo &in, bool second);

private:
    std::unique_ptr<QBaseSubtitleInfo> m_first;
    std::unique_ptr<QBaseSubtitleInfo> m_second;
};
