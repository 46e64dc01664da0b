// Calls back on the thread that made it, from its message loop, while the descriptor is readable. The callback is not
// called again while it runs, so it may run a loop of its own before it reads. It must not throw. It may destroy the
// watch; otherwise the thread that made the watch does, and closes the descriptor afterwards.
#pragma once

#include <functional>
#include <memory>

class ApartmentQueue;
struct WatchedDescriptor;

class DescriptorWatch
{
public:
    DescriptorWatch(int descriptor, std::function<void()> readable);
    DescriptorWatch(const DescriptorWatch&) = delete;
    DescriptorWatch& operator=(const DescriptorWatch&) = delete;
    ~DescriptorWatch();

private:
    const std::shared_ptr<ApartmentQueue> m_home;
    const std::shared_ptr<WatchedDescriptor> m_watched;
};
