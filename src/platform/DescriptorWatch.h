// Calls `onReadable` from the current thread's message loop whenever `descriptor` is readable. Destroy the watch on the
// same thread, before you close `descriptor`.
#pragma once

#include <functional>
#include <memory>

class ApartmentQueue;
struct WatchedDescriptor;

class DescriptorWatch
{
public:
    // `onReadable` must not throw. It may destroy the watch or run a message loop, and is not called again until it has
    // returned.
    DescriptorWatch(int descriptor, std::function<void()> onReadable);
    DescriptorWatch(const DescriptorWatch&) = delete;
    DescriptorWatch& operator=(const DescriptorWatch&) = delete;
    ~DescriptorWatch();

private:
    const std::shared_ptr<ApartmentQueue> m_apartment;
    const std::shared_ptr<WatchedDescriptor> m_watched;
};
