// The file descriptors that a message loop watches. Internal to the platform library.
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

    // Returns a file descriptor that is readable while the message loop has something to handle.
    int EpollDescriptor() const { return m_epoll.Get(); }

    // If `hasWork` is true, WaitForReadable() returns immediately. The caller must hold ApartmentQueue::m_mutex.
    void SetHasWork(bool hasWork);

    void Add(const std::shared_ptr<WatchedDescriptor>& watched);
    void Remove(WatchedDescriptor& watched);

    std::vector<std::shared_ptr<WatchedDescriptor>> WaitForReadable(std::chrono::milliseconds timeout);

    // Call this when onReadable has returned. Until then, the descriptor is ignored, to avoid nested calls.
    void ResumeWatching(const WatchedDescriptor& watched);

private:
    const ::Descriptor m_epoll;
    const ::Descriptor m_workDescriptor; // Readable while the thread has queued calls or messages.
    bool m_hasWork = false;
    std::map<int, std::shared_ptr<WatchedDescriptor>> m_watched;
};
