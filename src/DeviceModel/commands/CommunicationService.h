// Reads and writes parameters. Selects the command for each parameter, and runs the device methods that belong before
// and after the command. Derived classes send the command.
#pragma once

#include "DeviceModel/commands/CommandAssembler.h"
#include "DeviceModel/commands/CommandSelector.h"
#include "DeviceModel/commands/CommunicationOptimizer.h"
#include "DeviceModel/commands/ICommandBasedCommunication.h"
#include "DeviceModel/commands/ICommunication.h"
#include "framework/base/SourceLocation.h"

#include <functional>

class CBaseException;
class CDTMBase;
class CPrimitiveParameter;
class IParameterAction;

class CCommunicationService : public ICommunication, public ICommandBasedCommunication
{
public:
    void ReadParameter(std::uint32_t parameter) override;
    void WriteParameter(std::uint32_t parameter, bool readRelated) override;
    void HandleCommunicationRequest(const ParameterRequest& request) override;
    ICommunicationOptimizer& GetCommunicationOptimizer() override { return m_optimizer; }
    void SetOperations(IOperations* methodRunner) override { m_operations = methodRunner; }

    CCommandAssembler& GetCommandAssembler() override { return m_assembler; }
    CCommandSelector& GetCommandSelector() override { return m_selector; }
    void ReadParametersOfWriteCommand(std::uint32_t parameter) override;

    // Call this whenever the device has sent a parameter. Otherwise the optimizer keeps waiting for the value and
    // ignores the next request for it.
    void NotifyParameterRead(std::uint32_t parameter) { m_optimizer.RemoveParameter(parameter); }

protected:
    // Select an active store (see IParameters) before you call any other function.
    CCommunicationService(IParameters& parameters, CDTMBase& dtm, ICommonServices& services,
                          bool hasBigEndianEnumerations);

    // These functions run the device methods that are assigned to the parameters in a command (see IParameterAction).
    // They throw CBaseException if a method fails.
    //
    // The unit of a parameter can be stored in another parameter. ExecutePossiblePreReadActions also reads these units.
    void ExecutePossiblePreReadActions(const CCommandIdentifier& identifier);
    void ExecutePostReadActions(const CCommandIdentifier& identifier);
    void ExecutePreWriteActions(const CCommandIdentifier& identifier);
    void ExecutePostWriteActions(const CCommandIdentifier& identifier);

    // Call this after a communication error. Logs the error, shows a message to the user, and throws CBaseException.
    [[noreturn]] void SignalSyncronizerCommunicationError(const CBaseException& error);

    IVirtualMemory& GetActiveStore() const;

    IParameters& m_parameters;
    CDTMBase& m_dtm;
    ICommonServices& m_services;

private:
    using MethodIdGetter = std::uint32_t (IParameterAction::*)() const;

    void RunAndReportErrors(const SourceLocation& here, std::uint32_t parameter, std::u16string_view caption,
                            std::u16string_view errorKey, const std::function<void()>& work);
    bool CanBeRead(const CPrimitiveParameter& parameter) const;
    void ExecuteActions(const CTransaction::Items& items, MethodIdGetter getMethodId);
    bool ExecuteAction(std::uint32_t parameter, MethodIdGetter getMethodId);
    void ReadUnitParameters(const CTransaction::Items& items);
    void ReadRelatedParameters(std::uint32_t parameter);

    CCommandSelector m_selector;
    CCommandAssembler m_assembler;
    CCommunicationOptimizer m_optimizer;
    IOperations* m_operations = nullptr; // If null, device methods are skipped.
    bool m_isReadingRelatedParameters = false;
};
