/*
 * Wraps the commands that a derived class sends in the steps that belong to reading or writing a
 * parameter. ReadParameter and WriteParameter get a command identifier from the derived class and
 * let it execute the command; the derived class calls back into the action functions here before
 * and after the exchange. Reading units in this phase enters ReadParameter again, so reads can be
 * nested. The optimizer is shared by all levels and remembers what is already requested, and an
 * error at one level clears it.
 */
#include "DeviceModel/commands/CommunicationService.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceModelLogger.h"
#include "DeviceModel/commands/ParameterRequest.h"
#include "DeviceModel/methods/IOperations.h"
#include "DeviceModel/parameters/IParameters.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"
#include "framework/DTMBase.h"
#include "framework/IDTMStatus.h"
#include "framework/base/LanguageSupport.h"
#include "framework/frame/IDTMNotification.h"
#include "platform/Format.h"

#include <algorithm>

// The members are initialized in the order of their declaration, so the selector and the assembler
// exist before the optimizer takes references to them. The callback uses m_optimizer, which is
// constructed last, so the assembler must not call it from its constructor.
CCommunicationService::CCommunicationService(IParameters& parameters, CDTMBase& dtm, ICommonServices& services,
                                             bool hasBigEndianEnumerations)
    : m_parameters(parameters),
      m_dtm(dtm),
      m_services(services),
      m_selector(services),
      m_assembler(
          services, parameters, [this](std::uint32_t id) { NotifyParameterRead(id); }, hasBigEndianEnumerations),
      m_optimizer(m_selector, m_assembler)
{
}

IVirtualMemory& CCommunicationService::GetActiveStore() const { return *m_parameters.GetActiveVirtualMemory(); }

bool CCommunicationService::CanBeRead(const CPrimitiveParameter& parameter) const
{
    const ParameterAccess handling = parameter.GetHandling();
    return parameter.IsVisible() && m_selector.HasReadCommand(parameter.GetID()) &&
           (handling == ParameterAccess::Read || handling == ParameterAccess::ReadAndWrite);
}

static Text GetDisplayName(const CParameterBase& parameter)
{
    return parameter.GetLabel().empty() ? parameter.GetName() : GetLanguageText(parameter.GetLabel());
}

static Text DescribeFailure(const IVirtualMemory& store, std::uint32_t parameter, std::u16string_view errorKey)
{
    // The display name comes from the parameter object, so an unknown id gets a text with the
    // number instead.
    if (!store.HasParameter(parameter))
        return Format(GetLanguageText(u"COMMUNICATION_SERVICE_PARAM_NOT_EXIST"), parameter);
    return Format(GetLanguageText(errorKey), GetDisplayName(*store.GetParameter(parameter)));
}

// The function try block catches whatever `work` throws, reports it and passes it on. In nested
// calls, for example when a unit is read during a read, each level that the exception crosses
// reports it with its own parameter.
void CCommunicationService::RunAndReportErrors(const SourceLocation& here, std::uint32_t parameter,
                                               std::u16string_view logCaption, std::u16string_view errorKey,
                                               const std::function<void()>& work)
try {
    work();
} catch (...) {
    const Text message = DescribeFailure(GetActiveStore(), parameter, errorKey);
    m_services.GetDeviceModelLogger().Log(ModelLogLevel::Error, logCaption, message);
    m_dtm.GetNotification().SignalError(message);
    // The requested values will not arrive after an error, so allow them to be requested again.
    m_optimizer.Clear();
    RethrowException(here);
}

void CCommunicationService::ReadParameter(std::uint32_t parameter)
{
    RunAndReportErrors(u"CCommunicationService::ReadParameter", parameter, u"Error reading parameter",
                       u"COMMUNICATION_SERVICE_ERROR_READING_PARAM", [&] {
                           if (CanBeRead(GetActiveStore().GetPrimitiveParameter(parameter)))
                               ExecuteReadCommand(GetCommandIdentifierForParameterRead(parameter));
                           // This is also needed if no command was sent: the caller may have
                           // marked the parameter as requested, and the mark would otherwise
                           // remain although no response is coming.
                           NotifyParameterRead(parameter);
                       });
}

