#include "TestDevice.h"

#include <cubeb/cubeb.h>

#include <algorithm>
#include <dlfcn.h>
#include <iterator>
#include <thread>

using namespace std::chrono_literals;

namespace {

constexpr int kPortionsPerSecond = 100;
constexpr auto kHeldReady = 100ms;  // a thread that is later than this has lost the time

bool s_systems = false;

/// The function that this program's one of the same name hides.
template <class Function>
Function *systems(Function *, const char *name)
{
    return reinterpret_cast<Function *>(dlsym(RTLD_NEXT, name));
}

}  // namespace

TestDevice &TestDevice::instance()
{
    static TestDevice *const device =
        new TestDevice;  // players may close it while the program ends
    return *device;
}

void TestDevice::useTheSystems()
{
    s_systems = true;
}

QVector<float> TestDevice::played() const
{
    const std::lock_guard lock(m_mutex);
    QVector<float> copy = m_played;
    copy.detach();  // while it is locked: more may be played
    return copy;
}

void TestDevice::clear()
{
    const std::lock_guard lock(m_mutex);
    m_played.clear();
}

float TestDevice::heard() const
{
    const std::lock_guard lock(m_mutex);
    return m_played.value(m_played.size() - held - 1);
}

void TestDevice::take(const QVector<float> &samples)
{
    const std::lock_guard lock(m_mutex);
    // Not by `+=`, which may share the memory that the device goes on writing to.
    std::copy(samples.cbegin(), samples.cend(), std::back_inserter(m_played));
}

struct cubeb_stream
{
    void run()
    {
        TestDevice &device = TestDevice::instance();
        QVector<float> portion(int(format.rate * format.channels) / kPortionsPerSecond);
        const int frames = portion.size() / int(format.channels);
        auto next = std::chrono::steady_clock::now();
        while (!stopped && !device.pulledOut) {
            // On a busy machine, too, a device keeps its pace.
            next = std::max(next + 1000ms / kPortionsPerSecond,
                            std::chrono::steady_clock::now() - kHeldReady);
            std::this_thread::sleep_until(next);
            if (!device.asks)
                continue;
            data(this, player, nullptr, portion.data(), frames);
            device.take(portion);
            handedOver += frames;
        }
        if (!stopped)
            state(this, player, CUBEB_STATE_ERROR);
    }

    cubeb_stream_params format;
    cubeb_data_callback data;
    cubeb_state_callback state;
    void *player;
    std::thread thread{};
    std::atomic<bool> stopped{false};
    std::atomic<int> handedOver{0};
};

// The linker prefers these to the library's.

int cubeb_init(cubeb **context, const char *name, const char *backend)
{
    if (s_systems)
        return systems(cubeb_init, "cubeb_init")(context, name, backend);
    *context = reinterpret_cast<cubeb *>(&TestDevice::instance());
    return CUBEB_OK;
}

void cubeb_destroy(cubeb *context)
{
    if (s_systems)
        systems(cubeb_destroy, "cubeb_destroy")(context);
}

int cubeb_stream_init(cubeb *context, cubeb_stream **stream, const char *name, cubeb_devid input,
                      cubeb_stream_params *inputFormat, cubeb_devid output,
                      cubeb_stream_params *format, uint32_t latency, cubeb_data_callback data,
                      cubeb_state_callback state, void *player)
{
    if (s_systems)
        return systems(cubeb_stream_init, "cubeb_stream_init")(context, stream, name, input,
                                                               inputFormat, output, format, latency,
                                                               data, state, player);
    if (!TestDevice::instance().present || format->rate > 192000)
        return CUBEB_ERROR;
    ++TestDevice::instance().openings;
    while (!TestDevice::instance().answers)
        std::this_thread::sleep_for(1s);
    *stream = new cubeb_stream{*format, data, state, player};
    return CUBEB_OK;
}

int cubeb_stream_start(cubeb_stream *stream)
{
    if (s_systems)
        return systems(cubeb_stream_start, "cubeb_stream_start")(stream);
    stream->thread = std::thread(&cubeb_stream::run, stream);
    return CUBEB_OK;
}

int cubeb_stream_stop(cubeb_stream *stream)
{
    if (s_systems)
        return systems(cubeb_stream_stop, "cubeb_stream_stop")(stream);
    stream->stopped = true;
    stream->thread.join();
    return CUBEB_OK;
}

void cubeb_stream_destroy(cubeb_stream *stream)
{
    if (s_systems)
        systems(cubeb_stream_destroy, "cubeb_stream_destroy")(stream);
    else
        delete stream;
}

int cubeb_stream_get_position(cubeb_stream *stream, uint64_t *position)
{
    if (s_systems)
        return systems(cubeb_stream_get_position, "cubeb_stream_get_position")(stream, position);
    *position = uint64_t(qMax(stream->handedOver - TestDevice::instance().held, 0));
    return CUBEB_OK;
}
