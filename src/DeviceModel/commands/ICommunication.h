// Exchanges the parameters of the active store with the device. Functions that send commands block until the device
// responds. They must be called on the command worker.
#pragma once

#include <cstdint>

class CBaseLibraryInterfaces;
class ICommunicationOptimizer;
class IOperations;
class IVirtualMemory;
struct ParameterRequest;

class ICommunication
{
public:
    virtual ~ICommunication() = default;

    // Exchange the parameter's value with the device. If this fails, log the error, show it to the user, and throw
    // CBaseException. No-op if the parameter is hidden or if its handling does not allow the operation. ReadParameter
    // is also a no-op if no command reads the parameter.
    //
    // If `readRelated` is true, WriteParameter also reads the parameters that depend on the written parameter.
    virtual void ReadParameter(std::uint32_t parameter) = 0;
    virtual void WriteParameter(std::uint32_t parameter, bool readRelated) = 0;
    virtual void HandleCommunicationRequest(const ParameterRequest& request) = 0;

    // BeginTransfer must be called before an upload or a download, and EndTransfer afterwards. The data set must be the
    // active store. During the transfer, values from the device are also stored in `onlineStore`, and incomplete values
    // are ignored.
    //
    // EndTransfer returns false if the device has rejected a command during the transfer. Commands that the device does
    // not support do not count as rejected.
    virtual void BeginTransfer(IVirtualMemory& onlineStore) = 0;
    virtual bool EndTransfer() = 0;

    virtual ICommunicationOptimizer& GetCommunicationOptimizer() = 0;

    // `interfaces` provides the connection to the device.
    virtual void SetBaseLibraryInterfaces(CBaseLibraryInterfaces& interfaces) = 0;

    // `operations` runs the device methods that belong to parameters. If it is null, no methods are run.
    virtual void SetOperations(IOperations* operations) = 0;

    // Must be called with true when the communication starts to shut down, and with false before the next communication
    // starts. During the shutdown, the user is not notified of rejected commands. Thread-safe, but no command may be
    // running during a call with false.
    virtual void SetIsShuttingDown(bool isShuttingDown) = 0;
};
