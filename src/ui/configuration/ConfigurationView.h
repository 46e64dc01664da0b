// The address of the multiplexer, to be chosen from those that its model may have. An icon tells that the choice is not
// stored yet.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

class CConfigurationEditModel;
class DropDownList;
class QLabel;

class CConfigurationView final : public CApplicationViewBase
{
public:
    CConfigurationView(const CConfigurationEditModel& model, const CTextProvider& texts);

    bool ApplyAddress(); // False if the DTM refuses it; then a text says so.

    void SetUIController(CUIController* controller) override;
    void UpdateUI(std::int32_t code, std::u16string_view text) override;
    void UpdateControlStates() override { EnableView(true); }

private:
    void showEvent(QShowEvent* event) override;
    void FillAddressList(const CTextProvider& texts);
    void EnableView(bool enable);
    void ShowWhetherStored();

    const CConfigurationEditModel& m_model; // It alone holds the DTM, which may end before this widget.
    DropDownList* const m_addresses;
    QLabel* const m_attention;
    QLabel* const m_description;
    QLabel* const m_error;
    QString m_storedAddress; // As far as the view knows.
};
