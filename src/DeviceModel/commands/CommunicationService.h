// Reads and writes parameters, and runs the device methods attached to them (see IParameterAction). Derived classes
// send the commands.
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
    void WriteParameter(std::uint32_t parameter, bool readRelatedAfterwards) override;
    void HandleCommunicationRequest(const ParameterRequest& request) override;
    ICommunicationOptimizer& GetCommunicationOptimizer() override { return m_optimizer; }
    void SetOperations(IOperations* methodRunner) override { m_methodRunner = methodRunner; }

    CCommandAssembler& GetCommandAssembler() override { return m_assembler; }
    CCommandSelector& GetCommandSelector() override { return m_selector; }
    void ReadParametersOfWriteCommand(std::uint32_t parameter) override;

    // Tells the optimizer that the parameter's value has arrived, so that the parameter can be requested again.
    void NotifyParameterRead(std::uint32_t parameter) { m_optimizer.RemoveParameter(parameter); }

protected:
    // Select a parameter store with IParameters::SelectVirtualMemory before you use this object.
    CCommunicationService(IParameters& parameters, CDTMBase& dtm, ICommonServices& services,
                          bool hasBigEndianEnumerations);

    // These functions run the device methods that are attached to the command's parameters (see IParameterAction). They
    // throw CBaseException on failure.
    void ExecutePossiblePreReadActions(const CCommandIdentifier& identifier); // Also reads the parameters' units.
    void ExecutePostReadActions(const CCommandIdentifier& identifier);
    void ExecutePreWriteActions(const CCommandIdentifier& identifier);
    void ExecutePostWriteActions(const CCommandIdentifier& identifier);

    // Logs the error, shows a message to the user, and throws CBaseException.
    [[noreturn]] void SignalSyncronizerCommunicationError(const CBaseException& error);

    IVirtualMemory& GetActiveStore() const;

    IParameters& m_parameters;
    CDTMBase& m_dtm;
    ICommonServices& m_services;

private:
    using MethodIdGetter = std::uint32_t (IParameterAction::*)() const;

    void RunAndReportErrors(const SourceLocation& here, std::uint32_t parameter, std::u16string_view logCaption,
                            std::u16string_view errorKey, const std::function<void()>& work);
    bool CanBeRead(const CPrimitiveParameter& parameter) const;
    void ExecuteActions(const CTransaction::Items& items, MethodIdGetter getMethodId);
    bool TryExecuteAction(std::uint32_t parameter, MethodIdGetter getMethodId);
    void ReadUnitParameters(const CTransaction::Items& items);
    void ReadRelatedParameters(std::uint32_t parameter);

    CCommandSelector m_selector;
    CCommandAssembler m_assembler;
    CCommunicationOptimizer m_optimizer;
    IOperations* m_methodRunner = nullptr; // If null, device methods are skipped.
    bool m_isReadingRelatedParameters = false;
};
