// Reads values from the device into a parameter store, and writes values from the store to the device. The calling
// thread selects the store (see IParameters). Call functions that wait for the device only on the command worker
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

    // Does nothing if the parameter is hidden or cannot be read. Throws CBaseException if the communication fails, but
    // not if the device rejects the command.
    virtual void ReadParameter(std::uint32_t parameter) = 0;

    // Has no effect if the parameter cannot be written, and handles errors like ReadParameter. If
    // `readRelatedAfterwards` is true, then also reads the parameters that depend on the new value.
    virtual void WriteParameter(std::uint32_t parameter, bool readRelatedAfterwards) = 0;

    virtual void HandleCommunicationRequest(const ParameterRequest& request) = 0;

    // Call this before an upload or download, but after you have selected the offline store (see IParameters). Until
    // you call EndDataSetTransfer(), values from the device are stored in the offline store and in `onlineStore`.
    virtual void BeginDataSetTransfer(IVirtualMemory& onlineStore) = 0;

    // Returns false if the device has rejected a command since BeginDataSetTransfer(). Ignores commands that the device
    // does not support.
    virtual bool EndDataSetTransfer() = 0;

    virtual ICommunicationOptimizer& GetCommunicationOptimizer() = 0;

    // Sets the connection to the device. No commands are sent before this is called.
    virtual void SetBaseLibraryInterfaces(CBaseLibraryInterfaces& deviceAccess) = 0;

    // Sets the object that runs the device methods. If it is null, device methods are skipped.
    virtual void SetOperations(IOperations* methodRunner) = 0;

    // Pass true when the communication starts to shut down, to hide messages about rejected commands. Passing true is
    // thread-safe. Pass false only while no command is running.
    virtual void SetIsShuttingDown(bool isShuttingDown) = 0;
};
