// A group of check boxes for a bit field. Each check box stands for a single bit.
#pragma once

#include "ui/framework/controls/FdtBitEnumeratedControl.h"

class CFdtBitEnumControl final : public CFdtBitEnumeratedControl
{
public:
    using CFdtBitEnumeratedControl::CFdtBitEnumeratedControl;

    void SetBits(const CBitCollection& bits)
    {
        CBitEnumeratorCollection masks;
        for (const CBit& bit : bits)
            masks.Add({bit.label, {}, bit.GetMask()});
        CFdtBitEnumeratedControl::SetBits(masks);
    }
    Text GetTypeName() const override { return u"FdtBitEnumControl"; }

private:
    bool IsValidMask(std::uint32_t mask) const override { return mask != 0; }
};
