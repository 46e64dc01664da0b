#pragma once

#include "DeviceModel/IDeviceModelLogger.h"
#include "DeviceModel/methods/IOperations.h"
#include "DeviceModel/methods/MethodStore.h"

#include <mutex>

class CMethodEnvironment;

class COperations final : public IOperations
{
public:
    explicit COperations(std::unique_ptr<CMethodEnvironment> environment); // It gets a store without methods.
    ~COperations() override;
    COperations(const COperations&) = delete;
    COperations& operator=(const COperations&) = delete;

    bool ExecuteMethod(std::uint32_t method, std::u16string_view progId) override;
    bool ExecuteMethodByName(std::u16string_view name, std::u16string_view progId) override;

    bool ReserveMethod() override;
    void ReleaseMethod() override;
    bool CancelMethod() override;
    bool SetMethodResponse(const Text& response) override;

    bool CanCancelWithoutAbortMethods() const override;
    bool IsMethodRunning() const override;

    IMethod* GetMethod(std::uint32_t method) const override { return m_store.GetMethod(method); }
    IMethod* GetMethodByName(std::u16string_view name) const override;

private:
    class Running;

    void Run(IMethod& method, std::u16string_view progId);
    void Log(ModelLogLevel level, std::u16string_view message, std::u16string_view detail) const;

    const std::unique_ptr<CMethodEnvironment> m_environment;
    ICommonServices& m_services;
    CMethodStore m_store;

    mutable std::mutex m_mutex;   // Guards all below. It comes before the locks of the method.
    IMethod* m_running = nullptr; // What others do to it, they do under the lock: then it is meant for this run.
    bool m_isReserved = false;
    bool m_isCancelled = false; // What is reserved.
};
