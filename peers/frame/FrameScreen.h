// The interface through which the simulated frame shows the user interfaces of DTMs and asks the user questions.
#pragma once

#include "fdt/IDtmActiveXControl.h"

#include "platform/ComPtr.h"
#include "platform/Xml.h"

class FrameScreen
{
public:
    // Creates a control and adds it to the screen. Throws if the control cannot be created.
    virtual ComPtr<IDtmActiveXControl> CreateControl(const Text& systemTag, const Text& progId,
                                                     const Text& invokeId) = 0;

    // Called after the control was closed or failed to open.
    virtual void RemoveControl(const Text& invokeId) = 0;

    // `question` is an FDTUserMessage element. Returns the name of the button that the user clicked, such as
    // "buttonOk".
    virtual Text AskUser(const Text& systemTag, const XmlNode& question) = 0;

protected:
    ~FrameScreen() = default;
};
