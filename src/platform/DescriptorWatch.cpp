#include "platform/DescriptorWatch.h"

#include "platform/ApartmentQueue.h"

DescriptorWatch::DescriptorWatch(int descriptor, std::function<void()> readable)
    : m_home(ApartmentQueue::Required()),
      m_watched(std::make_shared<WatchedDescriptor>(WatchedDescriptor{descriptor, std::move(readable)}))
{
    m_home->Descriptors().Add(m_watched);
}

DescriptorWatch::~DescriptorWatch()
{
    m_watched->isWatched = false;
    if (m_home == ApartmentQueue::Current()) m_home->Descriptors().Remove(*m_watched);
}