void CCommunicationService::WriteParameter(std::uint32_t parameter, bool readRelatedAfterwards)
{
    RunAndReportErrors(u"CCommunicationService::WriteParameter", parameter, {}, u"ERROR_WRITING_PARAM", [&] {
        // A parameter that cannot be written is not treated as an error, but its related
        // parameters are not read either.
        if (!GetActiveStore().GetPrimitiveParameter(parameter).CanBeWritten()) return;
        ExecuteWriteCommand(GetCommandIdentifierForParameterWrite(parameter));
        if (readRelatedAfterwards) ReadRelatedParameters(parameter);
    });
}

void CCommunicationService::HandleCommunicationRequest(const ParameterRequest& request)
{
    switch (request.kind) {
    case ParameterRequest::Kind::Read:
        return ReadParameter(request.parameter);
    case ParameterRequest::Kind::Write:
        return WriteParameter(request.parameter, true);
    default:
        m_services.GetDeviceModelLogger().Log(ModelLogLevel::Error, u"Unknown request",
                                              u"CCommunicationService::HandleCommunicationRequest");
    }
}

// Collects the units of the plain parameters, removes those that the response itself delivers, and
// reads the rest. For a response with a pressure, the pressure's unit and a temperature that has a
// different unit parameter, this reads the temperature's unit.
void CCommunicationService::ReadUnitParameters(const CTransaction::Items& items)
{
    std::set<std::uint32_t> units;
    for (const CTransactionItem& item : items) {
        if (item.kind != TransactionItemKind::Parameter) continue;
        if (const auto* const unit = GetActiveStore().GetPrimitiveParameter(item.parameter).GetUnitParameter())
            units.insert(unit->GetID());
    }
    for (const CTransactionItem& item : items)
        // If the response already contains the unit, there is no need to request it.
        if (item.kind == TransactionItemKind::Parameter) units.erase(item.parameter);
    for (const std::uint32_t unit : units) {
        if (!m_optimizer.IsReadNeeded(unit)) continue;
        // IsReadNeeded returns true for array elements without marking them, so mark the unit here
        // in any case.
        m_optimizer.AddParameter(unit);
        ReadParameter(unit);
    }
}

void CCommunicationService::ReadRelatedParameters(std::uint32_t parameter)
{
    struct ScopedFlag // Resets the flag at the end of the scope, even if an exception is thrown.
    {
        explicit ScopedFlag(bool& isOn) : flag(isOn) { flag = true; }
        ~ScopedFlag() { flag = false; }
        bool& flag;
    } const scopedFlag(m_isReadingRelatedParameters);

    // Finish the checks before the first read, because arriving values remove the marks again. If
    // one command reads the related parameters 11 and 12, checking 11 marks both, so 12 is not
    // added and the command is sent once.
    std::set<std::uint32_t> needed;
    for (const CPrimitiveParameter* const related :
         GetActiveStore().GetPrimitiveParameter(parameter).GetRelatedParameters()) {
        if (!m_optimizer.IsReadNeeded(related->GetID())) continue;
        m_optimizer.AddParameter(related->GetID());
        needed.insert(related->GetID());
    }
    for (const std::uint32_t id : needed)
        ReadParameter(id);
}

// The member pointer selects the request or the response items. An unknown command or transaction
// gives an empty list, so that callers can loop without a check; the list is static because it is
// returned by reference.
static const CTransaction::Items& GetItems(const CCommandAssembler& assembler, const CCommandIdentifier& identifier,
                                           const CTransaction::Items& (CTransaction::*getItems)() const)
{
    static const CTransaction::Items none;
    const CCommand* const command = assembler.GetCommand(identifier.command);
    const CTransaction* const transaction = command ? command->GetTransaction(identifier.transaction) : nullptr;
    return transaction ? (transaction->*getItems)() : none;
}

