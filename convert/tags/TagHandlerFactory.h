#pragma once

#include "CTagHandler.h"
#include "IAudioTagEditor.h"

#include <memory>

/// The main handler of `type`, with its tag read; null when the stream is not of this type.
std::unique_ptr<CTagHandler> CreateTagHandler(AudioFileType type, IByteStream *stream);
