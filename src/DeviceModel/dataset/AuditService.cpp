#include "DeviceModel/dataset/AuditService.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceModelLogger.h"
#include "framework/base/BaseException.h"
#include "framework/base/LanguageSupport.h"
#include "framework/frame/IDTMNotification.h"

bool CAuditService::IsServiceStarted() const
{
    const std::scoped_lock lock(m_mutex);
    return m_isStarted;
}

void CAuditService::SetStarted(bool isStarted)
{
    const std::scoped_lock lock(m_mutex);
    m_isStarted = isStarted;
}

bool CAuditService::IsTransactionOpen() const
{
    const std::scoped_lock lock(m_mutex);
    return m_isTransactionOpen;
}

void CAuditService::EnsureAuditTransactionStarted() const
{
    if (!IsTransactionOpen())
        throw CBaseException(u"CAuditService::EnsureAuditTransactionStarted",
                             GetLanguageText(u"AUDIT_TRAIL_NOT_STARTED"));
}

void CAuditService::EnsureAuditTransactionStopped() const
{
    if (IsTransactionOpen())
        throw CBaseException(u"CAuditService::EnsureAuditTransactionStopped",
                             GetLanguageText(u"AUDIT_TRAIL_NOT_STOPPED"));
}

bool CAuditService::StartTransaction() { return SetTransactionOpen(true, u"Fail to start audit transaction."); }
bool CAuditService::StopTransaction() { return SetTransactionOpen(false, u"Fail to stop audit transaction."); }

// Opens or closes an audit trail transaction. Returns false if the frame application rejects the request.
bool CAuditService::SetTransactionOpen(bool open, std::u16string_view messageOnFailure)
try {
    if (!IsServiceStarted() || !m_notification.SignalAuditTrailTransaction(open)) return false;
    const std::scoped_lock lock(m_mutex);
    m_isTransactionOpen = open;
    return true;
} catch (...) {
    LogCaughtException(messageOnFailure);
    return false;
}

void CAuditService::SendEvent(const Text& event, std::u16string_view messageOnFailure)
try {
    if (!IsServiceStarted()) return LogError(u"Fail to log audit trail event: service not started yet.", event);
    EnsureAuditTransactionStarted();
    m_notification.SignalAuditTrailEvent(event);
} catch (...) {
    LogCaughtException(messageOnFailure);
}

void CAuditService::CacheEvent(const Text& event, std::uint32_t store, std::uint32_t parameter)
{
    const std::scoped_lock lock(m_mutex);
    m_cachedEvents.push_back({event, store, parameter});
}

template <typename Condition>
std::vector<Text> CAuditService::RemoveCachedEventsIf(Condition condition)
{
    std::vector<Text> events;
    const std::scoped_lock lock(m_mutex);
    std::erase_if(m_cachedEvents, [&](const CachedEvent& cached) {
        const bool isWanted = condition(cached);
        if (isWanted) events.push_back(cached.event);
        return isWanted;
    });
    return events;
}

void CAuditService::CommitCachedEvents(std::uint32_t store)
{
    constexpr std::u16string_view c_failure =
        u"Fail to commit cached audit trail event: service not started yet. They are discarded.";
    const std::vector<Text> events =
        RemoveCachedEventsIf([=](const CachedEvent& cached) { return cached.store == store; });
    try {
        if (!IsServiceStarted()) return LogError(c_failure);
        EnsureAuditTransactionStarted();
        for (const Text& event : events)
            m_notification.SignalAuditTrailEvent(event);
    } catch (...) {
        LogCaughtException(c_failure);
    }
}

void CAuditService::DiscardCachedEvents(std::uint32_t store)
{
    RemoveCachedEventsIf([=](const CachedEvent& cached) { return cached.store == store; });
}

std::vector<Text> CAuditService::TakeCachedEvents(std::uint32_t store, std::uint32_t parameter)
{
    return RemoveCachedEventsIf(
        [=](const CachedEvent& cached) { return cached.store == store && cached.parameter == parameter; });
}

void CAuditService::LogError(std::u16string_view message, std::u16string_view detail) const
{
    m_services.GetDeviceModelLogger().Log(ModelLogLevel::Error, message, detail);
}

void CAuditService::LogCaughtException(std::u16string_view message) const
{
    LogError(message, GetCaughtException(u"CAuditService::LogCaught").Format(u"%s %m %d"));
}
