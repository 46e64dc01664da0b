#include "platform/DescriptorSet.h"

#include <array>
#include <cerrno>
#include <system_error>

#include <sys/epoll.h>
#include <sys/eventfd.h>

namespace {

int Opened(int descriptor)
{
    if (descriptor < 0) throw std::system_error(errno, std::generic_category(), "message loop");
    return descriptor;
}

void Control(int epoll, int operation, int descriptor, std::uint32_t events)
{
    epoll_event event{};
    event.events = events;
    event.data.fd = descriptor;
    if (epoll_ctl(epoll, operation, descriptor, &event) != 0)
        throw std::system_error(errno, std::generic_category(), "epoll_ctl");
}

} // namespace

DescriptorSet::DescriptorSet()
    : m_epoll(Opened(epoll_create1(EPOLL_CLOEXEC))),
      m_event(Opened(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)))
{
    Control(m_epoll.Get(), EPOLL_CTL_ADD, m_event.Get(), EPOLLIN);
}

void DescriptorSet::SetReadable(bool hasWork)
{
    if (m_isReadable == hasWork) return;
    m_isReadable = hasWork;
    eventfd_t count = 0;
    if (hasWork)
        eventfd_write(m_event.Get(), 1);
    else
        eventfd_read(m_event.Get(), &count);
}

void DescriptorSet::Add(const std::shared_ptr<WatchedDescriptor>& watched)
{
    Control(m_epoll.Get(), EPOLL_CTL_ADD, watched->number, EPOLLIN | EPOLLONESHOT);
    m_watched[watched->number] = watched;
}

void DescriptorSet::Remove(WatchedDescriptor& watched)
{
    watched.isWatched = false;
    m_watched.erase(watched.number);
    epoll_ctl(m_epoll.Get(), EPOLL_CTL_DEL, watched.number, nullptr);
}

std::vector<std::shared_ptr<WatchedDescriptor>> DescriptorSet::Wait(std::chrono::milliseconds timeout)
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

void DescriptorSet::WatchAgain(const WatchedDescriptor& watched)
{
    Control(m_epoll.Get(), EPOLL_CTL_MOD, watched.number, EPOLLIN | EPOLLONESHOT);
}
