// Calls `onReadable` in the current thread's message loop whenever `descriptor` is readable. Must be destroyed on that
// thread, while `descriptor` is still open.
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
