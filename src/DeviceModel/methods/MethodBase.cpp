#include "DeviceModel/methods/MethodBase.h"

#include "DeviceModel/BaseLibraryInterfaces.h"
#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/IDeviceModelLogger.h"
#include "DeviceModel/methods/MethodEnvironment.h"
#include "DeviceModel/methods/MethodExceptions.h"
#include "DeviceModel/parameters/HARTParameterInitializer.h"
#include "DeviceModel/parameters/IParameters.h"
#include "framework/base/BaseException.h"
#include "framework/base/LanguageSupport.h"

#include <utility>

CMethodBase::CMethodBase(CMethodEnvironment& environment, std::uint32_t id, Text name, Text labelKey, Text helpKey,
                         bool worksOnStoreCopy, StoreChoice store)
    : m_environment(environment),
      m_id(id),
      m_name(std::move(name)),
      m_labelKey(std::move(labelKey)),
      m_helpKey(std::move(helpKey)),
      m_worksOnStoreCopy(worksOnStoreCopy),
      m_storeChoice(store)
{
}

void CMethodBase::MethodAbort() { throw method_abort_exception(); }

Text CMethodBase::Run(const Text& argument, std::u16string_view progId, IMethod* caller)
{
    m_caller = caller;
    m_uiProgId = caller ? caller->GetUIProgID() : Text(progId);
    Text result;
    const bool isDone = TryExecute(argument, result);
    GetBuiltInFunctions().SetMethodContext({});
    m_localVariables.reset();
    if (!isDone) RunAbortMethods();
    {
        const std::lock_guard lock(m_abortMethodsMutex);
        m_abortMethods.clear();
    }
    return result;
}

bool CMethodBase::TryExecute(const Text& argument, Text& result)
try {
    const bool isAbortMethod = std::exchange(m_runsAsAbortMethod, false);
    IVirtualMemory& store = SelectOrCopyStore();
    m_localVariables =
        std::make_unique<CMethodVariableVM>(m_environment.GetCommonServices(), u"MethodLocalVariables", false);
    GetBuiltInFunctions().SetMethodContext(
        {.labelKey = m_labelKey, .progId = m_uiProgId, .store = &store, .localVariables = m_localVariables.get()});
    if (!m_uiProgId.empty() && !isAbortMethod) ShowStartScreen();
    result = Execute(argument, m_caller);
    return true;
} catch (const cancel_exception&) {
    return false;
} catch (const method_abort_exception&) {
    return false;
} catch (...) {
    LogException({});
    return false;
}

void CMethodBase::ShowStartScreen()
{
    const Text help = GetLanguageText(m_helpKey.empty() ? Text(u"METHOD_START_NO_HELP_AVAILABLE") : m_helpKey);
    GetBuiltInFunctions().Acknowledge(help + u"\n\n" + GetLanguageText(u"METHOD_START_SCREEN_NOTE"));
}

// Parameter store

IVirtualMemory& CMethodBase::SelectOrCopyStore()
{
    IParameters& parameters = m_environment.GetParameters();
    IVirtualMemory& store =
        m_storeChoice == StoreChoice::Active
            ? *parameters.GetActiveVirtualMemory()
            : parameters.GetVirtualMemory(m_storeChoice == StoreChoice::Online ? c_onlineStoreId : c_offlineStoreId);
    if (!m_worksOnStoreCopy) return store;
    CreateStoreCopy(store);
    return *m_storeCopy;
}

void CMethodBase::CreateStoreCopy(const IVirtualMemory& source)
{
    m_storeCopy =
        std::make_unique<CVirtualMemory>(m_environment.GetCommonServices(), u"WorkingVM", source.IsOnlineMemory());
    CHARTParameterInitializer(m_environment.GetCreateParametersFunction(), *m_storeCopy, nullptr,
                              m_environment.GetOperations())
        .Initialize();
    m_storeCopy->SetBuffer(source.GetBuffer(false));
    m_storeCopy->NotifyAllObservers();
    m_storeCopy->AddUserInterface(m_uiProgId);
    m_storeCopy->SetUIManager(m_environment.GetBaseLibraryInterfaces().GetUIManager());
}

// Aborts and responses

void CMethodBase::Abort()
{
    const std::lock_guard lock(m_abortMethodsMutex);
    if (m_runningAbortMethod)
        m_runningAbortMethod->Abort();
    else
        GetBuiltInFunctions().Abort();
}

void CMethodBase::SetResponse(const Text& response)
{
    const std::lock_guard lock(m_abortMethodsMutex);
    if (m_runningAbortMethod)
        m_runningAbortMethod->SetResponse(response);
    else
        GetBuiltInFunctions().OnResponse(response);
}

IMethod* CMethodBase::GetRunningSubMethod() const
{
    const std::lock_guard lock(m_abortMethodsMutex);
    return m_runningAbortMethod;
}

bool CMethodBase::AddAbortMethod(IMethod& method)
{
    constexpr std::size_t c_limit = 20;
    const std::lock_guard lock(m_abortMethodsMutex);
    if (m_abortMethods.size() == c_limit) return false;
    m_abortMethods.push_back(&method);
    return true;
}

bool CMethodBase::HasAbortMethods() const
{
    const std::lock_guard lock(m_abortMethodsMutex);
    return !m_abortMethods.empty();
}

void CMethodBase::RunAbortMethods()
try {
    std::vector<IMethod*> methods;
    {
        const std::lock_guard lock(m_abortMethodsMutex);
        methods = m_abortMethods;
    }
    for (IMethod* const method : methods)
        RunAbortMethod(*method);
} catch (...) {
    const CBaseException error = GetCaughtException(u"CMethodBase::RunAbortMethods");
    m_environment.GetCommonServices().GetDeviceModelLogger().Log(
        ModelLogLevel::Error, error.GetErrorText(), u"There is an exception while processing abort method list.");
}

void CMethodBase::RunAbortMethod(IMethod& method)
{
    struct Running
    {
        Running(CMethodBase& itsOwner, IMethod& subMethod) : owner(itsOwner)
        {
            const std::lock_guard lock(owner.m_abortMethodsMutex);
            subMethod.ClearAbortRequest();
            // The user may have clicked Cancel too late to stop the device method. In that case, cancel `subMethod`,
            // which runs next, so that the click is not lost.
            if (owner.GetBuiltInFunctions().TakeAbortRequest()) subMethod.Abort();
            owner.m_runningAbortMethod = &subMethod;
        }
        ~Running()
        {
            const std::lock_guard lock(owner.m_abortMethodsMutex);
            owner.m_runningAbortMethod = nullptr;
        }
        CMethodBase& owner;
    };
    const Running running(*this, method);
    method.SetAbortMethodRun(true);
    method.Run({}, {}, this);
}
