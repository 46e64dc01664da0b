// Shows the address of the multiplexer, and stores the one that the user chooses.
#pragma once

#include "fdt/ITavrelAccess.h"
#include "ui/framework/EditModelBase.h"

class CConfigurationView;

class CConfigurationEditModel final : public CEditModelBase
{
public:
    void CreateUI() override;
    void Shutdown() override;
    void UpdateUI(std::int32_t code, std::u16string_view text) override;

    // For the view.
    ComPtr<ITavrelAccess> GetAccess() const { return m_access; } // Null after Shutdown, or if the DTM has none.
    bool CanReachDevice() const;                                 // Then no address may change.

private:
    enum Button : int
    {
        Help,
        Ok,
        Cancel,
        ApplyNow
    };

    bool OnActionEvent(CActionEvent& event) override;
    bool Apply() const; // False if the DTM refuses the address.
    void EnableChanges(bool enable) const;

    ComPtr<ITavrelAccess> m_access;
};
