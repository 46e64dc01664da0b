// Reads and writes parameters. Selects the command for a parameter, and runs the device methods that the parameters of
// this command require before and after it. Derived classes implement the communication with the device.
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
    void SetOperations(IOperations* operations) override { m_operations = operations; }

    CCommandAssembler& GetCommandAssembler() override { return m_assembler; }
    CCommandSelector& GetCommandSelector() override { return m_selector; }
    void ReadParametersOfWriteCommand(std::uint32_t parameter) override;

    // Must be called when the device has sent a parameter. Otherwise m_optimizer assumes that the parameter is still
    // being read, and the next request for it is ignored.
    void NotifyParameterRead(std::uint32_t parameter) { m_optimizer.RemoveParameter(parameter); }

protected:
    // The caller must select an active store (see IParameters) before it calls any other function.
    CCommunicationService(IParameters& parameters, CDTMBase& dtm, ICommonServices& services,
                          bool hasBigEndianEnumerations);

    // Run the device methods that the parameters of a command require before or after it is sent. Throw CBaseException
    // if a method fails. ExecutePossiblePreReadActions also reads the units of the parameters, if they are stored in
    // other parameters.
    void ExecutePossiblePreReadActions(const CCommandIdentifier& identifier);
    void ExecutePostReadActions(const CCommandIdentifier& identifier);
    void ExecutePreWriteActions(const CCommandIdentifier& identifier);
    void ExecutePostWriteActions(const CCommandIdentifier& identifier);

    // Must be called if the communication with the device has failed. Logs the error, shows a message to the user, and
    // throws CBaseException.
    [[noreturn]] void SignalSyncronizerCommunicationError(const CBaseException& error);

    IVirtualMemory& GetActiveStore() const;

    IParameters& m_parameters;
    CDTMBase& m_dtm;
    ICommonServices& m_services;

private:
    using ActionGetter = std::uint32_t (IParameterAction::*)() const;

    void RunAndReportErrors(const SourceLocation& here, std::uint32_t parameter, std::u16string_view caption,
                            std::u16string_view errorKey, const std::function<void()>& work);
    bool CanBeRead(const CPrimitiveParameter& parameter) const;
    void ExecuteActions(const CTransaction::Items& items, ActionGetter action);
    bool ExecuteAction(std::uint32_t parameter, ActionGetter action);
    void ReadUnitParameters(const CTransaction::Items& items);
    void ReadRelatedParameters(std::uint32_t parameter);

    CCommandSelector m_selector;
    CCommandAssembler m_assembler;
    CCommunicationOptimizer m_optimizer;
    IOperations* m_operations = nullptr; // Runs the device methods. If null, none are run.
    bool m_isReadingRelatedParameters = false;
};
