// Frame applications that support FDT 1.2.1 call Environment2() on this interface instead of IDtm::Environment().
#pragma once

#include "fdt/IFdtContainer.h"

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IDtm2 : IDispatch
{
    static constexpr GUID iid = u"51E1F44B-D6A1-423D-B11F-AD38EDE78047"_guid;

    virtual HRESULT Environment2(BSTR systemTag, IFdtContainer* container, BSTR fdtVersion, VARIANT_BOOL* result) = 0;
    virtual HRESULT SetSystemGuiLabel(BSTR label, VARIANT_BOOL* result) = 0;

protected:
    ~IDtm2() = default;
};
