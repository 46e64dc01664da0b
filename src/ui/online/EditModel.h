// Shows the parameters of the device, and writes what the user changes.
#pragma once

#include "fdt/IParameterAccess.h"
#include "ui/framework/EditModelBase.h"

class CEditModel final : public CEditModelBase
{
public:
    void CreateUI() override;
    void Shutdown() override;
    void UpdateUI(std::int32_t code, std::u16string_view text) override;

private:
    enum Button : int
    {
        Help = 100,
        Close = 101
    };

    bool OnActionEvent(CActionEvent& event) override;
    bool OnViewRequestEvent(CViewRequestEvent& event) override;
    bool OnViewActivatedEvent(CViewActivatedEvent& event) override;
    bool OnTextDataSetEvent(CTextDataSetEvent& event) override;

    void ShowIdentification();
    void UpdateActiveView();

    ComPtr<IParameterAccess> m_parameters; // Null after Shutdown, or if the DTM has none.
};
