// Calls `onReadable` in the creating thread's message loop while a file descriptor is readable. Destroy the watch on
// the same thread, before closing the descriptor.
#pragma once

#include <functional>
#include <memory>

class ApartmentQueue;
struct WatchedDescriptor;

class DescriptorWatch
{
public:
    // `onReadable` must not throw. It may destroy the watch or run a message loop, and is never called recursively.
    DescriptorWatch(int descriptor, std::function<void()> onReadable);
    DescriptorWatch(const DescriptorWatch&) = delete;
    DescriptorWatch& operator=(const DescriptorWatch&) = delete;
    ~DescriptorWatch();

private:
    const std::shared_ptr<ApartmentQueue> m_apartment;
    const std::shared_ptr<WatchedDescriptor> m_watched;
};
