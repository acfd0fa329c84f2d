#include "FrameReceivers.h"

#include <algorithm>

std::vector<FrameReceivers::Receiver>::iterator FrameReceivers::find(const OrvPlayer *handle)
{
    return std::find_if(m_receivers.begin(), m_receivers.end(),
                        [handle](const Receiver &receiver) { return receiver.handle == handle; });
}

void FrameReceivers::set(const OrvPlayer *handle, OrvFrameCallback callback, void *context)
{
    std::unique_lock lock(m_mutex);
    const auto old = find(handle);
    if (old != m_receivers.end())
        m_receivers.erase(old);
    m_returned.wait(lock, [this, handle] {
        return std::none_of(m_running.begin(), m_running.end(), [handle](const auto &running) {
            return running.second == handle && running.first != std::this_thread::get_id();
        });
    });
    if (callback)
        m_receivers.push_back({handle, callback, context, false});
}

void FrameReceivers::ask(const OrvPlayer *handle)
{
    const std::lock_guard lock(m_mutex);
    const auto receiver = find(handle);
    if (receiver != m_receivers.end())
        receiver->asked = true;
}

bool FrameReceivers::asked() const
{
    const std::lock_guard lock(m_mutex);
    return std::any_of(m_receivers.begin(), m_receivers.end(),
                       [](const Receiver &receiver) { return receiver.asked; });
}

void FrameReceivers::deliver(OrvFrame &frame, bool everyone)
{
    std::unique_lock lock(m_mutex);
    std::vector<const OrvPlayer *> handles;
    for (const Receiver &receiver : m_receivers) {
        if (everyone || receiver.asked)
            handles.push_back(receiver.handle);
    }
    for (const OrvPlayer *handle : handles) {
        const auto receiver = find(handle);
        if (receiver == m_receivers.end())
            continue;  // removed while another one ran
        receiver->asked = false;
        const Receiver called = *receiver;
        m_running[std::this_thread::get_id()] = handle;
        lock.unlock();
        called.callback(called.context, &frame);
        lock.lock();
        m_running.erase(std::this_thread::get_id());
        m_returned.notify_all();
    }
}
