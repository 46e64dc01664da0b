/*
 * Declares the service that fills the online store and keeps the flag for its consistency. One
 * thread runs the read while others may cancel it or use the flag, so the state they share is
 * atomic.
 */
#pragma once

#include "DeviceModel/dataset/IOnlineConsistencyService.h"

#include <atomic>

class ICommunication;
class IDTMNotification;
class IUIManager;
class IVirtualMemory;

class COnlineConsistencyService final : public IOnlineConsistencyService
{
public:
    COnlineConsistencyService(ICommunication& communication, IVirtualMemory& onlineStore,
                              IDTMNotification& notification, IUIManager& userInterfaces)
        : m_communication(communication),
          m_onlineStore(onlineStore),
          m_frameNotifier(notification),
          m_uiManager(userInterfaces)
    {
    }

    bool CreateConsistentOnlineDataSet() override;
    bool IsOnlineDataSetConsistent() const override { return m_isConsistent; }
    void SetOnlineDataSetInconsistent() override { m_isConsistent = false; }
    void SetOnlineDataSetConsistent() override { m_isConsistent = true; }
    void CancelConsistencyUpload() override;
    ParametersToRead GetReadMode() const override { return m_readMode; }
    void SetReadMode(ParametersToRead mode) override { m_readMode = mode; }

private:
    bool ReadParameters();
    void NotifyStart() const;
    void NotifyProgress(std::int16_t percent) const;
    void NotifyEnd(bool hasSucceeded) const;

    ICommunication& m_communication;
    IVirtualMemory& m_onlineStore;
    IDTMNotification& m_frameNotifier;
    IUIManager& m_uiManager;

    /* Fetched once at the start of a read, so a later change applies to the next one. */
    std::atomic<ParametersToRead> m_readMode = ParametersToRead::WithObservers;
    std::atomic<bool> m_isConsistent = false;
    /* Stays set until a run ends, even if none was active when it was set. */
    std::atomic<bool> m_isCancelled = false;
};
