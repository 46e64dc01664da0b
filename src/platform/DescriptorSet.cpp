#include "platform/DescriptorSet.h"

#include <array>
#include <cerrno>
#include <system_error>

#include <sys/epoll.h>
#include <sys/eventfd.h>

namespace {

int ThrowIfInvalid(int descriptor)
{
    if (descriptor < 0) throw std::system_error(errno, std::generic_category(), "message loop");
    return descriptor;
}

void ControlEpoll(int epoll, int operation, int descriptor, std::uint32_t events)
{
    epoll_event event{};
    event.events = events;
    event.data.fd = descriptor;
    if (epoll_ctl(epoll, operation, descriptor, &event) != 0)
        throw std::system_error(errno, std::generic_category(), "epoll_ctl");
}

} // namespace

DescriptorSet::DescriptorSet()
    : m_epoll(ThrowIfInvalid(epoll_create1(EPOLL_CLOEXEC))),
      m_workDescriptor(ThrowIfInvalid(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)))
{
    ControlEpoll(m_epoll.Get(), EPOLL_CTL_ADD, m_workDescriptor.Get(), EPOLLIN);
}

void DescriptorSet::SetHasWork(bool hasWork)
{
    if (m_hasWork == hasWork) return;
    m_hasWork = hasWork;
    eventfd_t count = 0;
    if (hasWork)
        eventfd_write(m_workDescriptor.Get(), 1);
    else
        eventfd_read(m_workDescriptor.Get(), &count);
}

void DescriptorSet::Add(const std::shared_ptr<WatchedDescriptor>& watched)
{
    ControlEpoll(m_epoll.Get(), EPOLL_CTL_ADD, watched->descriptor, EPOLLIN | EPOLLONESHOT);
    m_watched[watched->descriptor] = watched;
}

void DescriptorSet::Remove(WatchedDescriptor& watched)
{
    watched.isWatched = false;
    m_watched.erase(watched.descriptor);
    epoll_ctl(m_epoll.Get(), EPOLL_CTL_DEL, watched.descriptor, nullptr);
}

std::vector<std::shared_ptr<WatchedDescriptor>> DescriptorSet::WaitForReadable(std::chrono::milliseconds timeout)
{
    std::array<epoll_event, 16> events;
    const int count =
        epoll_wait(m_epoll.Get(), events.data(), static_cast<int>(events.size()), static_cast<int>(timeout.count()));
    std::vector<std::shared_ptr<WatchedDescriptor>> readable;
    for (int i = 0; i < count; ++i) {
        const auto found = m_watched.find(events[static_cast<std::size_t>(i)].data.fd);
        if (found != m_watched.end()) readable.push_back(found->second);
    }
    return readable;
}

void DescriptorSet::ResumeWatching(const WatchedDescriptor& watched)
{
    ControlEpoll(m_epoll.Get(), EPOLL_CTL_MOD, watched.descriptor, EPOLLIN | EPOLLONESHOT);
}
