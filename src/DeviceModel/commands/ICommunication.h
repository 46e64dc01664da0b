// Reads parameters from the device and writes them to it. The values are in the calling thread's active store (see
// IParameters).
//
// Functions that send commands wait for the device to respond, so call them only on the command worker thread.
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

    // Has no effect if the parameter is hidden or cannot be read.
    //
    // If the device rejects the command, the parameter becomes unavailable (see CPrimitiveParameter::IsValueAvailable).
    // Any other error is logged, shown to the user, and thrown as CBaseException.
    virtual void ReadParameter(std::uint32_t parameter) = 0;

    // Has no effect if the parameter is hidden or cannot be written. Handles errors like ReadParameter.
    //
    // If `readRelatedAfterwards` is true, also reads the parameters that depend on the new value.
    virtual void WriteParameter(std::uint32_t parameter, bool readRelatedAfterwards) = 0;

    virtual void HandleCommunicationRequest(const ParameterRequest& request) = 0;

    // Call this before an upload or download, while the data set is the active store. Until EndDataSetTransfer is
    // called, values from the device are also stored in `onlineStore`, and incomplete values are ignored.
    virtual void BeginDataSetTransfer(IVirtualMemory& onlineStore) = 0;

    // Returns false if the device rejected a command since BeginDataSetTransfer. Commands that the device does not
    // support do not count.
    virtual bool EndDataSetTransfer() = 0;

    virtual ICommunicationOptimizer& GetCommunicationOptimizer() = 0;

    // Provides the connection to the device. Before this call, no commands are sent.
    virtual void SetBaseLibraryInterfaces(CBaseLibraryInterfaces& deviceAccess) = 0;

    // Sets the object that runs the device methods. If it is null, device methods are skipped.
    virtual void SetOperations(IOperations* methodRunner) = 0;

    // Prevents messages about rejected commands during a shutdown. Pass true before the communication shuts down, and
    // false before it restarts.
    //
    // Passing true is thread-safe. Pass false only while no command is running.
    virtual void SetIsShuttingDown(bool isShuttingDown) = 0;
};
