// Transfers values between the device and the active parameter store (see IParameters). Functions that wait for the
// device must run on the command worker thread.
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

    // Has no effect if the parameter is hidden or cannot be read. Throws CBaseException on errors, but not if the
    // device rejects the command.
    virtual void ReadParameter(std::uint32_t parameter) = 0;

    // Has no effect if the parameter cannot be written, and handles errors like ReadParameter. If
    // `readRelatedAfterwards` is true, then also reads the parameters that depend on the new value.
    virtual void WriteParameter(std::uint32_t parameter, bool readRelatedAfterwards) = 0;

    virtual void HandleCommunicationRequest(const ParameterRequest& request) = 0;

    // Select the data set as the active store, then call this to start an upload or download. Until EndDataSetTransfer
    // is called, values from the device also go into `onlineStore`.
    virtual void BeginDataSetTransfer(IVirtualMemory& onlineStore) = 0;

    // Returns false if the device has rejected a command since the call to BeginDataSetTransfer. Commands that the
    // device does not support do not count as rejected.
    virtual bool EndDataSetTransfer() = 0;

    virtual ICommunicationOptimizer& GetCommunicationOptimizer() = 0;

    // Sets the connection to the device. No commands are sent before this is called.
    virtual void SetBaseLibraryInterfaces(CBaseLibraryInterfaces& deviceAccess) = 0;

    // Sets the object that runs the device methods. If it is null, device methods are skipped.
    virtual void SetOperations(IOperations* methodRunner) = 0;

    // Pass true to hide messages about rejected commands while the DTM shuts down. Thread-safe, but do not pass false
    // while a command is running.
    virtual void SetIsShuttingDown(bool isShuttingDown) = 0;
};
