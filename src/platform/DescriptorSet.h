// For the platform's own files: the one descriptor that stands for all that a message loop waits for.
#pragma once

#include "platform/Descriptor.h"

#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <vector>

struct WatchedDescriptor
{
    int number;
    std::function<void()> readable;
    bool isWatched = true;
};

class DescriptorSet
{
public:
    DescriptorSet(); // Throws std::system_error if no descriptor is left.

    int Descriptor() const { return m_epoll.Get(); }

    void SetReadable(bool isReadable); // Whether calls or messages wait. The caller keeps other threads out.

    void Add(const std::shared_ptr<WatchedDescriptor>& watched);
    void Remove(WatchedDescriptor& watched);

    // Sleeps until a watched descriptor or the set itself is readable. Answers the watched ones that are, each only
    // once until WatchAgain: a callback that runs a loop before it reads would be called anew without end.
    std::vector<std::shared_ptr<WatchedDescriptor>> Wait(std::chrono::milliseconds longest);
    void WatchAgain(const WatchedDescriptor& watched);

private:
    const ::Descriptor m_epoll;
    const ::Descriptor m_event; // Readable while calls or messages wait.
    bool m_isReadable = false;
    std::map<int, std::shared_ptr<WatchedDescriptor>> m_watched;
};
