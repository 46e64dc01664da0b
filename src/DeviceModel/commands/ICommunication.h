// Reads and writes the parameters of the active store in the device. Callers take turns: it runs on one thread at a
// time, the command worker, and waits there for the device.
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

    // A failure is logged, shown to the user and thrown as CBaseException. A parameter that is hidden, or that its
    // handling leaves out, is none.
    virtual void ReadParameter(std::uint32_t parameter) = 0;
    virtual void WriteParameter(std::uint32_t parameter, bool readRelated) = 0; // And what depends on it.
    virtual void HandleCommunicationRequest(const ParameterRequest& request) = 0;

    // Around a transfer, for which the data set is active. Until its end all answers reach the online store, too, and a
    // value that one does not hold whole stays as it was. The end tells whether the device has refused no command; one
    // that its model does not know is not refused.
    virtual void BeginTransfer(IVirtualMemory& onlineStore) = 0;
    virtual bool EndTransfer() = 0;

    virtual ICommunicationOptimizer& GetCommunicationOptimizer() = 0;

    virtual void SetBaseLibraryInterfaces(CBaseLibraryInterfaces& interfaces) = 0; // Without a device nothing is sent.
    virtual void SetOperations(IOperations* operations) = 0; // Run the methods around reading and writing.

    // While the communication is being ended no message box opens: what fails then does not matter to the user. Any
    // thread. False: another one begins, and no command runs yet.
    virtual void SetIsEnding(bool isEnding) = 0;
};
