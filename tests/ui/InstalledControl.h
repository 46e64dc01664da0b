// A test fixture that installs the multiplexer DTM and opens its user interfaces. GoOnline() connects the DTM to a
// simulated multiplexer.
#pragma once

#include "platform/Numbers.h"
#include "tests/core/InstalledDtm.h"
#include "tests/ui/WindowTest.h"

class InstalledControl : private QtProgram, public InstalledDtm, public TestFrame
{
protected:
    InstalledControl() : InstalledDtm(false) {}

    // Opens a user interface with the id "window 1". To close it, pass this id to frame->CloseControl().
    ComPtr<IUnknown> OpenWindow(std::u16string_view progId, int functionId)
    {
        const ComPtr<IUnknown> control = ClassRegistry::Create(progId);
        Embed(control.As<IControlWindow>());
        Show();
        const Text functionCall = u"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml' "
                                  u"xmlns:func='x-schema:DTMFunctionsSchema.xml'><FDTFunctionCall func:functionId='" +
                                  NumberToText(functionId) + u"'/></FDT>";
        frame->OpenControl(u"T1", control.As<IDtmActiveXControl>(), u"window 1", functionCall);
        return control;
    }

    const QtLoopBridge loop;
};
