// Calls a function whenever a file descriptor is readable. The message loop of the thread that created the watch calls
// the function, which must not throw. The function is not called again while it is running, so it may run a message
// loop before it reads the data.
//
// Destroy the watch on the thread that created it, before you close the descriptor. The called function may destroy the
// watch, too.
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
    const std::shared_ptr<ApartmentQueue> m_apartment;
    const std::shared_ptr<WatchedDescriptor> m_watched;
};
