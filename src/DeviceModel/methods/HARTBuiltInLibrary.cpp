#include "DeviceModel/methods/HARTBuiltInLibrary.h"

#include "DeviceModel/methods/MethodExceptions.h"

HARTStatus CHARTBuiltInLibrary::Send(const CCommandIdentifier& command) const
{
    CBuiltInSend send(m_environment, m_masks, command);
    send.Execute();
    return send.GetStatus();
}

void CHARTBuiltInLibrary::SendCommand(const CCommandIdentifier& command) const
try {
    Send(command);
} catch (const CBuiltInAbortException& error) {
    throw CBuiltInAbortException(AbortReason::CommandFailed, error.GetMessage(), error.HasNoResponse());
}

AdditionalDeviceStatus CHARTBuiltInLibrary::GetMoreStatus() const
{
    CBuiltInGetMoreStatus read(m_environment, m_masks);
    read.Execute();
    return read.GetStatus();
}

void CHARTBuiltInLibrary::DisplayResponseStatus(std::uint32_t command, std::uint32_t responseCode)
{
    CBuiltInDisplayResponseStatus page(GetMethodLabelKey(), m_environment.GetCommandAssembler(), command, responseCode);
    RunUIBuiltIn(page);
}
