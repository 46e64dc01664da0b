// Reads and writes parameters by the commands that carry them, and runs the methods that belong to each of these
// parameters around it. How a command gets to the device and back is left to the protocol.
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
    void ReadCompanions(std::uint32_t parameter) override;

    void NotifyParameterRead(std::uint32_t parameter) { m_optimizer.RemoveParameter(parameter); } // It has arrived.

protected:
    // A store must be selected before the first call.
    CCommunicationService(IParameters& parameters, CDTMBase& dtm, ICommonServices& services, bool swapsEnumerations);

    // The methods around the exchange of a command, for each of its parameters. The first one that fails ends it with
    // CBaseException. Before a read come the parameters that hold the units of those that it brings.
    void ExecutePossiblePreReadActions(const CCommandIdentifier& identifier);
    void ExecutePostReadActions(const CCommandIdentifier& identifier);
    void ExecutePreWriteActions(const CCommandIdentifier& identifier);
    void ExecutePostWriteActions(const CCommandIdentifier& identifier);

    // For an exchange without an answer: tells the log and the user, and throws.
    [[noreturn]] void SignalSyncronizerCommunicationError(const CBaseException& error);

    IVirtualMemory& Store() const; // The active one.

    IParameters& m_parameters;
    CDTMBase& m_dtm;
    ICommonServices& m_services;

private:
    using Action = std::uint32_t (IParameterAction::*)() const;

    void Attempt(const SourceLocation& here, std::uint32_t parameter, std::u16string_view caption,
                 std::u16string_view errorKey, const std::function<void()>& work);
    bool CanBeRead(const CPrimitiveParameter& parameter) const;
    void ExecuteActions(const CTransaction::Items& items, Action action);
    bool ExecuteAction(std::uint32_t parameter, Action action);
    void ReadUnitParameters(const CTransaction::Items& items);
    void ReadRelatedParameters(std::uint32_t parameter);

    CCommandSelector m_selector;
    CCommandAssembler m_assembler;
    CCommunicationOptimizer m_optimizer;
    IOperations* m_operations = nullptr; // Null until there are methods: then none runs.
    bool m_isReadingRelated = false;
};
