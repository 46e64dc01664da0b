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

    // These functions throw CBuiltInAbortException if the command fails or an abort mask matches (see
    // CHARTBuiltInMasks).
    HARTStatus Send(const CCommandIdentifier& command) const;
    void SendCommand(const CCommandIdentifier& command) const; // The AbortReason is always CommandFailed.
    AdditionalDeviceStatus GetMoreStatus() const;

    void DisplayResponseStatus(std::uint32_t command, std::uint32_t responseCode); // Waits until the user clicks OK.

private:
    const CHARTMethodEnvironment& m_environment;
    const CHARTBuiltInMasks& m_masks;
};
