// Lists the DTMs of the devices at a serial port, with their polling addresses. The user can change an address while
// the port is not in use.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

class CAddressSettingEditModel;
class CSortedList;
class QPushButton;

struct ListedDtm
{
    Text identity; // Not shown. Identifies the DTM in calls such as ChangeDtmAddress.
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
    bool AddDtmRow(const ListedDtm& dtm); // Adds a row at the end. Returns false if the address is not a number.

    void SetUIController(CUIController* controller) override;
    void UpdateUI(std::int32_t code, std::u16string_view text) override;
    void UpdateControlStates() override { UpdateControls(); }

private:
    struct DtmRow;

    DtmRow* GetSelectedRow() const;              // Returns null if no row is selected.
    DtmRow* FindRow(const Text& identity) const; // Returns null if the row does not exist.
    void UpdateControls();
    bool MayChangeAddress() const;
    void OpenChangeAddressDialog();
    void ChangeAddress(const Text& identity, int oldAddress, int newAddress);

    // Access the DTM only through the model. The DTM must be released in Shutdown(), but this view may be deleted
    // later.
    const CAddressSettingEditModel& m_model;
    CSortedList* const m_list;
    QPushButton* const m_changeButton;
    Text m_lastSelectedIdentity; // The DTM that was selected when the list was last cleared.
    bool m_areDialogsAllowed;
    bool m_isPortInUse = false; // While the port is in use, addresses cannot be changed.
};
