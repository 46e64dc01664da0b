// Reads parameters from the device into the active store (see IParameters), and writes them from this store to the
// device. Functions that send commands wait for the device's response, so they must be called on the command worker
// thread.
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

    // Read the parameter from the device, or write it to the device. If this fails, log the error, show it to the user,
    // and throw CBaseException. If the device rejects the command, do not throw, but mark the parameter as unavailable
    // (see CPrimitiveParameter::IsValueAvailable).
    //
    // Have no effect if the parameter is hidden, or if its handling does not allow the operation. ReadParameter also
    // has no effect if no command reads the parameter.
    //
    // If `readRelated` is true, WriteParameter also reads the parameters that depend on the written parameter.
    virtual void ReadParameter(std::uint32_t parameter) = 0;
    virtual void WriteParameter(std::uint32_t parameter, bool readRelated) = 0;
    virtual void HandleCommunicationRequest(const ParameterRequest& request) = 0;

    // BeginDataSetTransfer must be called before an upload or download, and EndDataSetTransfer after it. The data set
    // must be the active store. Until EndDataSetTransfer is called, values from the device are also stored in
    // `onlineStore`, and incomplete values are ignored.
    //
    // EndDataSetTransfer returns false if the device has rejected a command since BeginDataSetTransfer. Commands that
    // the device does not know are not counted.
    virtual void BeginDataSetTransfer(IVirtualMemory& onlineStore) = 0;
    virtual bool EndDataSetTransfer() = 0;

    virtual ICommunicationOptimizer& GetCommunicationOptimizer() = 0;

    // `interfaces` provides the connection to the device.
    virtual void SetBaseLibraryInterfaces(CBaseLibraryInterfaces& interfaces) = 0;

    // `operations` runs the device methods. If it is null, no device methods are run.
    virtual void SetOperations(IOperations* operations) = 0;

    // Must be called with true when the communication starts to shut down, and with false before it is started again.
    // During the shutdown, the user sees no messages about rejected commands. Thread-safe, but must not be called with
    // false while a command is running.
    virtual void SetIsShuttingDown(bool isShuttingDown) = 0;
};
