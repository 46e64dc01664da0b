// A control for an IPv4 address, with a text field for each of the four numbers.
#pragma once

#include "ui/framework/controls/FdtControlBase.h"

class CFdtIPAddressControl final : public CFdtControlBase
{
public:
    CFdtIPAddressControl(int controlId, IApplicationView& view, CUIController* controller, bool hasStateToolTips);

    void CreateControl() override;
    Text GetTypeName() const override { return u"FdtIPAddressControl"; }
    void UpdateFromXml(const XmlNode& element) override;

    Text GetAddressText() const;                      // Empty fields count as 0.
    void SetAddressText(std::u16string_view address); // Shows 0.0.0.0 if `address` is invalid.

private:
    class AddressInput;

    void SetInputEnabled(bool enabled) override;
    void CommitValue(); // Called when the user presses Enter or leaves the control.

    AddressInput* m_addressInput = nullptr;

    // The address that was last read from the device or sent by this control.
    Text m_addressInDevice = u"0.0.0.0";

    // Used to detect that the user has undone an edit.
    Text m_addressBeforeEdit = m_addressInDevice;
};
