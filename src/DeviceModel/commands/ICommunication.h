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

    // Like ReadParameter, but for writing. `readRelatedAfterwards` refreshes the parameters that depend on the new
    // value.
    virtual void WriteParameter(std::uint32_t parameter, bool readRelatedAfterwards) = 0;

    virtual void HandleCommunicationRequest(const ParameterRequest& request) = 0;

    // Call this at the start of an upload or download, after selecting the data set as the active store. Until
    // EndDataSetTransfer, values from the device are stored both in the data set and in `onlineStore`.
    virtual void BeginDataSetTransfer(IVirtualMemory& onlineStore) = 0;

    // Returns false if the device has rejected a command since BeginDataSetTransfer. Unsupported commands are ignored.
    virtual bool EndDataSetTransfer() = 0;

    virtual ICommunicationOptimizer& GetCommunicationOptimizer() = 0;

    // Sets the connection to the device. No commands are sent before this is called.
    virtual void SetBaseLibraryInterfaces(CBaseLibraryInterfaces& deviceAccess) = 0;

    // Sets the object that runs the device methods. If it is null, device methods are skipped.
    virtual void SetOperations(IOperations* methodRunner) = 0;

    // While the DTM shuts down, hides messages about rejected commands. Pass true from any thread, but pass false only
    // when no command is running.
    virtual void SetIsShuttingDown(bool isShuttingDown) = 0;
};
