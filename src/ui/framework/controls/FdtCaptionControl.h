// A heading in a view, with a horizontal line to the right of the text.
#pragma once

#include "ui/framework/controls/FdtControlBase.h"

class QFrame;

class CFdtCaptionControl final : public CFdtControlBase
{
public:
    CFdtCaptionControl(int controlId, IApplicationView& view, CUIController* controller);

    void CreateControl() override;
    void SetLabel(std::u16string_view text) override;
    Text GetTypeName() const override { return u"FdtCaptionControl"; }
    void UpdateFromXml(const XmlNode& element) override { UpdateLabelFromXml(element); }

private:
    QLabel* m_text = nullptr;
    QFrame* m_separator = nullptr;
};
