// The edit model of the configuration user interface, which shows the address of the multiplexer and stores the address
// that the user selects.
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

    // The view calls the DTM through this interface. Returns null after Shutdown, or if the DTM does not implement the
    // interface.
    ComPtr<ITavrelAccess> GetDtmAccess() const { return m_access; }

    // Returns true if the frame has called IDtm::SetCommunication. The DTM may then connect to the multiplexer at any
    // time, so the address must not be changed.
    bool IsCommunicationSet() const;

private:
    enum Button : int
    {
        Help,
        Ok,
        Cancel,
        ApplyNow
    };

    bool OnActionEvent(CActionEvent& event) override;
    bool Apply() const; // Returns false if the DTM rejects the address.
    void EnableSaveButtons(bool enable) const;

    ComPtr<ITavrelAccess> m_access;
};
