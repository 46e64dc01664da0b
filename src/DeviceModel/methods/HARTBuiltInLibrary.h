// The built-in functions for methods that communicate with a HART device. Functions that send a command throw
// CBuiltInAbortException if the command fails, or if the response matches an abort mask of the method.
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

    HARTStatus Send(const CCommandIdentifier& command) const;
    void SendCommand(const CCommandIdentifier& command) const; // All exceptions have the reason ExchangeFailed.
    AdditionalStatus GetMoreStatus() const;
    void DisplayResponseStatus(std::uint32_t command, std::uint32_t responseCode); // Waits until the user confirms.

private:
    const CHARTMethodEnvironment& m_environment;
    const CHARTBuiltInMasks& m_masks;
};
