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

    // Guards the members below. To avoid a deadlock, do not lock this mutex while you hold the mutex of a device
    // method.
    mutable std::mutex m_runningMethodMutex;

    // Hold the mutex while you call m_runningMethod->Abort(). Otherwise, the call could cancel a later run by mistake.
    IMethod* m_runningMethod = nullptr;
    bool m_isMethodReserved = false;
    bool m_isReservationCancelled = false;
};
