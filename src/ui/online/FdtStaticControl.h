// A heading on a green bar.
#pragma once

#include "ui/framework/controls/FdtControlBase.h"

class CGradientStaticT;

class CFdtStaticControl final : public CFdtControlBase
{
public:
    CFdtStaticControl(int controlId, IApplicationView& view, CUIController* controller);

    void CreateControl() override;
    void SetLabel(std::u16string_view text) override;
    Text GetTypeName() const override { return u"FdtStaticControl"; }

private:
    void SetInputEnabled(bool enabled) override;

    // Null until CreateControl(). The bar is a child widget of this control, so Qt deletes it
    // together with the control; don't delete it here.
    CGradientStaticT* m_bar = nullptr;
};
