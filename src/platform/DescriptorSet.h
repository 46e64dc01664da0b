// Lets a message loop wait for file descriptors and for queued calls and messages at the same time. Internal to the
// platform library.
#pragma once

#include "platform/Descriptor.h"

#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <vector>

// A file descriptor, and the function to call when it is readable.
struct WatchedDescriptor
{
    int descriptor;
    std::function<void()> onReadable;
    bool isWatched = true;
};

class DescriptorSet
{
public:
    DescriptorSet(); // Throws std::system_error if there are too many open file descriptors.

    // Returns a file descriptor that is readable while a watched descriptor is readable, or the thread has queued calls
    // or messages.
    int EpollDescriptor() const { return m_epoll.Get(); }

    // While `hasWork` is true, WaitForReadable() does not wait. The caller must hold ApartmentQueue::m_mutex.
    void SetHasWork(bool hasWork);

    void Add(const std::shared_ptr<WatchedDescriptor>& watched);
    void Remove(WatchedDescriptor& watched);

    // Waits until a watched descriptor is readable or the thread has queued calls or messages.
    std::vector<std::shared_ptr<WatchedDescriptor>> WaitForReadable(std::chrono::milliseconds timeout);
    // Call this after onReadable has returned. Until then, WaitForReadable() ignores the descriptor, so that onReadable
    // is never called recursively.
    void ResumeWatching(const WatchedDescriptor& watched);

private:
    const ::Descriptor m_epoll;
    const ::Descriptor m_workDescriptor; // Readable while the thread has queued calls or messages.
    bool m_hasWork = false;
    std::map<int, std::shared_ptr<WatchedDescriptor>> m_watched;
};
