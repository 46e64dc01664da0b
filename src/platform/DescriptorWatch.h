// Calls `onReadable` whenever a file descriptor is readable, in the message loop of the thread that created the watch.
// `onReadable` must not throw. It may run a message loop before it reads the data, because the watch never calls it
// again before it has returned.
//
// Destroy the watch on the same thread, before you close the descriptor. `onReadable` may destroy the watch.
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
