// A control with a drop-down list, which shows the caption of each choice. When the user selects a choice, the control
// sends the tag of this choice.
#pragma once

#include "ui/framework/controls/ChoiceCollection.h"
#include "ui/framework/controls/FdtControlBase.h"

class CFdtComboBoxControl final : public CFdtControlBase
{
public:
    CFdtComboBoxControl(int controlId, IApplicationView& view, CUIController* controller, bool hasStateToolTips);

    void CreateControl() override;
    Text GetTypeName() const override { return u"FdtComboBoxControl"; }
    void UpdateFromXml(const XmlNode& element) override;

    void SetChoices(const CChoiceCollection& choices);

private:
    class SearchableList;

    void SetInputEnabled(bool enabled) override;
    void FillList();
    void OnChoiceSelected(int index);

    // The selected choice is the last one received from or sent to the device. While the user searches the list by
    // typing, m_list may show another choice.
    CChoiceCollection m_choices;
    SearchableList* m_list = nullptr;
};
