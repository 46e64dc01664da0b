// A device that returns the value 9 for every parameter. It writes the value to the active store and records all
// requests.
#pragma once

#include "DeviceModel/commands/CommandIdentifier.h"
#include "DeviceModel/commands/CommunicationOptimizer.h"
#include "DeviceModel/commands/ICommunication.h"
#include "DeviceModel/commands/IHARTCommunication.h"
#include "DeviceModel/commands/IIdentificationService.h"
#include "DeviceModel/parameters/Parameters.h"

#include <functional>
#include <string>
#include <utility>

// Every parameter has its own read command, except parameter 3, which is read together with parameter 2.
class SmallOptimizer final : public ICommunicationOptimizer
{
public:
    void RemoveParameter(std::uint32_t parameter) override { marks.erase(parameter); }
    void AddParameter(std::uint32_t parameter) override { marks.insert(parameter); }
    // Returns true if the parameter has no mark yet, and marks it. Parameter 2 also marks
    // parameter 3, so after a query for 2 a query for 3 returns false. In the order 3, 2 both
    // queries return true.
    bool IsReadNeeded(std::uint32_t parameter) override
    {
        if (parameter == 2) marks.insert(3);
        return marks.insert(parameter).second;
    }
    void Clear() override { marks.clear(); }
    void ForgetReadCommand(std::uint32_t parameter) override { marks.erase(parameter); }
    std::set<std::uint32_t> GetParametersOfReadCommand(std::uint32_t parameter) const override
    {
        return parameter == 2 ? std::set{2u, 3u} : std::set{parameter};
    }

    // The parameters whose read command counts as already sent. Erasing a mark makes the next
    // IsReadNeeded return true again.
    std::set<std::uint32_t> marks;
};

// Plays the device and its identification service in one object. Requests pass through Note, which
// records them before it may throw, so a failed request also appears in the record.
class TransferDevice final : public ICommunication, public IHARTCommunication, public IIdentificationService
{
public:
    explicit TransferDevice(CParameters& parameters) : m_parameters(parameters) {}

    // Returns the requests since the last call and clears the record.
    std::string Take() { return std::exchange(m_calls, {}); }

    bool isExpected = true;
    SmallOptimizer optimizer;
    std::uint32_t silentTo = 0;                // No response for this parameter or command.
    std::function<void(std::uint32_t)> onRead; // Called before the device responds.

    bool IsExpectedDeviceTypeConnected() override { return isExpected; }

    // The order matters: a request without a response neither calls `onRead` nor changes the
    // store, and `onRead` still sees the old value.
    void ReadParameter(std::uint32_t parameter) override
    {
        Note("read", parameter);
        if (onRead) onRead(parameter);
        m_parameters.WriteParameterData(parameter, std::vector<std::uint8_t>{9});
    }
    // Records the first byte of the value in the active store, for example "write 2 =7 ". Without
    // a response, only "write 2 " is recorded.
    void WriteParameter(std::uint32_t parameter, bool) override
    {
        Note("write", parameter);
        m_calls += "=" + std::to_string(m_parameters.GetPrimitiveParameter(parameter).GetData().front()) + " ";
    }
    HARTStatus ExecuteCommand(const CCommandIdentifier& identifier) override
    {
        Note("execute", identifier.command);
        return {};
    }

    void HandleCommunicationRequest(const ParameterRequest&) override {}
    void BeginDataSetTransfer(IVirtualMemory&) override {}
    bool EndDataSetTransfer() override { return true; }
    ICommunicationOptimizer& GetCommunicationOptimizer() override { return optimizer; }
    void SetBaseLibraryInterfaces(CBaseLibraryInterfaces&) override {}
    void SetOperations(IOperations*) override {}
    void SetIsShuttingDown(bool) override {}
    void SuppressResponseCodeAnalysis(bool) override {}
    Text ExecuteCommandData(const CCommandIdentifier&, HARTStatus&) override { return {}; }

private:
    // The same ID is compared for parameters and commands, so `silentTo` also stops a command with
    // that number.
    void Note(const std::string& call, std::uint32_t id)
    {
        m_calls += call + " " + std::to_string(id) + " ";
        if (id == silentTo) throw std::runtime_error("no answer");
    }

    CParameters& m_parameters;
    std::string m_calls;
};
