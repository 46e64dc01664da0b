// The edit model of the configuration window, in which the user selects the address of the multiplexer.
#pragma once

#include "fdt/ITavrelAccess.h"
#include "ui/framework/EditModelBase.h"

class CConfigurationView;

class CConfigurationEditModel final : public CEditModelBase
{
public:
    void CreateUI() override;
    void Shutdown() override;
    void UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText) override;

    // Returns null after Shutdown(), or if the DTM does not implement ITavrelAccess.
    ComPtr<ITavrelAccess> GetDtmAccess() const { return m_dtmAccess; }

    // Returns true if the DTM is connected or could connect at any time. Do not change the address while this is true.
    bool IsCommunicationSet() const;

private:
    enum ButtonId : int
    {
        Help,
        Ok,
        Cancel,
        ApplyNow
    };

    bool OnActionEvent(CActionEvent& event) override;
    bool Apply() const; // Returns false if the DTM rejects the address.
    void EnableSaveButtons(bool enable) const;

    ComPtr<ITavrelAccess> m_dtmAccess;
};
