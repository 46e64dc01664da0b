#pragma once

#include "DeviceModel/IDeviceModelLogger.h"
#include "DeviceModel/methods/IOperations.h"
#include "DeviceModel/methods/MethodStore.h"

#include <mutex>

class CMethodEnvironment;

class COperations final : public IOperations
{
public:
    // The new object has no device methods yet. To add them, use CMethodEnvironment::GetMethodStore().
    explicit COperations(std::unique_ptr<CMethodEnvironment> environment);
    ~COperations() override;
    COperations(const COperations&) = delete;
    COperations& operator=(const COperations&) = delete;

    bool ExecuteMethod(std::uint32_t methodId, std::u16string_view progId) override;
    bool ExecuteMethodByName(std::u16string_view name, std::u16string_view progId) override;

    bool ReserveMethod() override;
    void ReleaseReservation() override;
    bool CancelMethod() override;
    bool SetMethodResponse(const Text& response) override;

    bool CanCancelWithoutAbortMethods() const override;
    bool IsMethodRunning() const override;

    IMethod* GetMethod(std::uint32_t methodId) const override { return m_methodStore.GetMethod(methodId); }
    IMethod* GetMethodByName(std::u16string_view name) const override;

private:
    class RunningMethodScope;

    void Run(IMethod& method, std::u16string_view progId);
    void Log(ModelLogLevel level, std::u16string_view message, std::u16string_view detail) const;

    const std::unique_ptr<CMethodEnvironment> m_environment;
    ICommonServices& m_services;
    CMethodStore m_methodStore;

    // Guards the members below. If you need the mutex of a device method as well, lock this one first to avoid a
    // deadlock.
    mutable std::mutex m_runningMethodMutex;

    // The device method that is running now, or null. Lock m_runningMethodMutex while calling Abort(), otherwise the
    // call could cancel the next run instead.
    IMethod* m_runningMethod = nullptr;
    bool m_isMethodReserved = false;
    bool m_isReservationCancelled = false;
};
