#include "platform/DescriptorWatch.h"

#include "platform/ApartmentQueue.h"

DescriptorWatch::DescriptorWatch(int descriptor, std::function<void()> onReadable)
    : m_apartment(ApartmentQueue::CurrentOrThrow()),
      m_watched(std::make_shared<WatchedDescriptor>(WatchedDescriptor{descriptor, std::move(onReadable)}))
{
    m_apartment->GetDescriptorSet().Add(m_watched);
}

DescriptorWatch::~DescriptorWatch()
{
    m_watched->isWatched = false;
    if (m_apartment == ApartmentQueue::Current()) m_apartment->GetDescriptorSet().Remove(*m_watched);
}
