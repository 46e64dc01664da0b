// A button that sends a CCommandEvent. The button's tag identifies the command.
#pragma once

#include "ui/framework/controls/FdtControlBase.h"

class QPushButton;

class CFdtButtonControl final : public CFdtControlBase
{
public:
    CFdtButtonControl(int controlId, IApplicationView& view, CUIController* controller);

    void CreateControl() override;
    void SetLabel(std::u16string_view text) override;
    Text GetTypeName() const override { return u"FdtButtonControl"; }
    void UpdateFromXml(const XmlNode& element) override;

private:
    void SetInputEnabled(bool enabled) override;
    void OnClicked();

    QPushButton* m_button = nullptr;
};
