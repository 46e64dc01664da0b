// Calls a function whenever a file descriptor is readable. The function runs in the message loop of the thread that
// created the watch, and must not throw. It is not called again while it is running, so it may run a message loop
// itself before it reads the data.
//
// Destroy the watch on the thread that created it, and before you close the descriptor. The function may destroy the
// watch, too.
#pragma once

#include <functional>
#include <memory>

class ApartmentQueue;
struct WatchedDescriptor;

class DescriptorWatch
{
public:
    DescriptorWatch(int descriptor, std::function<void()> onReadable);
    DescriptorWatch(const DescriptorWatch&) = delete;
    DescriptorWatch& operator=(const DescriptorWatch&) = delete;
    ~DescriptorWatch();

private:
    const std::shared_ptr<ApartmentQueue> m_apartment;
    const std::shared_ptr<WatchedDescriptor> m_watched;
};
