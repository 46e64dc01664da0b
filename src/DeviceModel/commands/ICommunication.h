// Transfers parameters between the device and the active store (see IParameters). Functions that send commands wait for
// the device to respond, so call them only on the command worker thread.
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

    // ReadParameter and WriteParameter do nothing if the parameter is hidden, or if its ParameterAccess does not
    // allow the operation. ReadParameter also does nothing if no command reads the parameter.
    //
    // If the device rejects the command, the parameter becomes unavailable (see CPrimitiveParameter::IsValueAvailable).
    // All other errors are logged, shown to the user, and thrown as CBaseException.
    //
    // If `readRelated` is true, WriteParameter then reads the parameters that depend on the written parameter.
    virtual void ReadParameter(std::uint32_t parameter) = 0;
    virtual void WriteParameter(std::uint32_t parameter, bool readRelated) = 0;

    virtual void HandleCommunicationRequest(const ParameterRequest& request) = 0;

    // Call these functions before and after an upload or download, while the data set is the active store. Between the
    // two calls, values from the device are also stored in `onlineStore`, and incomplete values are ignored.
    //
    // EndDataSetTransfer returns false if the device rejected a command since BeginDataSetTransfer. Commands that the
    // device does not support do not count.
    virtual void BeginDataSetTransfer(IVirtualMemory& onlineStore) = 0;
    virtual bool EndDataSetTransfer() = 0;

    virtual ICommunicationOptimizer& GetCommunicationOptimizer() = 0;

    // Provides the connection to the device. Until then, no commands are sent.
    virtual void SetBaseLibraryInterfaces(CBaseLibraryInterfaces& deviceAccess) = 0;

    // Sets the object that runs the device methods. If it is null, device methods are skipped.
    virtual void SetOperations(IOperations* methodRunner) = 0;

    // Pass true before the communication shuts down, and false before it restarts. In between, the user sees no
    // messages about rejected commands.
    //
    // Passing true is thread-safe. Pass false only while no command is running.
    virtual void SetIsShuttingDown(bool isShuttingDown) = 0;
};
