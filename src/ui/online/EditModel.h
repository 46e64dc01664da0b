// Shows the parameters of the device, and writes what the user changes.
#pragma once

#include "fdt/IParameterAccess.h"
#include "ui/framework/EditModelBase.h"
#include "ui/framework/views/ICustomFdtControlFactory.h"

class CEditModel final : public CEditModelBase, public ICustomFdtControlFactory
{
public:
    void CreateUI() override;
    void Shutdown() override;
    void UpdateUI(std::int32_t code, std::u16string_view text) override;

private:
    enum Button : int
    {
        Close = 101
    };

    bool OnActionEvent(CActionEvent& event) override;
    bool OnViewRequestEvent(CViewRequestEvent& event) override;
    bool OnViewActivatedEvent(CViewActivatedEvent& event) override;
    bool OnTextDataSetEvent(CTextDataSetEvent& event) override;
    bool OnComboBoxSetEvent(CComboBoxSetEvent& event) override;
    bool OnBitEnumSetEvent(CBitEnumSetEvent& event) override;

    // Numbers are entered in text fields.
    std::unique_ptr<CFdtControlBase> CreateControl(const XmlNode& element, IApplicationView& view,
                                                   CUIController& controller) override;

    bool SetValue(CControlEvent& event, std::u16string_view value);
    void ShowIdentification();
    void UpdateActiveView(); // And has its values read from the device.
    void Request(std::int32_t action, std::u16string_view text);

    ComPtr<IParameterAccess> m_parameters; // Null after Shutdown, or if the DTM has none.
};
