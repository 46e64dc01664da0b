// Lists the DTMs of the devices on a serial port, and lets the user change their polling addresses.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

class CAddressSettingEditModel;
class CSortedList;
class QPushButton;

struct ListedDtm
{
    Text identity; // Not shown. Identifies the DTM, for example in ChangeDtmAddress().
    Text address;
    Text tag;
    Text deviceType;
    Text manufacturer;
};

class CAddressSettingView final : public CApplicationViewBase
{
public:
    CAddressSettingView(const CAddressSettingEditModel& model, const CTextProvider& texts, bool areDialogsAllowed);

    void ClearList();
    bool AddDtmRow(const ListedDtm& dtm); // Returns false if the address is not a number.

    void SetUIController(CUIController* controller) override;
    void UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText) override;
    void UpdateControlStates() override { UpdateControls(); }

private:
    struct DtmRow;

    DtmRow* GetSelectedRow() const;              // Returns null if no row is selected.
    DtmRow* FindRow(const Text& identity) const; // Returns null if the DTM is not in the list.
    void UpdateControls();
    bool MayChangeAddress() const;
    void OpenChangeAddressDialog();
    void ChangeAddress(const Text& identity, int oldAddress, int newAddress);

    // Always get the DTM from the model: a reference stored here would keep the DTM alive too long.
    const CAddressSettingEditModel& m_model;
    CSortedList* const m_list;
    QPushButton* const m_changeButton;

    Text m_identityToReselect; // The DTM that was selected before the list was cleared.
    bool m_areDialogsAllowed;
    bool m_isPortInUse = false;
};
