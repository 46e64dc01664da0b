// The DTM of a simulated HART line. Lists the devices on the line, and can change their polling addresses.
#pragma once

#include "fdt/IAddressSettingAccess.h"
#include "fdt/IAddressSettingUICallback.h"
#include "framework/DTMObject.h"

class CLineDtm final : public CDTMBase
{
public:
    bool Initialize(const std::filesystem::path& libraryFolder, IDtm& self) override;
    void SetLineInUse(bool isUsed);

    HRESULT _RegisterUI(IDispatch* control);
    HRESULT _ChangeDtmAddress(BSTR systemTag, std::uint8_t address, BSTR* newTag, std::uint8_t* result);
    HRESULT _OpenOnlineHelp(BSTR topic);
    HRESULT _GetInfoText(BSTR* text);
    HRESULT _IsPrivateDialogEnabled(VARIANT_BOOL* isEnabled);
    HRESULT _ShowMessage(BSTR message);

private:
    void Callback_SetLanguage(std::u16string_view id) override;
    Text Callback_GetTag() const override { return u"HART line"; }
    bool Callback_IsDeviceTypeSupported(const CDeviceType&) override { return true; } // There is only one type.
    void Callback_Initialize(const CDeviceType&) override;
    Variant Callback_GetItem(std::u16string_view name) override;
    void Callback_OnChildParameterChanged(std::u16string_view text) override;

    std::vector<Text> FindChildDtms(); // Returns their system tags.
    bool IsAddressFree(std::uint8_t address, const Text& excludedDtm);

    void FillAddressList();

    // The control that lists the addresses. May be null.
    ComPtr<IAddressSettingUICallback> m_addressList;

    // Tells the user that the new address is already in use. Empty if the latest address change had no such conflict.
    Text m_rejectionReason;
};

class LineDtm final : public DTMObject<CLineDtm, IAddressSettingAccess>
{
public:
    // Returns the path of the LineDtm's channel. The DTMs of the devices on the line are children of this channel.
    // `systemTag` is the LineDtm's system tag.
    static Text ChannelPath(std::u16string_view systemTag) { return Text(systemTag) + u"/Channel_001"; }

    // Call this function from ParentChannel's usage listener. Users cannot change addresses while the line is in use.
    void SetLineInUse(bool isUsed) { GetDtm().SetLineInUse(isUsed); }

private:
    HRESULT RegisterUI(IDispatch* control) override { return GetDtm()._RegisterUI(control); }
    HRESULT ChangeDtmAddress(BSTR systemTag, std::uint8_t address, BSTR* newTag, std::uint8_t* result) override
    {
        return GetDtm()._ChangeDtmAddress(systemTag, address, newTag, result);
    }
    HRESULT OpenOnlineHelp(BSTR topic) override { return GetDtm()._OpenOnlineHelp(topic); }
    HRESULT GetInfoText(BSTR* text) override { return GetDtm()._GetInfoText(text); }
    HRESULT IsPrivateDialogEnabled(VARIANT_BOOL* isEnabled) override
    {
        return GetDtm()._IsPrivateDialogEnabled(isEnabled);
    }
    HRESULT ShowMessage(BSTR message) override { return GetDtm()._ShowMessage(message); }
};
