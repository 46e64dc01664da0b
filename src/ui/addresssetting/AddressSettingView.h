// Lists the DTMs of the devices at a serial port, with their polling addresses. The user can change an address while
// the port is not in use.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

class CAddressSettingEditModel;
class CSortedList;
class QPushButton;

struct ListedDtm
{
    Text identity; // Identifies the device's DTM in calls to the DTM of the port. Not shown.
    Text address;
    Text tag;
    Text deviceType;
    Text manufacturer;
};

class CAddressSettingView final : public CApplicationViewBase
{
public:
    CAddressSettingView(const CAddressSettingEditModel& model, const CTextProvider& texts, bool hasDialogs);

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

    // Access the DTM only through the model, because the model releases the DTM in Shutdown(), which can be called
    // before the view is deleted.
    const CAddressSettingEditModel& m_model;
    CSortedList* const m_list;
    QPushButton* const m_changeButton;
    Text m_lastSelectedIdentity; // The identity of the row that was selected when the list was last cleared.
    bool m_hasDialogs;
    bool m_isPortInUse = false; // Updated by notifications from the DTM.
};
