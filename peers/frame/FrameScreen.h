// Where a frame shows the user interfaces of its DTMs, and asks the user. A frame without one gives a question the
// answer that it proposes, and its controls have no window.
#pragma once

#include "fdt/IDtmActiveXControl.h"

#include "platform/ComPtr.h"
#include "platform/Xml.h"

class FrameScreen
{
public:
    // A control with a place on the screen, for a function of that DTM. Throws if it cannot be created.
    virtual ComPtr<IDtmActiveXControl> CreateControl(const Text& systemTag, const Text& progId,
                                                     const Text& invokeId) = 0;
    virtual void RemoveControl(const Text& invokeId) = 0; // It is closed, or did not open.

    // An FDTUserMessage element. Answers the button that the user has pressed, such as "buttonOk".
    virtual Text Ask(const Text& systemTag, const XmlNode& question) = 0;

protected:
    ~FrameScreen() = default;
};
