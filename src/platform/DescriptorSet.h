// Lets a message loop wait for file descriptors as well as for calls and messages. For use within the platform library
// only.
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

    // Returns a file descriptor for use with poll(). It becomes readable when a watched descriptor is readable, or when
    // calls or messages are queued for this thread.
    int EpollDescriptor() const { return m_epoll.Get(); }

    // Tells the set whether the thread has work, such as queued calls or messages. If so, WaitForReadable() returns
    // immediately. The caller must hold ApartmentQueue::m_mutex.
    void SetHasWork(bool hasWork);

    void Add(const std::shared_ptr<WatchedDescriptor>& watched);
    void Remove(WatchedDescriptor& watched);

    // Waits until a watched descriptor is readable or the thread has queued calls or messages.
    std::vector<std::shared_ptr<WatchedDescriptor>> WaitForReadable(std::chrono::milliseconds timeout);
    // Call this when onReadable has returned. WaitForReadable() ignores the descriptor until then, so that onReadable
    // cannot be called again while it is running.
    void ResumeWatching(const WatchedDescriptor& watched);

private:
    const ::Descriptor m_epoll;
    const ::Descriptor m_workDescriptor; // Readable while the thread has queued calls or messages.
    bool m_hasWork = false;
    std::map<int, std::shared_ptr<WatchedDescriptor>> m_watched;
};
