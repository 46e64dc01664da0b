#include "DeviceModel/methods/Operations.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/INameLookup.h"
#include "DeviceModel/methods/MethodEnvironment.h"

#include <utility>

// Marks `method` as running until this object is destroyed.
class COperations::RunningMethodScope
{
public:
    RunningMethodScope(COperations& owner, IMethod& method, bool isAction) : m_owner(owner)
    {
        const std::lock_guard lock(owner.m_runningMethodMutex);
        if (owner.m_runningMethod) return;
        method.ClearAbortRequest();
        if (!isAction && owner.m_isReservationCancelled) method.Abort();
        owner.m_runningMethod = &method;
        m_canRun = true;
    }
    RunningMethodScope(const RunningMethodScope&) = delete;
    RunningMethodScope& operator=(const RunningMethodScope&) = delete;
    ~RunningMethodScope()
    {
        if (!m_canRun) return;
        const std::lock_guard lock(m_owner.m_runningMethodMutex);
        m_owner.m_runningMethod = nullptr;
    }

    // Returns false if another device method was already running.
    bool CanRun() const { return m_canRun; }

private:
    COperations& m_owner;
    bool m_canRun = false;
};

COperations::COperations(std::unique_ptr<CMethodEnvironment> environment)
    : m_environment(std::move(environment)),
      m_services(m_environment->GetCommonServices()),
      m_methodStore(m_services)
{
    m_environment->SetOperations(*this, m_methodStore);
}

COperations::~COperations() = default;

void COperations::Log(ModelLogLevel level, std::u16string_view message, std::u16string_view detail) const
{
    m_services.GetDeviceModelLogger().Log(level, message, detail);
}

bool COperations::ExecuteMethod(std::uint32_t methodId, std::u16string_view progId)
{
    if (IMethod* const method = m_methodStore.GetMethod(methodId)) Run(*method, progId);
    if (progId.empty()) return true;
    // Release the reservation first, so that the notified user interface can start another device method.
    ReleaseReservation();
    m_environment->NotifyMethodEnded(progId);
    return true;
}

void COperations::Run(IMethod& method, std::u16string_view progId)
{
    const RunningMethodScope running(*this, method, progId.empty());
    if (running.CanRun())
        method.Run({}, progId, nullptr);
    else if (progId.empty())
        Log(ModelLogLevel::Warning, u"Possible endless recursion in Method Layer. The Method is not executed!",
            u"There is a method call while another method is running. This is probably an Action which is calling "
            u"another action");
    else
        Log(ModelLogLevel::Error, u"Possible Corruption in Method Layer.",
            u"There is a method call while another method is running. The Method is not executed!");
}

bool COperations::ExecuteMethodByName(std::u16string_view name, std::u16string_view progId)
{
    return ExecuteMethod(m_services.GetNameLookup().GetIDForName(name), progId);
}

IMethod* COperations::GetMethodByName(std::u16string_view name) const
{
    return GetMethod(m_services.GetNameLookup().GetIDForName(name));
}

bool COperations::ReserveMethod()
{
    const std::lock_guard lock(m_runningMethodMutex);
    return !std::exchange(m_isMethodReserved, true);
}

void COperations::ReleaseReservation()
{
    const std::lock_guard lock(m_runningMethodMutex);
    m_isMethodReserved = false;
    m_isReservationCancelled = false;
}

bool COperations::CancelMethod()
{
    {
        const std::lock_guard lock(m_runningMethodMutex);
        // The device method that the user started may still be in the queue while another device method is running.
        // Cancel both.
        m_isReservationCancelled = m_isMethodReserved;
        if (m_runningMethod) m_runningMethod->Abort();
        if (m_runningMethod || m_isMethodReserved) return true;
    }
    Log(ModelLogLevel::Warning, u"Corruption in Method Layer", u"There is a cancel but no method is running.");
    return false;
}

bool COperations::SetMethodResponse(const Text& response)
{
    {
        const std::lock_guard lock(m_runningMethodMutex);
        if (m_runningMethod) return m_runningMethod->SetResponse(response), true;
    }
    Log(ModelLogLevel::Error, u"There was a response for a method which is not running", response);
    return false;
}

bool COperations::CanCancelWithoutAbortMethods() const
{
    const std::lock_guard lock(m_runningMethodMutex);
    return !m_runningMethod || !m_runningMethod->HasAbortMethods();
}

bool COperations::IsMethodRunning() const
{
    const std::lock_guard lock(m_runningMethodMutex);
    return m_runningMethod || m_isMethodReserved;
}
