// Text that the user cannot edit.
#pragma once

#include "ui/framework/controls/FdtControlBase.h"

// Uses the label text as its whole content, so UpdateFromXml() applies nothing else from the
// element.
class CFdtStaticTextControl final : public CFdtControlBase
{
public:
    CFdtStaticTextControl(int controlId, IApplicationView& view, CUIController* controller);

    void CreateControl() override;
    void SetLabel(std::u16string_view text) override;
    Text GetText() const;
    Text GetTypeName() const override { return u"FdtStaticTextControl"; }
    void UpdateFromXml(const XmlNode& element) override { UpdateLabelFromXml(element); }

private:
    // Null until CreateControl() runs; GetText() then returns an empty text.
    QLabel* m_text = nullptr;
};
