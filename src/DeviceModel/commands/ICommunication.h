// Transfers values between the active parameter store (see IParameters) and the device.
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

    // Call these functions only on the command worker thread. They throw CBaseException if the communication fails. If
    // the device rejects the command, they return normally. They skip parameters that are hidden, or that cannot be
    // read or written.
    virtual void ReadParameter(std::uint32_t parameter) = 0;
    virtual void WriteParameter(std::uint32_t parameter, bool readRelatedAfterwards) = 0;
    virtual void HandleCommunicationRequest(const ParameterRequest& request) = 0;

    // Select the offline store before you call BeginDataSetTransfer(). Until EndDataSetTransfer(), values from the
    // device are stored in both the offline store and `onlineStore`.
    virtual void BeginDataSetTransfer(IVirtualMemory& onlineStore) = 0;

    // Returns false if the device rejected a command during the transfer. A command that the device does not support is
    // not treated as rejected.
    virtual bool EndDataSetTransfer() = 0;

    virtual ICommunicationOptimizer& GetCommunicationOptimizer() = 0;

    // No commands are sent before this is called.
    virtual void SetBaseLibraryInterfaces(CBaseLibraryInterfaces& deviceAccess) = 0;

    virtual void SetOperations(IOperations* methodRunner) = 0;

    // Hides messages about rejected commands while `isShuttingDown` is true. Thread-safe, but do not pass false while a
    // command is running.
    virtual void SetIsShuttingDown(bool isShuttingDown) = 0;
};
