// Functions that device methods call to send HART commands.
#pragma once

#include "DeviceModel/methods/BuiltInCommands.h"
#include "DeviceModel/methods/BuiltInLibraryBase.h"
#include "DeviceModel/methods/HARTBuiltInMasks.h"
#include "DeviceModel/methods/MethodEnvironment.h"

class CHARTBuiltInLibrary final : public CBuiltInLibraryBase
{
public:
    CHARTBuiltInLibrary(const CHARTMethodEnvironment& environment, const CHARTBuiltInMasks& masks)
        : CBuiltInLibraryBase(environment),
          m_environment(environment),
          m_masks(masks)
    {
    }

    // These functions throw CBuiltInAbortException if the command fails, or if the device reports a status that ends
    // the device method (see CHARTBuiltInMasks). If SendCommand() throws, the AbortReason is always CommandFailed.
    HARTStatus Send(const CCommandIdentifier& command) const;
    void SendCommand(const CCommandIdentifier& command) const;
    AdditionalDeviceStatus GetMoreStatus() const;

    void DisplayResponseStatus(std::uint32_t command, std::uint32_t responseCode); // Waits until the user clicks OK.

private:
    const CHARTMethodEnvironment& m_environment;
    const CHARTBuiltInMasks& m_masks;
};
