// Implemented by a DTM. Its controls use this interface to show message boxes through the frame application.
#pragma once

#include "fdt/MessageBox.h"
#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IUserInteraction : IDispatch
{
    static constexpr GUID iid = u"784AD341-6D8D-40BE-8D35-60954412B711"_guid;

    virtual HRESULT ShowMessage(FdtMessageType type, BSTR title, BSTR text) = 0;
    virtual HRESULT ShowDialog(FdtMessageType type, BSTR title, BSTR text, FdtMessageButtons buttons,
                               FdtMessageButton defaultButton, FdtPressedButton* answer) = 0;

protected:
    ~IUserInteraction() = default;
};
