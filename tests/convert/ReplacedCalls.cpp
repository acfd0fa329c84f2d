#include "ReplacedCalls.h"

#include "orv_convert.h"
#include "orv_recognizer.h"
#include "orv_stream.h"

#include <atomic>

#include <dlfcn.h>

namespace {

std::atomic<const ReplacedCalls *> s_active{nullptr};

template <class Signature>
Signature *real(const char *name)
{
    return reinterpret_cast<Signature *>(dlsym(RTLD_NEXT, name));
}

template <class Signature, class... Arguments>
auto call(std::function<Signature> ReplacedCalls::*replacement, const char *name,
          Arguments... arguments)
{
    const ReplacedCalls *const active = s_active;
    return active && active->*replacement ? (active->*replacement)(arguments...)
                                          : real<Signature>(name)(arguments...);
}

}  // namespace

ReplacedCalls::ReplacedCalls()
{
    s_active = this;
}

ReplacedCalls::~ReplacedCalls()
{
    s_active = nullptr;
}

int ReplacedCalls::realConvStart(OrvConv *job)
{
    return real<int(OrvConv *)>("OrvConvStart")(job);
}

// The program's own definitions are found before those of the library.

int OrvConvStart(OrvConv *job)
{
    return call(&ReplacedCalls::convStart, __func__, job);
}

int64_t OrvStreamRead(OrvStream *stream, void *buffer, int64_t length)
{
    return call(&ReplacedCalls::streamRead, __func__, stream, buffer, length);
}

int OrvRecognizerStart(OrvRecognizer *recognizer)
{
    return call(&ReplacedCalls::recognizerStart, __func__, recognizer);
}

int OrvRecognizerGetState(OrvRecognizer *recognizer)
{
    return call(&ReplacedCalls::recognizerGetState, __func__, recognizer);
}

int OrvRecognizerOpenTrack(OrvRecognizer *recognizer, OrvTrack *video, OrvTrack *audio,
                           OrvTrack *third)
{
    return call(&ReplacedCalls::recognizerOpenTrack, __func__, recognizer, video, audio, third);
}
