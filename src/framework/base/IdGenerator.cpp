/*
 * Takes ids from one atomic counter, so that threads need no lock.
 */
#include "framework/base/IdGenerator.h"

#include "framework/base/Logger.h"

std::uint32_t CIdGenerator::GetId()
{
    // GetId() increments before it returns, so the first id is 2.
    static std::atomic<std::uint32_t> counter = 1;
    return IncrementSkippingZero(counter);
}

std::uint32_t CIdGenerator::IncrementSkippingZero(std::atomic<std::uint32_t>& counter)
{
    if (const std::uint32_t id = ++counter) return id;
    GetLogger().Log(LogLevel::Warning, {}, u"CIdGenerator::GetId", u"Id overflow -> 0");
    return ++counter;
}
