// An IPv4 address, entered as four numbers. It is sent when the focus leaves all of them, or Enter goes down, if the
// user has changed it.
#pragma once

#include "ui/framework/controls/FdtControlBase.h"

class CFdtIPAddressControl final : public CFdtControlBase
{
public:
    CFdtIPAddressControl(int controlId, IApplicationView& view, CUIController* controller, bool hasStateToolTips);

    void CreateControl() override;
    Text GetTypeName() const override { return u"FdtIPAddressControl"; }
    void UpdateFromXml(const XmlNode& element) override;

    Text GetAddressText() const;                      // A number that is missing counts as 0.
    void SetAddressText(std::u16string_view address); // What is no address becomes 0.0.0.0.

private:
    class Address;

    void SetInputEnabled(bool enabled) override;
    void CommitValue();

    Address* m_address = nullptr;
    Text m_lastValue = u"0.0.0.0"; // From the device, or sent to it.
    Text m_shown = m_lastValue;    // The one that the user has found here.
};
