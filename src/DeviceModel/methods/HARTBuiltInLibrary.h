// The built-in functions of a method that talks to a HART device. Commands throw CBuiltInAbortException when they do
// not do their work, or when the masks of the method say so.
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
    void SendCommand(const CCommandIdentifier& command) const; // Each failure has the reason ExchangeFailed.
    AdditionalStatus GetMoreStatus() const;
    void DisplayResponseStatus(std::uint32_t command, std::uint32_t responseCode); // A page.

private:
    const CHARTMethodEnvironment& m_environment;
    const CHARTBuiltInMasks& m_masks;
};
