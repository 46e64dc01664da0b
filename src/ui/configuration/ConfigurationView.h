// Lets the user select the address of the multiplexer.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

class CConfigurationEditModel;
class DropDownList;
class QLabel;

class CConfigurationView final : public CApplicationViewBase
{
public:
    CConfigurationView(const CConfigurationEditModel& model, const CTextProvider& texts);

    // Stores the selected address. If the DTM rejects the address, shows a message and returns false.
    bool ApplyAddress();

    void SetUIController(CUIController* controller) override;
    void UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText) override;
    void UpdateControlStates() override { EnableView(true); }

private:
    void showEvent(QShowEvent* event) override;
    void ReadAddress();
    void FillAddressList(const CTextProvider& texts);
    void EnableView(bool allowEditing);
    void UpdateUnsavedIcon();

    // Always get the DTM from the model: a reference stored here would keep the DTM alive too long.
    const CConfigurationEditModel& m_model;
    DropDownList* const m_addresses;
    QLabel* const m_unsavedIcon;
    QLabel* const m_rangeDescription;
    QLabel* const m_error;
    QString m_storedAddress; // The DTM's address when this view last read or saved it.
};
