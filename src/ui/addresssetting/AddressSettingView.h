// The DTMs at a serial port with their polling addresses. The user gives one of them another address while the port is
// not in use.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

class CAddressSettingEditModel;
class CSortedList;
class QPushButton;

struct ListedDtm
{
    Text identity; // By which the DTM of the port knows it.
    Text address;  // The rest is shown as it stands.
    Text tag;
    Text deviceType;
    Text manufacturer;
};

class CAddressSettingView final : public CApplicationViewBase
{
public:
    CAddressSettingView(const CAddressSettingEditModel& model, const CTextProvider& texts, bool hasDialogs);

    void ClearList();
    bool AddDtmRow(const ListedDtm& dtm); // At the end. False if its address is no number.

    void SetUIController(CUIController* controller) override;
    void UpdateUI(std::int32_t code, std::u16string_view text) override;
    void UpdateControlStates() override { UpdateControls(); }

private:
    struct DtmRow;

    DtmRow* GetSelectedRow() const; // Null if there is none.
    DtmRow* FindRow(const Text& identity) const;
    void UpdateControls();
    bool MayChangeAddress() const;
    void OpenChangeAddressDialog();
    void ChangeAddress(const Text& identity, int oldAddress, int newAddress);

    const CAddressSettingEditModel& m_model; // It alone holds the DTM, which may end before this widget.
    CSortedList* const m_list;
    QPushButton* const m_change;
    Text m_selected; // When the list was last cleared.
    bool m_hasDialogs;
    bool m_isPortInUse = false; // As far as the DTM has told.
};
