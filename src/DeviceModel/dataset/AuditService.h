/*
 * Declares the audit logging service, which works with a started flag, a transaction flag and a
 * list of cached events, all three guarded by one mutex. Both log functions go through SendEvent()
 * and differ only in the text passed for a failure. Cached events wait in the list under a store
 * and a parameter until they are committed, discarded or taken.
 */
#pragma once

#include "DeviceModel/dataset/IAuditService.h"

#include <mutex>

class ICommonServices;
class IDTMNotification;

class CAuditService final : public IAuditService
{
public:
    CAuditService(ICommonServices& services, IDTMNotification& notification)
        : m_services(services),
          m_notification(notification)
    {
    }

    void StartService() override { SetStarted(true); }
    void StopService() override { SetStarted(false); }
    bool IsServiceStarted() const override;

    bool StartTransaction() override;
    bool StopTransaction() override;

    void EnsureAuditTransactionStarted() const; // Throws CBaseException if no transaction is open.
    void EnsureAuditTransactionStopped() const; // Throws CBaseException if a transaction is open.

    void LogEvent(const Text& event) override { SendEvent(event, u"Fail to log audit event."); }
    void LogStandardEvent(const Text& event) override { SendEvent(event, u"Fail to log standard audit event."); }

    void CacheEvent(const Text& event, std::uint32_t store, std::uint32_t parameter) override;
    void CommitCachedEvents(std::uint32_t store) override;
    void DiscardCachedEvents(std::uint32_t store) override;
    std::vector<Text> TakeCachedEvents(std::uint32_t store, std::uint32_t parameter) override;

private:
    // Committing and discarding name just a store, while TakeCachedEvents() names a parameter as
    // well, so an entry carries both keys.
    struct CachedEvent
    {
        Text event;
        std::uint32_t store;
        std::uint32_t parameter;
    };

    void SetStarted(bool isStarted);
    // Const functions can lock too, because m_mutex is mutable.
    bool IsTransactionOpen() const;
    bool SetTransactionOpen(bool open, std::u16string_view messageOnFailure);
    void SendEvent(const Text& event, std::u16string_view messageOnFailure);
    template <typename Condition>
    std::vector<Text> RemoveCachedEventsIf(Condition condition);
    void LogError(std::u16string_view message, std::u16string_view detail = {}) const;
    void LogCaughtException(std::u16string_view message) const;

    // Both references are borrowed from the constructor's caller, so the objects behind them must
    // outlive this service.
    ICommonServices& m_services;
    IDTMNotification& m_notification;

    // Guards the members below. To avoid a deadlock, unlock it before you call the frame application, which may call
    // back into this object.
    mutable std::mutex m_mutex;
    bool m_isStarted = false;
    bool m_isTransactionOpen = false;
    std::vector<CachedEvent> m_cachedEvents; // Oldest first.
};
