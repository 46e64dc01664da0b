// Simulates a device in which every parameter has the value 9.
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

// Parameters 2 and 3 share a read command. Every other parameter has its own.
class OptimizerStandIn final : public ICommunicationOptimizer
{
public:
    void RemoveParameter(std::uint32_t parameter) override { pendingParameters.erase(parameter); }
    void AddParameter(std::uint32_t parameter) override { pendingParameters.insert(parameter); }
    bool IsReadNeeded(std::uint32_t parameter) override
    {
        if (parameter == 2) pendingParameters.insert(3);
        return pendingParameters.insert(parameter).second;
    }
    void Clear() override { pendingParameters.clear(); }
    void ForgetReadCommand(std::uint32_t parameter) override { pendingParameters.erase(parameter); }
    std::set<std::uint32_t> GetParametersOfReadCommand(std::uint32_t parameter) const override
    {
        return parameter == 2 ? std::set{2u, 3u} : std::set{parameter};
    }

    std::set<std::uint32_t> pendingParameters;
};

class SimulatedDevice final : public ICommunication, public IHARTCommunication, public IIdentificationService
{
public:
    explicit SimulatedDevice(CParameters& parameters) : m_parameters(parameters) {}

    // Returns the requests since the last call, for example "read 1 write 2 =7 execute 48 ".
    std::string TakeRequests() { return std::exchange(m_requests, {}); }

    bool isExpectedDeviceType = true;
    OptimizerStandIn optimizer;
    std::uint32_t unansweredId = 0;                   // Requests for the parameter or command with this id fail.
    std::function<void(std::uint32_t)> onReadRequest; // Called with the parameter id before the device responds.

    bool IsExpectedDeviceTypeConnected() override { return isExpectedDeviceType; }

    void ReadParameter(std::uint32_t parameter) override
    {
        RecordRequest("read", parameter);
        if (onReadRequest) onReadRequest(parameter);
        m_parameters.WriteParameterData(parameter, std::vector<std::uint8_t>{9});
    }
    void WriteParameter(std::uint32_t parameter, bool) override
    {
        RecordRequest("write", parameter);
        m_requests += "=" + std::to_string(m_parameters.GetPrimitiveParameter(parameter).GetData().front()) + " ";
    }
    HARTStatus ExecuteCommand(const CCommandIdentifier& identifier) override
    {
        RecordRequest("execute", identifier.command);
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
    void RecordRequest(const std::string& request, std::uint32_t id)
    {
        m_requests += request + " " + std::to_string(id) + " ";
        if (id == unansweredId) throw std::runtime_error("no answer");
    }

    CParameters& m_parameters;
    std::string m_requests;
};