// Refreshes the other parameters in the write command, so that old values do not overwrite the device's values.
void CCommunicationService::ReadParametersOfWriteCommand(std::uint32_t parameter)
{
    constexpr auto here = u"CCommunicationService::ReadCompanions";
    constexpr std::int64_t c_freshSeconds = 10;
    RunAndReportErrors(here, parameter, {}, u"ERROR_WRITING_PARAM", [&] {
        const CCommandIdentifier writer = m_selector.GetCommandIdentifierForParameter(parameter, CommandPurpose::Write);
        for (const CTransactionItem& item : GetItems(m_assembler, writer, &CTransaction::GetRequestItems)) {
            if (item.kind != TransactionItemKind::Parameter || item.parameter == parameter) continue;
            const CPrimitiveParameter& other = GetActiveStore().GetPrimitiveParameter(item.parameter);
            // This is evaluated twice: before the read to skip values that are recent enough, and
            // afterwards to find out whether the read delivered the value.
            const auto isKnown = [&] { return other.IsFullyReceived() && other.WasReceivedWithin(c_freshSeconds); };
            if (isKnown() || !CanBeRead(other)) continue;
            ReadParameter(item.parameter);
            // ReadParameter can return normally although the device rejected the command, so a
            // value that is still missing has to be detected here.
            if (!isKnown()) throw CBaseException(here, u"The device refuses a value that its command carries along");
        }
    });
}

void CCommunicationService::ExecutePossiblePreReadActions(const CCommandIdentifier& identifier)
{
    const CTransaction::Items& items = GetItems(m_assembler, identifier, &CTransaction::GetResponseItems);
    ExecuteActions(items, &IParameterAction::GetPreReadAction);
    // While related parameters are read after a write, their units are not requested as well.
    if (!m_isReadingRelatedParameters) ReadUnitParameters(items);
}

void CCommunicationService::ExecutePostReadActions(const CCommandIdentifier& identifier)
{
    ExecuteActions(GetItems(m_assembler, identifier, &CTransaction::GetResponseItems),
                   &IParameterAction::GetPostReadAction);
}

void CCommunicationService::ExecutePreWriteActions(const CCommandIdentifier& identifier)
{
    ExecuteActions(GetItems(m_assembler, identifier, &CTransaction::GetRequestItems),
                   &IParameterAction::GetPreWriteAction);
}

void CCommunicationService::ExecutePostWriteActions(const CCommandIdentifier& identifier)
{
    ExecuteActions(GetItems(m_assembler, identifier, &CTransaction::GetRequestItems),
                   &IParameterAction::GetPostWriteAction);
}

// Stops at the first action that fails, so the actions of the parameters after it are not run.
void CCommunicationService::ExecuteActions(const CTransaction::Items& items, MethodIdGetter getMethodId)
{
    for (const CTransactionItem& item : items)
        if (item.kind == TransactionItemKind::Parameter && !TryExecuteAction(item.parameter, getMethodId))
            throw CBaseException(u"CCommunicationService::ExecuteActions", u"Error executing action");
}

// Returns true if there is nothing to run: no method runner, a parameter without IParameterAction,
// or method id 0. An exception from the method is logged here and becomes false, which
// ExecuteActions turns into its own exception.
bool CCommunicationService::TryExecuteAction(std::uint32_t parameter, MethodIdGetter getMethodId)
{
    if (!m_methodRunner) return true;
    const auto* const actions = dynamic_cast<const IParameterAction*>(GetActiveStore().GetParameter(parameter));
    const std::uint32_t method = actions ? (actions->*getMethodId)() : 0;
    if (method == 0) return true;
    try {
        return m_methodRunner->ExecuteMethod(method, {});
    } catch (...) {
        const CBaseException error = GetCaughtException(u"CCommunicationService::ExecuteAction");
        m_services.GetDeviceModelLogger().Log(ModelLogLevel::Error, u"Error executing action", error.GetErrorText());
        return false;
    }
}

void CCommunicationService::SignalSyncronizerCommunicationError(const CBaseException& error)
{
    const Text message = u"Error during communication with synchronizer!";
    m_services.GetDeviceModelLogger().Log(ModelLogLevel::Error, message, error.Format(u"%s %m %d"));
    m_dtm.GetNotification().SignalError(GetLanguageText(u"DEVICE_COMMUNICATION_ERROR"));
    // Clean up before throwing: the outstanding values may be requested again, and the caller does
    // not get the chance to reset the communication status.
    m_optimizer.Clear();
    m_dtm.GetStatus().SetIsCommunicating(false);
    throw CBaseException(u"CCommunicationService::SignalSyncronizerCommunicationError", message);
}
